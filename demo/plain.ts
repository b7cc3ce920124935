// A back office that sends each record as sparsely as its definition allows. The café's own one is kinder than what the app
// may count on: it always sends every field, and numbers as numbers.

import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { exampleProducts } from "@/records/examples/products";
import type { Product } from "@/records/menu";
import type { Office } from "./office/office";

interface Field {
  isOptional: boolean;
  /** An id may come as a number or as a text. */
  mayBeText: boolean;
}
type Definition = Map<string, Field>;

const records = join(__dirname, "../src/records");
const block = /^(?:export )?interface (\w+)(?: extends ([^{]+))? \{\n(.*?)^\}/gms;
const line = /^ {2}(\w+)(\??): (.*);$/gm;

/** The records as the app's types define them, each with the fields that it takes over from others. */
function readDefinitions(): Definition[] {
  const text = readdirSync(records)
    .filter((file) => file.endsWith(".ts"))
    .map((file) => readFileSync(join(records, file), "utf8"))
    .join("\n");
  const blocks = new Map(
    [...text.matchAll(block)].map(([, name, parents = "", body]) => [name!, { parents, body: body! }]),
  );
  const define = (name: string): Definition => {
    const { parents, body } = blocks.get(name) ?? { parents: "", body: "" };
    const own = [...body.matchAll(line)].map(([, field, mark, type]): [string, Field] => [
      field!,
      { isOptional: mark === "?", mayBeText: /\bnumber \| string\b|\bstring \| number\b/.test(type!) },
    ]);
    return new Map([...(parents.match(/\w+/g) ?? []).flatMap((parent) => [...define(parent)]), ...own]);
  };
  return [...blocks.keys()].map(define).filter((fields) => fields.has("ID"));
}

/** Of records with the same fields. */
const found = new Map<string, Definition | undefined>();
let definitions: Definition[] | undefined;

/** The definition that the record meets, and that names most of its fields. */
function definitionOf(record: object): Definition | undefined {
  const keys = Object.keys(record);
  const kind = keys.join();
  if (!found.has(kind)) {
    definitions ??= readDefinitions();
    const fits = (fields: Definition) => [...fields].every(([name, { isOptional }]) => isOptional || name in record);
    const named = (fields: Definition) => keys.filter((key) => fields.has(key)).length;
    found.set(kind, definitions.filter(fits).sort((a, b) => named(b) - named(a))[0]);
  }
  return found.get(kind);
}

/** A zero says something: nothing is left of a product. */
const isEmpty = (value: unknown) => value == null || value === "" || (Array.isArray(value) && value.length === 0);

/** The same reply without what it may leave out. */
export function makePlain<Value>(value: Value): Value {
  if (Array.isArray(value)) return value.map(makePlain) as Value;
  if (typeof value !== "object" || value === null) return value;
  const fields = definitionOf(value);
  const kept = Object.entries(value).filter(([name, field]) => !(fields?.get(name)?.isOptional && isEmpty(field)));
  return Object.fromEntries(
    kept.map(([name, field]) => {
      const isText = fields?.get(name)?.mayBeText && typeof field === "number";
      return [name, isText ? String(field) : makePlain(field)];
    }),
  ) as Value;
}

/** What other systems have left in many a back office: a product without a name or lists, and a very long one. */
export function addOddRecords(office: Office): void {
  const { mug } = exampleProducts;
  const odd = { ...mug, NAME: null, CUSTOMIZATIONS: null, PRODUCT_DISCOUNTS: null, TAX_RATES: null };
  office.products.put({ ...odd, ID: 900_001 } as unknown as Product);
  office.products.put({ ...mug, ID: 900_002, NAME: "手冲咖啡 ".repeat(20), CATEGORY_ID: 999_999 });
}

// A back office that sends each record as sparsely as its definition allows. The café's own one is kinder than what the app
// may count on: it always sends every field, and numbers as numbers.

import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { DAY } from "@/records/common";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, examplePaidTicket } from "@/records/examples/tickets";
import type { Office } from "./office/office";
import { regulars } from "./seed/customers";

interface Field {
  isOptional: boolean;
  /** An id may come as a number or as a text. */
  mayBeText: boolean;
  isList: boolean;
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
      {
        isOptional: mark === "?",
        mayBeText: /\bnumber \| string\b|\bstring \| number\b/.test(type!),
        isList: type!.endsWith("[]"),
      },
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

/** The same reply without what it may leave out, and with null for an empty list and for the name that nobody has typed. */
export function makePlain<Value>(value: Value): Value {
  if (Array.isArray(value)) return value.map(makePlain) as Value;
  if (typeof value !== "object" || value === null) return value;
  const fields = definitionOf(value);
  const isAnswer = "KEY" in value; // of a customer's display: only this café's relay adds for which payment it is
  const plain = Object.entries(value).flatMap(([name, field]): [string, unknown][] => {
    if (isAnswer && name === "PAYMENT") return [];
    const { isOptional, mayBeText, isList } = fields?.get(name) ?? {};
    if (isEmpty(field)) {
      // A ticket whose lines were null would be one that is told without them.
      if ((isList && name !== "ITEMS") || name === "NAME") return [[name, null]];
      return isOptional ? [] : [[name, field]];
    }
    return [[name, mayBeText && typeof field === "number" ? String(field) : makePlain(field)]];
  });
  return Object.fromEntries(plain) as Value;
}

const GONE = 999_999;
const LONG = "手冲咖啡 ".repeat(20);
const { mug } = exampleProducts;

/** What other systems have left on many a menu: a product without name and lists, and one of a category that is gone. */
export function addOddProducts({ products }: Office): void {
  const unsold = { ...mug, BARCODE: null, SEQ: 0 };
  products.put({ ...unsold, ID: 900_001, NAME: "", CUSTOMIZATIONS: [], PRODUCT_DISCOUNTS: [], TAX_RATES: [] });
  products.put({ ...unsold, ID: 900_002, NAME: LONG, CATEGORY_ID: GONE });
}

/** Old sales whose register, cashier, order type and customer have been deleted since, and a patron with a long name. */
export function addOddSales(office: Office): void {
  const time = Date.now() - 60 * DAY;
  for (const [at, NAME] of ["", LONG].entries()) {
    const line = exampleLine(mug, { NAME, OBJECT_ID: NAME ? GONE : mug.ID, SELECTIONS: [], TAX_RATES: [] });
    const gone = { DEVICE_ID: GONE, EMPLOYEE_ID: GONE, TICKET_TYPE_ID: GONE, ACCOUNT_ID: GONE };
    const nameless = { DEVICE_NAME: null, EMPLOYEE_NAME: null, TICKET_TYPE_NAME: null, TICKET_TYPE_TYPE: null };
    const ticket = examplePaidTicket({ ID: 900_001 + at, NAME, ITEMS: [line], DATE_SENT: time, ...gone, ...nameless });
    const PAYMENT_INTENT = { ...ticket.PAYMENT_INTENT, DATE_CREATED: time, DATE_PAYED: time, DATE_CAPTURED: time };
    office.tickets.put({ ...ticket, PAYMENT_INTENT, BATCHES: [], DATE_COMPLETED: time, DATE_CLOSED: time });
  }
  office.patrons.put({ ...regulars[0]!, ID: 900_003, FULL_NAME: LONG, PHONE: "", EMAIL: null, ACCOUNT_ID: 900_003 });
}

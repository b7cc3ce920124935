// What the back office understands: the requests of docs/requests.md with their fields, and nothing else. The table is read
// as it stands, so what the makers of other back offices read there is what the app is tested with.

import { readFileSync } from "node:fs";
import { join } from "node:path";

/** Tickets lie in a service of their own; whoever asks it says so in the header `Source`. */
export type Service = "tickets" | "general";

interface Field {
  isOptional: boolean;
  /** The record that it holds, or a list of them. */
  record?: string;
}
type Fields = Map<string, Field>;

export interface Known {
  service: Service;
  method: string;
  segments: string[];
  /** A request may come in several shapes, each a row. */
  shapes: Fields[];
  refusals: Set<string>;
}

const ROW = /^\| `(GET|POST|PUT|PATCH|DELETE) (\S+)` \|(.*?)\|.*\|(.*)\|$/;
const RECORD = /^\| `(\w+)` \|(.*)\|$/;
const FIELD = /`(\*|\w+)(\?)?(?:: (\w+)(?:\[\])?)?`/g;

const known = new Map<string, Known>();
const records = new Map<string, Fields>();

function read(): void {
  let service: Service = "general";
  for (const line of readFileSync(join(__dirname, "../docs/requests.md"), "utf8").split("\n")) {
    if (line.startsWith("## ")) service = line === "## Tickets service" ? "tickets" : "general";
    const [, method, path, fields, refusals] = ROW.exec(line) ?? [];
    if (method && path) {
      const key = `${service} ${method} ${path.replace(/:\w+/g, ":")}`;
      const entry = known.get(key) ?? { service, method, segments: path.split("/"), shapes: [], refusals: new Set() };
      entry.shapes.push(readFields(fields!));
      for (const [code] of refusals!.matchAll(/\w+/g)) entry.refusals.add(code);
      known.set(key, entry);
      continue;
    }
    const [, record, parts] = RECORD.exec(line) ?? [];
    if (record) records.set(record, readFields(parts!));
  }
}

const readFields = (text: string): Fields =>
  new Map([...text.matchAll(FIELD)].map(([, name, mark, record]) => [name!, { isOptional: mark === "?", record }]));

/** The request as the table has it, or nothing. A name counts before a parameter: "tickets/complete/all" is no ticket. */
export function findKnown(service: Service, method: string, path: string): Known | undefined {
  if (known.size === 0) read();
  const asked = path.split("/").filter(Boolean);
  const fits = (each: Known) =>
    each.service === service &&
    each.method === method &&
    each.segments.length === asked.length &&
    each.segments.every((part, at) => part.startsWith(":") || part === asked[at]);
  const named = ({ segments }: Known) => segments.map((part) => (part.startsWith(":") ? 0 : 1)).join("");
  return [...known.values()].filter(fits).sort((a, b) => named(b).localeCompare(named(a)))[0];
}

/** What is wrong with a body, by the shape that it comes nearest to. */
export const findFaults = ({ shapes }: Known, body: object): string[] =>
  shapes.map((fields) => compare(fields, body, "")).sort((a, b) => a.length - b.length)[0]!;

/** The body with null for what it lacks, in the shape that knows all of it. */
export function fillUp({ shapes }: Known, body: object): object {
  const names = Object.keys(body);
  const fields = shapes.find((shape) => names.every((name) => shape.has(name))) ?? new Map();
  const lacking = [...fields].filter(([name, { isOptional }]) => !isOptional && name !== "*" && !(name in body));
  return { ...Object.fromEntries(lacking.map(([name]) => [name, null])), ...body };
}

function compare(fields: Fields, record: object, at: string): string[] {
  const given = Object.entries(record);
  const lacking = [...fields].flatMap(([name, { isOptional }]) =>
    isOptional || name === "*" || name in record ? [] : [`${at}${name} lacks`],
  );
  const wrong = given.flatMap(([name, value]) => {
    const field = fields.get(name);
    if (!field) return fields.has("*") ? [] : [`${at}${name} isn't known`];
    const parts = field.record ? records.get(field.record) : undefined;
    return parts ? [value].flat().flatMap((part) => (isRecord(part) ? compare(parts, part, `${at}${name}.`) : [])) : [];
  });
  return [...new Set([...lacking, ...wrong])];
}

const isRecord = (value: unknown): value is object => typeof value === "object" && value !== null;

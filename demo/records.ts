// The records of src/records as data: what the compiler holds the app to, the demo holds itself to, and docs/records.md
// tells the makers of other back offices.

import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";

export type Type =
  | { is: "string" | "number" | "boolean" | "null" | "unknown" }
  | { is: "value"; value: unknown }
  | { is: "list"; of: Type }
  /** `others`: what the fields hold that it doesn't name, where it may have such. */
  | { is: "record"; fields: Fields; others?: Type }
  | { is: "either"; types: Type[] }
  | { is: "named"; name: string };
type RecordType = Extract<Type, { is: "record" }>;

export interface Field {
  type: Type;
  isOptional: boolean;
}
export type Fields = Map<string, Field>;

interface Definition {
  /** Where it stands: "tickets.ts". */
  file: string;
  /** As it stands there, with its comment. */
  text: string;
  /** Its type alone; a table of codes has none. */
  written?: string;
  type?: Type;
}

const folder = join(__dirname, "../src/records");
const COMMENT = String.raw`(?:^/\*\*(?:(?!\*/).)*\*/\n)?^(?:export )?`;
const INTERFACE = new RegExp(String.raw`${COMMENT}interface (\w+)(?: extends ([^{]+))? (\{\n.*?^\})`, "gms");
const ALIAS = new RegExp(String.raw`${COMMENT}type (\w+) =\s(.*?);\n(?![ }])`, "gms");
const CODES = new RegExp(String.raw`${COMMENT}const ([A-Z_]+)\b[^=]* = [{\[].*?;\n(?![ }])`, "gms");

const known = new Map<string, Definition>();

/** All of them, by their names, and what docs/requests.md adds for requests alone. */
export function definitions(): Map<string, Definition> {
  if (known.size > 0) return known;
  for (const file of readdirSync(folder).filter((name) => name.endsWith(".ts") && !/test|routes/.test(name))) {
    add(file, readFileSync(join(folder, file), "utf8"));
  }
  const page = readFileSync(join(folder, "../../docs/requests.md"), "utf8");
  for (const [, code] of page.matchAll(/```ts\n(.*?)```/gs)) add("requests.md", code!);
  return known;
}

function add(file: string, code: string): void {
  for (const [text, name, parents, body] of code.matchAll(INTERFACE)) {
    const written = [...(parents ? [parents.replace(/,(?![^<]*>)/g, "&")] : []), body].join("&");
    known.set(name!, { file, text, written });
  }
  for (const [text, name, written] of code.matchAll(ALIAS)) known.set(name!, { file, text, written });
  for (const [text, name] of code.matchAll(CODES)) known.set(name!, { file, text });
}

/** What a name stands for; any other type is itself. */
export function resolve(type: Type): Type {
  if (type.is !== "named") return type;
  const definition = definitions().get(type.name);
  if (!definition?.written) throw new Error(`src/records has no ${type.name}`);
  definition.type ??= resolve(readType(definition.written));
  return definition.type;
}

const flat = new WeakMap<Type, Type[]>();
/** What it may be: one type, or several. */
export function alternatives(type: Type): Type[] {
  const resolved = resolve(type);
  const types = flat.get(resolved) ?? (resolved.is === "either" ? resolved.types.flatMap(alternatives) : [resolved]);
  flat.set(resolved, types);
  return types;
}

const TOKEN = /"[^"]*"|[\w$]+|\S/g;
const PLAIN = ["string", "number", "boolean", "null", "unknown"];

/** Reads a type as TypeScript writes it. What is worked out from the code's own values counts as anything. */
export function readType(written: string): Type {
  const tokens = written.replace(/\/\*.*?\*\/|\/\/.*/gs, "").match(TOKEN) ?? [];
  let at = 0;
  const take = (token: string) => tokens[at] === token && ++at > 0;
  const need = (token: string) => {
    if (!take(token)) throw new Error(`"${token}" lacks before "${tokens.slice(at).join(" ")}" in ${written}`);
  };

  function either(): Type {
    take("|");
    const types = [both()];
    while (take("|")) types.push(both());
    return types.length === 1 ? types[0]! : { is: "either", types };
  }
  function both(): Type {
    let type = listed();
    while (take("&")) type = merge(asRecord(type), asRecord(listed()));
    return type;
  }
  function listed(): Type {
    let type = single();
    while (take("[")) {
      if (take("]")) type = { is: "list", of: type };
      else {
        either();
        need("]");
        type = { is: "unknown" };
      }
    }
    return type;
  }
  function single(): Type {
    if (take("{")) return record();
    if (take("(")) {
      const type = either();
      need(")");
      return type;
    }
    if (take("[")) {
      while (!take("]")) {
        either();
        take(",");
      }
      return { is: "unknown" };
    }
    const token = tokens[at++] ?? "";
    if (/^["\d]|^(true|false)$/.test(token)) return { is: "value", value: JSON.parse(token) };
    if (token === "keyof" && take("typeof")) {
      const names =
        definitions()
          .get(tokens[at++]!)
          ?.text.matchAll(/^ {2}(\w+):/gm) ?? [];
      return { is: "either", types: [...names].map(([, value]) => ({ is: "value", value })) };
    }
    if (token === "typeof") {
      at++;
      return { is: "unknown" };
    }
    if (PLAIN.includes(token)) return { is: token } as Type;
    if (!take("<")) return token === "undefined" ? { is: "null" } : { is: "named", name: token };
    const parts = [either()];
    while (take(",")) parts.push(either());
    need(">");
    return derive(token, parts);
  }
  function record(): Type {
    const fields: Fields = new Map();
    let others: Type | undefined;
    while (!take("}")) {
      const isOpen = take("[");
      const name = tokens[at++]!;
      if (isOpen) {
        need(":");
        either();
        need("]");
      }
      const isOptional = take("?");
      need(":");
      const type = either();
      if (isOpen) others = type;
      else fields.set(name, { type, isOptional });
      take(";");
    }
    return { is: "record", fields, others };
  }
  return either();
}

function asRecord(type: Type): RecordType {
  const resolved = resolve(type);
  return resolved.is === "record" ? resolved : { is: "record", fields: new Map(), others: { is: "unknown" } };
}

const merge = (one: RecordType, other: RecordType): RecordType => ({
  is: "record",
  fields: new Map([...one.fields, ...other.fields]),
  others: one.others ?? other.others,
});

/** `Partial<Product>` and the like. */
function derive(how: string, [type, more]: Type[]): Type {
  const values = (of: Type | undefined) =>
    (of ? alternatives(of) : []).map((each) => each.is === "value" && each.value);
  if (how === "Exclude") {
    const left = values(type).filter((value) => !values(more).includes(value));
    return { is: "either", types: left.map((value) => ({ is: "value", value })) };
  }
  if (how === "Record") {
    const names = values(type).filter((value) => typeof value === "string");
    const fields = new Map(names.map((name) => [name, { type: more!, isOptional: false }]));
    return { is: "record", fields, ...(names.length === 0 && { others: more }) };
  }
  const { fields, others } = asRecord(type!);
  const isKept = (name: string) => how === "Partial" || values(more).includes(name) === (how === "Pick");
  const kept = [...fields].filter(([name]) => isKept(name));
  const isOptional = how === "Partial";
  return {
    is: "record",
    fields: new Map(kept.map(([name, each]) => [name, isOptional ? { ...each, isOptional } : each])),
    others,
  };
}

/**
 * What is wrong with a value, each fault once. An exact one holds nothing that its type doesn't name, but for records that
 * are open: those are somebody else's, and passed on as they came.
 */
export function findWrong(type: Type, value: unknown, isExact = false): string[] {
  const faults = new Set<string>();
  check(type, value, isExact, "", faults);
  return [...faults];
}

/** Records that fit, and as what: the café's own are never changed, only replaced, and many are sent again and again. */
const fitting = new WeakMap<object, Type>();

function check(given: Type, value: unknown, isExact: boolean, at: string, faults: Set<string>): void {
  const type = resolve(given);
  if (type.is === "unknown") return;
  if (type.is === "either") {
    checkEither(alternatives(type), value, isExact, at, faults);
  } else if (type.is === "list" && Array.isArray(value)) {
    for (const each of value) check(type.of, each, isExact, at, faults);
  } else if (type.is === "record" && isRecord(value)) {
    if (!isExact && fitting.get(value) === type) return;
    const found = faults.size;
    const { fields, others } = type;
    const under = at && `${at}.`;
    for (const [name, { isOptional }] of fields)
      if (!isOptional && !(name in value)) faults.add(`${under}${name} lacks`);
    for (const name in value) {
      const held = fields.get(name)?.type ?? others;
      if (held && value[name] !== undefined) check(held, value[name], isExact && !others, under + name, faults);
      else if (!held && isExact) faults.add(`${under}${name} isn't known`);
    }
    if (!isExact && faults.size === found) fitting.set(value, type);
  } else if (
    type.is === "value" ? value !== type.value : type.is === "null" ? value !== null : typeof value !== type.is
  ) {
    faults.add(misfit(value, at));
  }
}

function checkEither(types: Type[], value: unknown, isExact: boolean, at: string, faults: Set<string>): void {
  const kind = value === null ? "null" : typeof value;
  if (types.some(({ is }) => is === kind)) return;
  let nearest: Set<string> | undefined;
  for (const each of types) {
    const own = new Set<string>();
    check(each, value, isExact, at, own);
    if (own.size === 0) return;
    // What a record lacks tells more than that it is no null.
    if (!nearest || nearest.has(misfit(value, at))) nearest = own;
  }
  for (const fault of nearest ?? []) faults.add(fault);
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === "object" && value !== null && !Array.isArray(value);

const misfit = (value: unknown, at: string): string =>
  `${at || "it"} can't be ${typeof value === "object" && value ? (Array.isArray(value) ? "a list" : "a record") : value}`;

// What the back office understands and says: the tables of docs/requests.md, and nothing else. They are read as they stand,
// so what the makers of other back offices read there is what the app is tested with.

import { readFileSync } from "node:fs";
import { join } from "node:path";
import { type Field, type Fields, findWrong, readType, type Type } from "./records";

/** Tickets lie in a service of their own; whoever asks it says so in the header `Source`. */
export type Service = "tickets" | "general";

export interface Known {
  service: Service;
  method: string;
  segments: string[];
  /** A request may come in several shapes, each a row. */
  shapes: Fields[];
  /** What may answer it; any reply does where the app needs none. */
  replies: Type[];
  /** What it may tell the devices. */
  events: Set<string>;
  refusals: Set<string>;
}

const REQUEST = /^`(GET|POST|PUT|PATCH|DELETE) (\S+)`$/;
const CODE = /`([^`]+)`/g;
const TYPED = /^`[^`]+`(?: or `[^`]+`)*(?: or nothing)?/;

const known = new Map<string, Known>();
const events = new Map<string, Type>();
const stockEvents = new Set<string>();
/** What a field holds, by its name or the part of it that counts. */
const names: [RegExp, Type][] = [];

function read(): void {
  const page = readFileSync(join(__dirname, "../docs/requests.md"), "utf8");
  const chapters = new Map(page.split("\n## ").map((text) => [text.split("\n", 1)[0]!, text]));
  for (const [type = "", fields = ""] of rows(chapters.get("What the fields hold")!)) {
    for (const name of codes(fields)) names.push([new RegExp(`^${name.replace("…", ".*")}$`), readTypes(type)]);
  }
  // A whole name counts before a part of one.
  names.sort(([a], [b]) => Number(a.source.includes("*")) - Number(b.source.includes("*")));

  for (const [title, text] of chapters) {
    const service = title === "Tickets service" ? "tickets" : "general";
    for (const [request = "", , fields = "", reply = "", told = "", refused = ""] of rows(text)) {
      const [, method, path] = REQUEST.exec(request) ?? [];
      if (!method || !path) continue;
      const key = `${service} ${method} ${path.replace(/:\w+/g, ":")}`;
      const lists = { shapes: [], replies: [], events: new Set<string>(), refusals: new Set<string>() };
      const entry: Known = known.get(key) ?? { service, method, segments: path.split("/"), ...lists };
      known.set(key, entry);
      entry.shapes.push(new Map(codes(fields).map((field) => readField(field, method === "GET"))));
      entry.replies.push(readTypes(reply));
      for (const event of codes(told)) entry.events.add(event);
      for (const code of codes(refused)) entry.refusals.add(code);
    }
  }
  for (const part of chapters.get("Events")!.split("\n### ")) {
    for (const [event = "", payload = ""] of rows(part)) {
      const name = codes(event)[0]!;
      events.set(name, readTypes(payload));
      if (part.startsWith("Stock\n")) stockEvents.add(name);
    }
  }
}

/** The cells of a text's tables, without their heads. */
const rows = (text: string): string[][] =>
  text
    .split("\n")
    .filter((line) => line.startsWith("| `"))
    .map((line) =>
      line
        .split(/(?<!\\)\|/)
        .map((cell) => cell.trim().replaceAll("\\|", "|"))
        .slice(1),
    );

const codes = (cell: string): string[] => [...cell.matchAll(CODE)].map(([, code]) => code!);

/** "`A` or `B` or nothing", and whatever the cell says after that. */
function readTypes(cell: string): Type {
  const [written] = TYPED.exec(cell) ?? [];
  if (!written) return { is: "unknown" };
  return readType([...codes(written), ...(written.endsWith(" or nothing") ? ["null"] : [])].join(" | "));
}

/** All that comes in a path is a text. */
function readField(text: string, isInPath: boolean): [string, Field] {
  const [, name = "", mark, written] = /^(\w+)(\?)?(?:: (.*))?$/.exec(text) ?? [];
  const byName = names.find(([pattern]) => pattern.test(name))?.[1] ?? { is: "string" };
  const type: Type = isInPath ? { is: "string" } : written ? readType(written) : byName;
  return [name, { type: { is: "either", types: [type, { is: "null" }] }, isOptional: mark === "?" }];
}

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
  nearest(shapes.map((fields) => findWrong({ is: "record", fields }, body, true)));

/** The same of a reply. It may hold more than it has to. */
export const findReplyFaults = ({ replies }: Known, reply: unknown): string[] =>
  nearest(replies.map((type) => findWrong(type, reply)));

export function findEventFaults(name: string, payload: unknown): string[] {
  if (known.size === 0) read();
  const type = events.get(name);
  return type ? findWrong(type, payload) : ["no device knows it"];
}

/** Whether a request may be followed by the event. Whatever sells or makes something takes stock. */
export const isExpected = (request: Known, event: string): boolean =>
  request.events.has(event) || stockEvents.has(event);

const nearest = (faults: string[][]): string[] => faults.sort((a, b) => a.length - b.length)[0]!;

/** The body with null for what it lacks, in the shape that knows all of it. */
export function fillUp({ shapes }: Known, body: object): object {
  const given = Object.keys(body);
  const fields = shapes.find((shape) => given.every((name) => shape.has(name))) ?? new Map();
  const lacking = [...fields].filter(([name, { isOptional }]) => !isOptional && !(name in body));
  return { ...Object.fromEntries(lacking.map(([name]) => [name, null])), ...body };
}

/** What replies and events bring. */
export function findTold(): Type[] {
  if (known.size === 0) read();
  return [...[...known.values()].flatMap(({ replies }) => replies), ...events.values()];
}

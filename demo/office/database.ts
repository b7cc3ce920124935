// The back office's memory: tables of records, and one file that keeps them. The file gets a line for every change
// before anybody hears of it, so that stopping the process at any moment loses nothing it had acknowledged.
import { appendFileSync, closeSync, existsSync, openSync, readSync, renameSync, writeSync } from "node:fs";

type Key = number | string;
interface Item {
  ID: Key;
  UNIQUE_ID?: string;
}
/** A record as it stands now; null: removed. */
type Entry = [table: string, key: Key, item: Item | null];

/** The records of one kind, by `ID`. Nobody changes a record in place: a changed copy is put in its stead. */
export class Table<Kind extends Item> {
  private readonly items = new Map<Key, Kind>();
  private readonly keys = new Map<string, Key>();

  constructor(
    seed: readonly Kind[],
    private readonly note: (key: Key, before: Kind | undefined) => void,
  ) {
    for (const item of seed) this.restore(item.ID, item);
  }

  get = (key: Key): Kind | undefined => this.items.get(key);
  list = (): Kind[] => [...this.items.values()];
  find = (test: (item: Kind) => unknown): Kind | undefined => this.list().find(test);
  filter = (test: (item: Kind) => unknown): Kind[] => this.list().filter(test);

  /** Without going through them all. */
  byUniqueID(id: string): Kind | undefined {
    const item = this.items.get(this.keys.get(id) ?? "");
    return item?.UNIQUE_ID === id ? item : undefined;
  }

  put(item: Kind): Kind {
    const before = this.items.get(item.ID);
    this.restore(item.ID, item);
    this.note(item.ID, before);
    return item;
  }

  remove(key: Key): void {
    const before = this.items.get(key);
    if (this.items.delete(key)) this.note(key, before);
  }

  /** Changes a record without writing it down: the file says so already, or the change is taken back. */
  restore(key: Key, item: Kind | null | undefined): void {
    if (item) this.items.set(key, item);
    else this.items.delete(key);
    if (item?.UNIQUE_ID) this.keys.set(item.UNIQUE_ID, key);
  }
}

export class Database {
  private readonly saved: Entry[];
  private readonly file: number;
  private readonly tables = new Map<string, Table<Item>>();
  private readonly counters: Table<{ ID: string; last: number }>;
  /** What the running change has touched so far, as it was before. */
  private touched: Map<string, [table: string, key: Key, before: Item | undefined]> | null = null;
  private isClosed = false;

  constructor(path: string) {
    this.saved = readEntries(path);
    this.file = openSync(path, "a");
    this.counters = this.table<{ ID: string; last: number }>("counters", []);
  }

  /** A table starts with its seed; what the file holds lies over it. */
  table<Kind extends Item>(name: string, seed: readonly Kind[]): Table<Kind> {
    const table = new Table<Kind>(seed, (key, before) => this.note(name, key, before));
    for (const [of, key, item] of this.saved) if (of === name) table.restore(key, item as Kind | null);
    this.tables.set(name, table as unknown as Table<Item>);
    return table;
  }

  /** The next number of a kind: never the same one twice, also after a restart. */
  next(kind: string, first = 1): number {
    const last = (this.counters.get(kind)?.last ?? first - 1) + 1;
    this.counters.put({ ID: kind, last });
    return last;
  }

  /** Everything that `work` changes is written as one line. When it throws, nothing has changed. */
  change<Result>(work: () => Result): Result {
    if (this.touched) return work(); // a part of a larger change
    const touched = new Map();
    this.touched = touched;
    try {
      const result = work();
      this.write([...touched.values()].map(([table, key]) => [table, key, this.tables.get(table)!.get(key) ?? null]));
      return result;
    } catch (error) {
      for (const [table, key, before] of touched.values()) this.tables.get(table)!.restore(key, before);
      throw error;
    } finally {
      this.touched = null;
    }
  }

  /** What still comes in then, such as the last line of a printer, is gone with the process. */
  close() {
    this.isClosed = true;
    closeSync(this.file);
  }

  private note(table: string, key: Key, before: Item | undefined) {
    if (!this.touched) return this.write([[table, key, this.tables.get(table)!.get(key) ?? null]]);
    const place = `${table} ${key}`;
    if (!this.touched.has(place)) this.touched.set(place, [table, key, before]);
  }

  private write(entries: Entry[]) {
    if (entries.length && !this.isClosed) appendFileSync(this.file, `${JSON.stringify(entries)}\n`);
  }
}

/** A file may be larger than a text can be. */
const PIECE = 1_000_000;

/**
 * The last state of every record in the file. A line cut short was never acknowledged: it is dropped. One that can't be
 * read, since a full disk has cut it in two, mustn't keep the rest from being read.
 */
function readEntries(path: string): Entry[] {
  if (!existsSync(path)) return [];
  const latest = new Map<string, Entry>();
  for (const line of readLines(path)) {
    try {
      for (const entry of JSON.parse(line) as Entry[]) latest.set(`${entry[0]} ${entry[1]}`, entry);
    } catch (error) {
      console.error(`A change in ${path} can't be read`, error);
    }
  }
  const entries = [...latest.values()];
  // Written anew, the file holds each record once. It takes the old one's place only when it is complete.
  const file = openSync(`${path}.new`, "w");
  for (const entry of entries) writeSync(file, `${JSON.stringify([entry])}\n`);
  closeSync(file);
  renameSync(`${path}.new`, path);
  return entries;
}

function* readLines(path: string): Generator<string> {
  const file = openSync(path, "r");
  const piece = Buffer.alloc(PIECE);
  let line: Buffer[] = [];
  for (let size = readSync(file, piece); size > 0; size = readSync(file, piece)) {
    let start = 0;
    for (let end = piece.indexOf(10); end >= 0 && end < size; end = piece.indexOf(10, start)) {
      yield Buffer.concat([...line, piece.subarray(start, end)]).toString();
      line = [];
      start = end + 1;
    }
    line.push(Buffer.from(piece.subarray(start, size)));
  }
  closeSync(file);
}

// The back office in one process: the app's requests (answers.ts), its events (events.ts), and the devices and people at
// the counter. Whatever changes goes through the database, so that it outlives a stop.

import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { setTimeout as wait } from "node:timers/promises";
import { makeAnswers } from "./answers";
import { makePeople } from "./counter/people";
import { makeFaults } from "./faults";
import type { Habits } from "./habits";
import { EVERYBODY, makeInternet } from "./internet";
import { passTime } from "./office/stockRules";
import { open } from "./opening";
import { makeRegisters } from "./registers";
import { makeUpdates } from "./updates";

interface Options {
  /** 0: any free one. */
  port?: number;
  /** The file that keeps the data. Without one, it ends with the back office. */
  data?: string;
  /** Forgets what the file holds. */
  fresh?: boolean;
  /** The address to listen on; tablets reach "0.0.0.0". */
  host?: string;
  /** It sends each record as sparsely as its definition allows, and knows no repeated request. */
  isPlain?: boolean;
  habits?: Habits;
  /** Answers and events are compressed, as servers do it. It takes them a moment, which tests can do without. */
  isCompact?: boolean;
}

export type Demo = Awaited<ReturnType<typeof startDemo>>;

/** Brings up a back office of its own. Many can run side by side. */
export async function startDemo({
  port = 0,
  data,
  fresh = false,
  host = "127.0.0.1",
  isPlain = process.env.PLAIN === "1",
  habits = JSON.parse(process.env.HABITS ?? "{}"),
  isCompact = false,
}: Options = {}) {
  const file = data ?? join(mkdtempSync(join(tmpdir(), "demo-")), "data.jsonl");
  const faults = makeFaults();
  const internet = makeInternet();
  const answer = makeAnswers(
    () => demo,
    (news) => run.events.tell(news),
    habits,
    isPlain,
    isCompact,
  );
  const setup = {
    file,
    fresh,
    port,
    host,
    isPlain,
    habits,
    isCompact,
    isCut: internet.isCut,
    answer,
    note: (what: string) => demo.note(what),
  };
  let run = await open(setup);
  const getRun = () => run;

  const demo = {
    get port() {
      return run.port;
    },
    get url() {
      return `http://${host === "127.0.0.1" ? host : "localhost"}:${run.port}`;
    },
    /** All records. Change them inside `office.db.change`. */
    get office() {
      return run.office;
    },
    get printers() {
      return run.printers.filter(({ labeler }) => !labeler);
    },
    get labelPrinters() {
      return run.printers.filter(({ labeler }) => labeler);
    },
    /** Where a companion reaches the register in the browser; undefined while none listens. */
    get companionPort() {
      return run.bridge.getCompanionPort();
    },
    ...makeRegisters(getRun),
    ...makePeople(getRun),

    faults,
    internet,
    /** What the app has asked, or this back office has said, and docs/requests.md doesn't have. */
    strays: [] as string[],
    note(what: string) {
      demo.strays.push(what);
      console.error(`docs/requests.md doesn't have this: ${what}`);
    },
    updates: makeUpdates(),
    /** Takes a tablet's internet away, or that of all. */
    cutInternet(address = EVERYBODY) {
      internet.cut.add(address);
      run.events.dropCut();
    },
    dropSockets: (withGoodbye = false) => run.events.drop(withGoodbye),
    connectedSockets: () => run.events.connected(),
    /** Runs the stock rules that are due by then, and lets stock expire. */
    passTime: (now: number) => run.change(() => passTime(run.office, now)),

    /** Ends and comes back on the same port, with what the file holds. */
    async restart() {
      await run.close();
      await wait(20); // so that clients in this process notice, and don't use the old connection again
      run = await open(setup, run);
    },
    async close() {
      faults.clear();
      await run.close();
      if (!data) rmSync(dirname(file), { recursive: true, force: true });
      if (demo.strays.length)
        throw new Error(`docs/requests.md doesn't have this:\n${[...new Set(demo.strays)].join("\n")}`);
    },
  };
  return demo;
}

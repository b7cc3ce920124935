import { logConsole } from "@/backoffice/log";
import { HiddenNetwork } from "@/platform/HiddenNetwork";
import { connectTcp } from "@/platform/tcp";
import type { Drawing, LegacyPrinter, NetworkPrinter, ReceiptPrinter } from "@/records/printers";
import { isVoided, type TicketRecord } from "@/records/tickets";
import { getStore } from "@/running";
import { hasId, remove, replace } from "@/store/changeList";
import { type FailedPrint, updateFailedPrints, updateRunningPrints } from "@/store/slices/hardware";
import { randomId } from "@/values/ids";
import { ignore } from "@/values/ignore";
import { takeTurns } from "@/values/takeTurns";
import { Slip } from "./Slip";

/** What a restart finds under way may lie in the printer, whole, as may what a printer has stopped reading. */
const INTERRUPTED = "interrupted: look whether it came out";

const PRINTER_PORT = 9100;
const CONNECT_MS = 10_000;
/** A printer that has failed after so long is off or out of paper. One that is only busy refuses at once. */
const SILENCE_MS = 2000;
/** Another register may be printing, and many printers take one connection at a time. A cook waits so long for a slip. */
const BUSY_MS = 20_000;
const AGAIN_MS = 500;

/** Whether the printer took the whole slip. It never fails. */
export type PrintJob = Promise<boolean>;

/** A job's own fault, not its printer's. The notice tells its message. */
export class PrintProblem extends Error {}

/** The printer was reached, and may print the slip yet: once it has paper again, for one. */
class Interruption extends Error {}

/**
 * Hands a printer its slip. When that fails, or the app ends before, a notice says what is missing, `what` ("#42"), until
 * it is printed, or its order is cancelled.
 */
export const startJob = (printer: NetworkPrinter, slip: Slip, what: string, order?: TicketRecord): PrintJob =>
  slip.parts.some(({ line }) => line)
    ? startDrawing(printer, { kind: "slip", parts: slip.parts }, what, order)
    : run({ ID: randomId(), printer, what, ticket: idOf(order), problem: INTERRUPTED, bytes: [...slip.bytes] });

/** The same for what has to become a picture first. Those of one printer come out in their order. */
export const startDrawing = (printer: NetworkPrinter, drawing: Drawing, what: string, order?: TicketRecord): PrintJob =>
  run({ ID: randomId(), printer, what, ticket: idOf(order), problem: INTERRUPTED, drawing });

/** What somebody prints of an order that is cancelled already is wanted all the same. */
const idOf = (order?: TicketRecord) => (order && !isVoided(order) ? order.ID : undefined);

/**
 * Prints once at each address: a printer has a record for each of its uses. Nobody misses the paper of one that is out of
 * use.
 */
export function startOnEach(printers: (LegacyPrinter | ReceiptPrinter)[], slip: Slip, what: string): void {
  const used = printers.filter((printer) =>
    "MAKE_TICKET" in printer ? !printer.DISABLED : printer.ENABLED && !printer.DATE_ARCHIVED,
  );
  const addresses = new Set<string>();
  for (const printer of new Set([...used, ...printers])) {
    const address = printer.IP_ADDRESS.trim();
    if (addresses.has(address)) continue;
    addresses.add(address);
    if (used.includes(printer)) startJob(printer, slip, what);
    else inTurn(printer, () => send(printer, slip.bytes)).catch((error) => logConsole("PRINTER ERROR", error));
  }
}

async function run(job: FailedPrint): PrintJob {
  setRunningPrints((running) => [...running, job]);
  try {
    await deliver(job);
    return true;
  } catch (error) {
    logConsole("PRINTER ERROR", error);
    const kept = getStore()!.getState().hardware.runningPrints.find(hasId(job.ID)); // else the device was signed out
    if (kept) setFailedPrints((prints) => [...prints, withProblem(kept, error)]);
    return false;
  } finally {
    setRunningPrints((running) => remove(running, hasId(job.ID)));
  }
}

/** Prints what a printer didn't take, the oldest first, until the printer fails again. */
export async function printAgain(prints: FailedPrint[]): Promise<void> {
  for (const print of prints) {
    if (!getStore()!.getState().hardware.failedPrints.some(hasId(print.ID))) continue; // dismissed meanwhile
    const job = { ...print, problem: INTERRUPTED };
    setRunningPrints((running) => [...running, job]);
    try {
      await deliver(job);
      dismissPrints([print]);
    } catch (error) {
      logConsole("PRINTER ERROR", error);
      setFailedPrints((all) => all.map((other) => (other.ID === print.ID ? withProblem(other, error) : other)));
      setRunningPrints((running) => remove(running, hasId(print.ID)));
      if (!(error instanceof PrintProblem)) return;
    }
  }
}

export function dismissPrints(prints: FailedPrint[]): void {
  const others = (all: FailedPrint[]) => all.filter(({ ID }) => !prints.some(hasId(ID)));
  setFailedPrints(others);
  setRunningPrints(others); // those that are being printed again
}

/** Resolves once the printer has every byte. One that is busy has `patience` milliseconds to finish. */
export async function send(
  { IP_ADDRESS }: { IP_ADDRESS: string },
  bytes: Uint8Array,
  patience = BUSY_MS,
): Promise<void> {
  const start = Date.now();
  try {
    const connection = await connect(IP_ADDRESS, patience / AGAIN_MS);
    connection.write(bytes);
    await connection.end().catch((cause) => {
      throw new Interruption(INTERRUPTED, { cause });
    });
  } catch (error) {
    if (Date.now() - start >= SILENCE_MS) silences.set(IP_ADDRESS, (silences.get(IP_ADDRESS) ?? 0) + 1);
    throw error;
  }
}

/** A printer that refuses has printed nothing: it is asked again by itself. */
async function connect(address: string, tries: number): ReturnType<typeof connectTcp> {
  const start = Date.now();
  try {
    return await connectTcp(address, PRINTER_PORT, CONNECT_MS);
  } catch (error) {
    const isRefused = Date.now() - start < SILENCE_MS && !(error instanceof HiddenNetwork);
    if (!isRefused || tries <= 1) throw error;
  }
  await new Promise((resolve) => setTimeout(resolve, AGAIN_MS));
  return connect(address, tries - 1);
}

/** Tells a printer from those of the other families. A label printer that isn't set up has only its address. */
export const printerKey = (printer: NetworkPrinter): string =>
  `${"LABEL_SIZE" in printer ? "label" : "MAKE_TICKET" in printer ? "legacy" : "template"} ${printer.ID || printer.IP_ADDRESS}`;

/** Its address, or its labels, may be others by now. */
function asItIsNow(printer: NetworkPrinter): NetworkPrinter {
  const { hardware, receipt, label } = getStore()!.getState();
  const all = [...hardware.printers, ...receipt.printers, ...label.devices];
  return all.find((other) => printerKey(other) === printerKey(printer)) ?? printer;
}

/** Prints a drawing. `keep` puts another in its place, for a later try. */
export type Painter = (printer: NetworkPrinter, drawing: Drawing, keep: (drawing: Drawing) => void) => Promise<void>;

/** It comes with the screens: orders can be heard before those are loaded, and wait. */
export let setPainter: (paint: Painter) => void;
const painter = new Promise<Painter>((resolve) => {
  setPainter = resolve;
});

/** One for each address: a printer may refuse a second connection, so whatever follows waits for its turn. */
const queues = new Map<string, ReturnType<typeof takeTurns>>();

/**
 * How often each address has fallen silent. What waits for it at such a moment fails, too: slip after slip would take as
 * long again, and nobody would read what the kitchen never got.
 */
const silences = new Map<string, number>();

function inTurn({ IP_ADDRESS }: { IP_ADDRESS: string }, work: () => Promise<void>): Promise<void> {
  const known = silences.get(IP_ADDRESS);
  const queue = queues.get(IP_ADDRESS) ?? takeTurns();
  queues.set(IP_ADDRESS, queue);
  return queue(() => {
    if (silences.get(IP_ADDRESS) !== known) throw new Error(`No answer from ${IP_ADDRESS} a moment ago`);
    return work();
  });
}

/** Opens the drawer at a printer; where that fails, there is still the key. Long after the tap nobody would expect it. */
export function openDrawer(printer: { IP_ADDRESS: string }): Promise<void> {
  const end = Date.now() + CONNECT_MS;
  const kick = async () => {
    if (Date.now() < end) await send(printer, new Slip().openDrawer().bytes, end - Date.now());
  };
  return inTurn(printer, kick).catch(ignore);
}

function deliver(job: FailedPrint): Promise<void> {
  const printer = asItIsNow(job.printer);
  const { dispatch, getState } = getStore()!;
  const keep = (drawing: Drawing) =>
    void dispatch(updateRunningPrints(replace(getState().hardware.runningPrints, { ...job, drawing })));
  const isWanted = () => {
    const { runningPrints, failedPrints } = getState().hardware;
    return [...runningPrints, ...failedPrints].some(hasId(job.ID));
  };
  return inTurn(printer, async () => {
    if (!isWanted()) return;
    if ("bytes" in job) await send(printer, Uint8Array.from(job.bytes));
    else await (await painter)(printer, job.drawing, keep);
  });
}

/** Their messages are for the notice. */
const TELLING = [PrintProblem, Interruption, HiddenNetwork];

const withProblem = (print: FailedPrint, error: unknown): FailedPrint => ({
  ...print,
  problem: TELLING.some((kind) => error instanceof kind) ? (error as Error).message : undefined,
});

type Change = (prints: FailedPrint[]) => FailedPrint[];

function setFailedPrints(change: Change) {
  const store = getStore();
  store?.dispatch(updateFailedPrints(change(store.getState().hardware.failedPrints)));
}

function setRunningPrints(change: Change) {
  const store = getStore();
  store?.dispatch(updateRunningPrints(change(store.getState().hardware.runningPrints)));
}

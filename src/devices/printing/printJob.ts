import { logConsole } from "@/backoffice/log";
import { connectTcp } from "@/platform/tcp";
import type { LegacyPrinter } from "@/records/printers";
import { getStore } from "@/running";
import { type FailedPrint, updateFailedPrints, updateRunningPrints } from "@/store/slices/hardware";
import { randomId } from "@/values/ids";
import type { Slip } from "./Slip";

const PRINTER_PORT = 9100;
const CONNECT_MS = 10_000;

/** Whether the printer took the whole slip. It never fails. */
export type PrintJob = Promise<boolean>;

/**
 * Hands a printer its slip. When that fails, or the app ends before, a notice says what is missing, `what` ("#42"), until
 * it is printed.
 */
export async function startJob(printer: LegacyPrinter, slip: Slip, what: string): PrintJob {
  const { dispatch, getState } = getStore()!;
  const running = () => getState().hardware.runningPrints;
  const job = { ID: randomId(), printer, what, bytes: [...slip.bytes] };
  dispatch(updateRunningPrints([...running(), job]));
  try {
    await send(printer, slip.bytes);
    return true;
  } catch (error) {
    logConsole("PRINTER ERROR", error);
    if (running().includes(job)) setFailedPrints((prints) => [...prints, job]); // else the device was signed out
    return false;
  } finally {
    dispatch(updateRunningPrints(running().filter((other) => other !== job)));
  }
}

/** Prints what a printer didn't take, the oldest first, until it fails again. */
export async function printAgain(prints: FailedPrint[]): Promise<void> {
  const { printers } = getStore()!.getState().hardware;
  for (const print of prints) {
    // Its address may be another one by now.
    const printer = printers.find(({ ID }) => ID === print.printer.ID) ?? print.printer;
    try {
      await send(printer, Uint8Array.from(print.bytes));
    } catch (error) {
      return logConsole("PRINTER ERROR", error);
    }
    dismissPrints([print]);
  }
}

export const dismissPrints = (prints: FailedPrint[]): void =>
  setFailedPrints((all) => all.filter((print) => !prints.includes(print)));

/** Resolves once the printer has every byte. */
export async function send({ IP_ADDRESS }: LegacyPrinter, bytes: Uint8Array): Promise<void> {
  const connection = await connectTcp(IP_ADDRESS, PRINTER_PORT, CONNECT_MS);
  connection.write(bytes);
  await connection.end();
}

function setFailedPrints(change: (prints: FailedPrint[]) => FailedPrint[]) {
  const store = getStore();
  store?.dispatch(updateFailedPrints(change(store.getState().hardware.failedPrints)));
}

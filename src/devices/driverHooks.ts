import { request } from "@/backoffice/request";
import type { TicketRecord } from "@/records/tickets";
import { getStore } from "@/running";
import { isWifiReader } from "@/store/actions/devices/readers";
import { updatePrinter, updateReader, updateWifiReader } from "@/store/slices/hardware";

// Where drivers of devices plug in. No driver of a Bluetooth receipt printer or of a scale is built in: what would reach
// one does nothing.

export const setupTerminal = (): void => {};
export const setupStarScales = (): void => {};
export const setupPrinterListeners = (): void => {};
/** Never fails, so that a start may wait for it. */
export const scanPrinters = async (): Promise<void> => {};
export const connectToPrinter = (_address: string): void => {};
export const printReceipt = (_id: number | string, _ticket: TicketRecord): void => {};
export const printMakeTicket = (_ticket: TicketRecord): void => {};

interface FoundDevice {
  name?: string | null;
  address: string;
}

/** Takes the first receipt printer that a scan has found. Some drivers send the list as JSON. */
export function checkDevicesConnected({ devices }: { devices?: FoundDevice[] | string | null }): void {
  const printer = toList(devices).find(({ name }) => name?.startsWith("TM"));
  if (!printer) return;
  getStore()?.dispatch(updatePrinter(printer.address));
  connectToPrinter(printer.address);
}

function toList(devices: FoundDevice[] | string | null | undefined): FoundDevice[] {
  try {
    const list = typeof devices === "string" ? JSON.parse(devices) : devices;
    return Array.isArray(list) ? list : [];
  } catch {
    return [];
  }
}

/** What the card processor's software asks of the app, and tells it. */
export const getStripeSettings = () => ({
  onFetchConnectionToken: async (): Promise<string> =>
    (await request<{ secret: string }>("terminal/token", "POST", {})).secret,
  onUnexpectedReaderDisconnect: (): void => {
    const store = getStore();
    if (!store) return;
    store.dispatch(store.dispatch(isWifiReader()) ? updateWifiReader(false) : updateReader(false));
  },
});

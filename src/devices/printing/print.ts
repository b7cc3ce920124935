// What this device prints on its own network printers. Each operation resolves once its jobs are started: nobody waits
// for paper, and a printer that fails is told to the user.

import { logConsole } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { systemAlert } from "@/platform/alert";
import type { LegacyPrinter } from "@/records/printers";
import type { TicketRecord } from "@/records/tickets";
import { getStore } from "@/running";
import { asCharged } from "@/store/actions/checkout/asCharged";
import { listLabels, printLabels } from "../labels/printLabels";
import { executeReceiptPrintOrder, listReceipts } from "../templates/printOrders";
import { composeReceipt, fetchPayCode } from "./customerReceipt";
import { composeMakeTicket } from "./makeTicket";
import { canPrinterTicket, withLiveFilters } from "./printerFilters";
import { dismissPrints, openDrawer, type PrintJob, startJob, startOnEach } from "./printJob";
import { composeTestPage } from "./testPage";

interface OrderOptions {
  /** The order came by an event, not by a person's wish: some printers leave those out. */
  placed?: boolean;
  /** A table that only sends to the kitchen gets no receipt yet. */
  isKitchenSend?: boolean;
  /** It had been sent before. Templates say so. */
  isReprint?: boolean;
}

/** Prints all that an order needs: templates, kitchen tickets, labels and receipts. Each fails by itself. */
export async function printNetworkReceipt(
  id: number | string,
  ticket?: TicketRecord | null,
  { placed, isKitchenSend, isReprint }: OrderOptions = {},
): Promise<void> {
  const found = ticket ?? getTicket(id);
  if (!found) return;
  const isReceiptDue = !isKitchenSend || found.TICKET_TYPE_TYPE !== "TABLE";
  executeReceiptPrintOrder(found, { isCheckout: true, isReprint }).catch((error) =>
    logConsole("Printing Error", error),
  );
  await Promise.all([
    printWifiMakeTicket(id, found, placed),
    printLabels(found),
    isReceiptDue && printNetworkReceiptOnly(id, found, placed),
  ]);
}

/** Whether this device prints anything of an order that comes by an event. */
export function isPrintedHere(ticket: TicketRecord, isKitchenSend: boolean): boolean {
  const { products } = state().menu;
  const isReceiptDue = !isKitchenSend || ticket.TICKET_TYPE_TYPE !== "TABLE";
  return (
    ownPrinters().some(
      (printer) =>
        printer.PRINT_PLACED &&
        canPrinterTicket(printer, ticket, products) &&
        (printer.MAKE_TICKET ? composeMakeTicket(ticket, printer, products) : isReceiptDue),
    ) ||
    listReceipts(ticket, { isCheckout: true }).length > 0 ||
    listLabels(ticket).length > 0
  );
}

/** Prints the customer's receipt. */
export async function printNetworkReceiptOnly(
  id: number | string,
  ticket?: TicketRecord | null,
  placed = false,
): Promise<PrintJob[]> {
  const found = ticket ?? getTicket(id);
  if (!found) return [];
  const { shop, menu } = state();
  const printers = ownPrinters()
    .filter((printer) => !printer.MAKE_TICKET && (printer.PRINT_PLACED || !placed))
    .filter((printer) => canPrinterTicket(printer, found, menu.products));
  const code = printers.length > 0 ? await fetchPayCode(found, shop) : null;
  const charged = getStore()!.dispatch(asCharged(found));
  return printers.map((printer) =>
    startJob(printer, composeReceipt(charged, printer, shop, code), `#${found.TICKET_NUMBER}`, found),
  );
}

/** Prints the kitchen's copy. A reprint works on every device: one without a kitchen printer uses those that it has. */
export async function printWifiMakeTicket(
  id: number | string,
  ticket?: TicketRecord | null,
  placed = false,
  isReprint = false,
): Promise<PrintJob[]> {
  const found = ticket ?? getTicket(id);
  if (!found) return [];
  const { products } = state().menu;
  const fallback = isReprint ? findFallback() : null;
  return ownPrinters().flatMap((printer) => {
    const choices = { ...printer, ...fallback };
    if (!choices.MAKE_TICKET || (placed && !choices.PRINT_PLACED)) return [];
    if (!canPrinterTicket(printer, found, products)) return [];
    const slip = composeMakeTicket(found, choices, products, isReprint);
    return slip ? startJob(printer, slip, `#${found.TICKET_NUMBER}`, found) : [];
  });
}

/**
 * Prints what somebody asks for here; no jobs: only templates print it. Printers may be set to this register's own sales:
 * whoever asks for another one's wants paper all the same.
 */
export async function printOnRequest(type: "RECEIPT" | "MAKE", ticket: TicketRecord): Promise<PrintJob[]> {
  const print = (wanted: TicketRecord) =>
    type === "MAKE" ? printWifiMakeTicket(wanted.ID, wanted, false, true) : printNetworkReceiptOnly(wanted.ID, wanted);
  const jobs = await print(ticket);
  if (jobs.length > 0) return jobs;
  const wanted = await print({ ...ticket, DEVICE_ID: state().shop.device?.ID ?? null });
  // The back office has templates printed, wherever their printers are.
  if (wanted.length > 0 || listReceipts(ticket, { type, isForced: true }, true).length > 0) return wanted;
  systemAlert("Not Printed", "No printer is set up for this order.");
  return [Promise.resolve(false)];
}

/** For a device without a kitchen printer: how the location's first one prints, or its first printer if it has none. */
function findFallback(): Partial<LegacyPrinter> | null {
  const printers = allPrinters();
  const makers = printers.filter(({ MAKE_TICKET }) => MAKE_TICKET);
  const model = makers[0] ?? printers[0];
  if (!model || makers.some(isOwn)) return null;
  const { CATEGORIES, MODIFIERS, IGNORE_MODIFIER_NAME, PRINT_ALL_CATEGORIES, PRINT_SEPARATE_ITEMS } = model;
  return {
    MAKE_TICKET: 1,
    CATEGORIES,
    MODIFIERS,
    IGNORE_MODIFIER_NAME,
    PRINT_ALL_CATEGORIES,
    PRINT_SEPARATE_ITEMS,
  };
}

/** Opens the drawers of this device: its network printers' here, those of other printers through the back office. */
export async function openCashDrawer(): Promise<void> {
  const DEVICE_ID = state().shop.device?.ID;
  request("receipts/cash/order", "POST", { DEVICE_ID }).catch((error) => logConsole("Cash Order Error", error));
  for (const printer of ownPrinters()) {
    if (printer.CASH_DRAWER) openDrawer(printer);
  }
}

/** Whether this device can print at all. */
export function deviceHasPrinter(): boolean {
  return [...state().hardware.printers, ...state().receipt.printers].some(isOwn);
}

/** Shows at the start which printers work. */
export function setupWifiPrinter(): void {
  if (ownPrinters().length === 0) return;
  dismissPrints(state().hardware.failedPrints.filter(({ what }) => what === TEST_PAGE)); // those of earlier starts
  printStartMessage();
}

const TEST_PAGE = "the test page";

/** Prints a test page on every printer of this device. */
export async function printStartMessage(): Promise<void> {
  const { location, device } = state().shop;
  startOnEach(ownPrinters(), composeTestPage(location, device), TEST_PAGE);
}

const state = () => getStore()!.getState();

const isOwn = ({ DEVICE_ID }: { DEVICE_ID: number }) => DEVICE_ID === state().shop.device?.ID;

const allPrinters = () => state().hardware.printers.map((printer) => withLiveFilters(printer, state()));

const ownPrinters = () => allPrinters().filter(isOwn);

const getTicket = (id: number | string) =>
  state().tickets.data.find((ticket) => ticket.ID === id || ticket.UNIQUE_ID === id);

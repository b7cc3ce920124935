import type { LegacyPrinter, ReceiptAssignment, ReceiptPrinter } from "@/records/printers";
import { getStore } from "@/running";
import { changeLegacyPrinter } from "@/store/actions/devices/printers";
import { readLocation } from "@/store/actions/session/readLocation";
import { hasId } from "@/store/changeList";
import { confirmAlert } from "@/store/confirmAlert";
import { showAlert } from "@/ui/dialogs/alerts";
import { replaceLegacy } from "../templates/replaceLegacy";
import { notSaved } from "./failures";
import { ownFieldsOf } from "./legacy/options";
import { tellRestart } from "./tellRestart";

type Link = Partial<Pick<ReceiptAssignment, "RECEIPT_ID" | "ENABLED" | "PRINT_ON_TICKET">> &
  Pick<ReceiptAssignment, "TOGGLE">;
type Hosts = LegacyPrinter["DEVICE_ID"][];

/**
 * Templates and legacy printers know nothing of each other: whoever moves a printer to templates, and leaves its legacy
 * records as they are, gets each slip twice. `links` are those of the printer that was saved at the address.
 */
export const askAboutTwins = async (address: string, links: Link[]): Promise<void> =>
  tellRestart(...(await switchOffTwins(address, links)));

/** The same, where the legacy printer is the one that was saved. The hosts that it had and has don't know of it yet. */
export async function askAboutTemplates(address: string, hosts: Hosts): Promise<void> {
  const { printers, devices } = getStore()!.getState().receipt;
  const isThere = ({ ENABLED, DATE_ARCHIVED, IP_ADDRESS }: ReceiptPrinter) =>
    ENABLED && !DATE_ARCHIVED && IP_ADDRESS.trim() === address.trim();
  const ids = printers.filter(isThere).map(({ ID }) => ID);
  const links = devices.filter((link) => link.ENABLED && !link.DATE_ARCHIVED && ids.includes(link.RECEIPT_PRINTER_ID));
  tellRestart(...hosts, ...(links.length > 0 ? await switchOffTwins(address, links) : []));
}

/** Gives the hosts of those that were switched off. */
async function switchOffTwins(address: string, links: Link[]): Promise<Hosts> {
  const { dispatch, getState } = getStore()!;
  const twins = getState().hardware.printers.filter(
    ({ IP_ADDRESS, DISABLED }) => !DISABLED && IP_ADDRESS.trim() === address.trim(),
  );
  const active = links.filter(({ ENABLED }) => ENABLED);
  if (twins.length > 0 && active.length === 0) {
    const text = `Legacy printers have the same address: ${list(twins)}. You can switch them off once you connect a receipt to the new one.`;
    showAlert("Printer Saved", text);
    return [];
  }
  const substitutes = ({ MAKE_TICKET, PRINT_PLACED }: LegacyPrinter) =>
    active.filter(({ RECEIPT_ID, PRINT_ON_TICKET }) => {
      const template = getState().receipt.receipts.find(hasId(RECEIPT_ID));
      // One that waits to be asked is no substitute for a printer that doesn't.
      return template?.TYPE === (MAKE_TICKET ? "MAKE" : "RECEIPT") && (PRINT_ON_TICKET || !PRINT_PLACED);
    });
  const doubled = twins.filter((printer) => replaceLegacy(substitutes(printer), printer));
  if (doubled.length === 0) {
    const partly = twins.filter((printer) => substitutes(printer).length > 0);
    const text = `Legacy printers at the same address print what your receipt templates don't: ${list(partly)}. They stay on, and what both print comes out twice.`;
    if (partly.length > 0) showAlert("Printer Saved", text);
    return [];
  }
  const question = `Legacy printers print at the same address as your receipt templates: ${list(doubled)}. Switch those off, and print only the templates?`;
  if (!(await confirmAlert("Orders Print Twice", question).catch(() => false))) return [];
  try {
    await dispatch(readLocation()); // no event tells what another device has changed
    for (const printer of getState().hardware.printers.filter(({ ID }) => doubled.some(hasId(ID)))) {
      const fields = { ...ownFieldsOf(printer), DISABLED: true, DATE_UPDATED: Date.now() };
      await dispatch(changeLegacyPrinter(printer.ID, fields));
    }
    return doubled.map(({ DEVICE_ID }) => DEVICE_ID);
  } catch (failure) {
    showAlert(...notSaved("each legacy printer")(failure));
    return [];
  }
}

/** Each register has a record of its own for the same printer. */
function list(printers: LegacyPrinter[]): string {
  const { devices } = getStore()!.getState().shop;
  const hostOf = ({ DEVICE_ID }: LegacyPrinter) => devices.find(hasId(DEVICE_ID))?.NAME ?? "no device";
  return printers.map((printer) => `${printer.NAME} (${hostOf(printer)})`).join(", ");
}

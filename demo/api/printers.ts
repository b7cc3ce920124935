// The printers that print straight from the ticket. No event tells of them: a device reads them when it starts.
import { exampleReceiptPrinter } from "@/records/examples/devices";
import type { LegacyPrinter } from "@/records/printers";
import { type Call, Refusal, type Routes } from "../call";
import { flag, isDeviceHere, namedDevice } from "../office/printing";

/**
 * Adding and changing share one path: changed() lays the request over a record, which is a fresh
 * one for POST and the stored one for PATCH.
 */
export const printerRoutes: Routes = {
  "POST partner/printers": (call) => {
    const { office, device, text } = call;
    // The order of the spreads matters: the example fills each field, then the zeros switch off
    // the flags it may have set, and changed() puts back those that the request names.
    const blank = {
      ...exampleReceiptPrinter(office.db.next("printer", 10_001), device, text("IP_ADDRESS")),
      ...Object.fromEntries(FLAGS.map((name) => [name, 0])),
      NAME: text("NAME"),
      DEVICE_ID: namedDevice(call),
      DATE_CREATED: Date.now(),
    };
    return office.printers.put(changed(blank, call));
  },
  "PATCH partner/printers/:id": (call) => call.office.printers.put(changed(findPrinter(call), call)),
  "DELETE partner/printers/:id": (call) => {
    // Looked up first, both to refuse a printer of a device elsewhere and to have the record to
    // return after its removal.
    const printer = findPrinter(call);
    call.office.printers.remove(printer.ID);
    return printer;
  },
};

function findPrinter(call: Call): LegacyPrinter {
  const printer = call.office.printers.get(Number(call.param("id")));
  if (!printer || !isDeviceHere(call, printer.DEVICE_ID)) throw new Refusal("RECORD_NOT_FOUND", "No such printer");
  return printer;
}

/**
 * Fields read as text. A name missing from these lists and from changed() is ignored in a request.
 */
const TEXTS = ["NAME", "IP_ADDRESS", "PLATFORMS", "TYPES", "CATEGORIES", "MODIFIERS"];
const FLAGS = `MAKE_TICKET PRINT_PLACED ONLY_PRINT_NEW PRINT_SEPARATE_ITEMS PRINT_SAVED_ORDERS DISABLED CASH_DRAWER
  SHOW_TIP PRINT_PAYMENTS PRINT_ALL_CATEGORIES NEW_LINE_MODIFIERS IGNORE_MODIFIER_NAME GROUP_BY_CATEGORY
  PRINT_SUGGESTED_TIPS`.split(/\s+/);

/** Only what the request names. */
function changed(printer: LegacyPrinter, call: Call): LegacyPrinter {
  const { body, text } = call;
  // Presence decides, not the value: a key sent as null still counts as named and goes through its
  // reader, while an absent key keeps the stored value.
  const take = (names: string[], read: (name: string) => unknown) =>
    Object.fromEntries(names.filter((name) => name in body).map((name) => [name, read(name)]));
  return {
    ...printer,
    ...take(TEXTS, text),
    ...take(FLAGS, (name) => flag(body[name])),
    ...take(["DEVICE_ID"], (name) => namedDevice(call, name)),
    ...take(["TARGET_DEVICE_ID"], (name) => (body[name] === null ? null : namedDevice(call, name))),
    ...take(["DATE_UPDATED"], call.number),
  };
}

// The label printers of a location, and the designs of its prep labels.
import { LABEL_SIZES } from "@/devices/labels/labelSizes";
import type { Labeler } from "@/records/printers";
import { type Call, Refusal, type Routes } from "../call";
import { allHere, findHere, flag, namedDevice } from "../office/printing";

/**
 * Lists, adds, changes and removes the label printers of the calling location. Adding and changing
 * share readLabeler, which checks the request and returns all the fields that a client may set.
 * The ID and the location come from the handler or the stored record.
 */
export const labelRoutes: Routes = {
  "GET labels/cache": (call) => ({
    labels: call.office.labels.list(),
    categories: [],
    devices: allHere(call, call.office.labelers),
  }),
  "GET labels/devices/active": (call) => allHere(call, call.office.labelers),
  "POST labels/devices": (call) => {
    const { office, location } = call;
    // readLabeler runs before the ID is drawn, so a refused request uses none up.
    return office.labelers.put({ ...readLabeler(call), ID: office.db.next("labeler"), LOCATION_ID: location.ID });
  },
  "PATCH labels/devices/:id": (call) =>
    call.office.labelers.put({ ...findHere(call, call.office.labelers), ...readLabeler(call) }),
  "DELETE labels/devices/:id": (call) => {
    // Fetched before the removal, because the answer is the removed labeler.
    const labeler = findHere(call, call.office.labelers);
    call.office.labelers.remove(labeler.ID);
    return labeler;
  },
};

/** It needs neither a name nor a host. */
function readLabeler(call: Call): Omit<Labeler, "ID"> {
  const { body, text, number } = call;
  // LABEL_SIZE is a key into LABEL_SIZES, and a number without an entry is refused. Since every
  // field is returned, a PATCH that leaves out NAME empties it.
  if (!LABEL_SIZES[number("LABEL_SIZE")]) throw new Refusal("REQUEST_INVALID", "No such label size");
  return {
    NAME: String(body.NAME ?? ""),
    DEVICE_ID: body.DEVICE_ID == null ? null : namedDevice(call),
    IP_ADDRESS: text("IP_ADDRESS"),
    MODEL: text("MODEL"),
    SERIAL_NUMBER: String(body.SERIAL_NUMBER ?? ""),
    PRINT_PRODUCTS: flag(body.PRINT_PRODUCTS),
    TICKET_TYPES: text("TICKET_TYPES"),
    CATEGORIES: text("CATEGORIES"),
    LABEL_SIZE: number("LABEL_SIZE"),
    ROTATE_LABEL: flag(body.ROTATE_LABEL),
    AUTO_CUT: flag(body.AUTO_CUT),
  };
}

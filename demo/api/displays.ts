// The records of the customers' displays, as the settings keep them.
import { randomUUID } from "node:crypto";
import type { FrontDisplay } from "@/records/shop";
import { type Call, Refusal, type Routes } from "../call";
import type { OfficeDisplay } from "../office/displays";
import { FIRST_ID, findOwn, listOwn } from "../office/located";

/**
 * Keeps the displays of a location, each tied to at most one host device. Creating and changing
 * both pass through save, which sets the host and the time of the change, and answers through
 * show.
 */
export const displayRecordRoutes: Routes = {
  "GET displays": (call) => listOwn(call, call.office.displays).map((display) => show(call, display)),
  "POST displays": (call) =>
    save(call, {
      ID: call.office.db.next("display", FIRST_ID),
      UNIQUE_ID: `display_${randomUUID()}`,
      SECRET_ID: `secret_${randomUUID()}`,
      LOCATION_ID: call.location.ID,
      ENABLED: 1,
    }),
  "PATCH displays/:id": (call) => {
    // As text, 1 and "1" are the same. A missing ENABLED becomes "undefined" and is refused, so
    // every PATCH has to send it.
    const enabled = String(call.body.ENABLED);
    if (enabled !== "0" && enabled !== "1") throw new Refusal("REQUEST_INVALID", `ENABLED can't be ${enabled}`);
    return save(call, { ...findOwn(call, call.office.displays), ENABLED: enabled === "1" ? 1 : 0 });
  },
  "DELETE displays/:id": (call) => call.office.displays.remove(findOwn(call, call.office.displays).ID),
};

/** With the host that the request names. */
function save(call: Call, display: Omit<OfficeDisplay, "DEVICE_ID" | "DATE_UPDATED">): FrontDisplay {
  const { office, body } = call;
  // Read anew at each save: a PATCH without DEVICE_ID unties the display from its host.
  const DEVICE_ID = body.DEVICE_ID == null ? null : findOwn(call, office.devices, body.DEVICE_ID).ID;
  return show(call, office.displays.put({ ...display, DEVICE_ID, DATE_UPDATED: Date.now() }));
}

/**
 * Leaves LOCATION_ID out and looks up the host's current name, or null without a host.
 */
const show = ({ office }: Call, { LOCATION_ID: _, ...display }: OfficeDisplay): FrontDisplay => ({
  ...display,
  DEVICE_NAME: office.devices.find(({ ID }) => ID === display.DEVICE_ID)?.NAME ?? null,
});

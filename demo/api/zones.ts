// Where the café delivers to, and whether it takes orders from its website.
import type { DeliveryZone } from "@/records/delivery";
import { type Call, Refusal, type Routes } from "../call";
import { FIRST_ID, findOwn } from "../office/located";
import { settingsOf } from "../office/settings";
import { colorOf } from "./dispatch";

/**
 * Keeps the delivery zones and the switch for mobile orders. A new zone starts without points and
 * gets them through a route of its own, while fields reads its name, switch and amounts for both
 * creation and change.
 */
export const zoneRoutes: Routes = {
  "POST delivery/zones": (call) => {
    const { office, location } = call;
    const ID = office.db.next("delivery zone", FIRST_ID);
    return office.deliveryZones.put({
      ID,
      LOCATION_ID: location.ID,
      COLOR: colorOf(call),
      POINTS: [],
      ...fields(call),
    });
  },
  /** Only what the request names. */
  "PATCH delivery/zones/:id": (call) => {
    const zone = zoneOf(call);
    // call.over lays the request over the stored zone, so fields finds a value even for what
    // wasn't sent.
    return call.office.deliveryZones.put({ ...zone, ...fields(call.over(zone)) });
  },
  "POST delivery/zones/:id/points": (call) => {
    const POINTS = call.list<DeliveryZone["POINTS"][number] | null>("POINTS").map((point) => {
      // An entry may be null, hence the empty object, which then fails the number test.
      const { LATITUDE, LONGITUDE } = point ?? {};
      if (typeof LATITUDE === "number" && typeof LONGITUDE === "number") return { LATITUDE, LONGITUDE };
      throw new Refusal("REQUEST_INVALID", "A point needs its degrees");
    });
    // Replaces the earlier points as a whole, once each new one has passed.
    call.office.deliveryZones.put({ ...zoneOf(call), POINTS });
  },

  "PATCH hours/mobile-ordering": ({ office, location, text, tell }) => {
    const changed = { MOBILE_ORDERS_TEMP_DISABLED: text("MOBILE_ORDERS_TEMP_DISABLED") === "1" ? "1" : "0" };
    // The other settings are spread in first, or this put would drop them.
    office.settings.put({ ID: location.ID, SETTINGS: { ...settingsOf(office, location.ID), ...changed } });
    tell("SETTING_UPDATE", changed);
  },
};

const zoneOf = (call: Call) => findOwn(call, call.office.deliveryZones);

const fields = ({ text, number }: Call) => ({
  NAME: text("NAME"),
  ENABLED: number("ENABLED") ? (1 as const) : (0 as const),
  ...(Object.fromEntries(AMOUNTS.map((name) => [name, number(name)])) as Record<(typeof AMOUNTS)[number], number>),
});

/**
 * May stand below fields, which reads it only when a request calls it.
 */
const AMOUNTS = [
  "MIN_ORDER",
  "DELIVERY_FEE",
  "DELIVERY_FEE_MILE",
  "MILE_COMPENSATION",
  "DELIVERY_COMPENSATION",
] as const;

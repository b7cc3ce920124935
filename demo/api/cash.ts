/*
 * Takes cash drawers from opening through pay-ins and closing to verification, and keeps tip
 * buckets beside them. The dates of a drawer carry its state: without DATE_OPEN it is prepared but
 * not yet counted, and with DATE_CLOSE it is closed, which correcting the closing count and
 * verifying both require. Handlers look the drawer up, check those dates and store a changed copy
 * through saveDrawer. The event helpers are shared with the store banks, whose pay-ins have the
 * same form.
 */
import type { Cents } from "@/records/common";
import { isEmployeePermitted } from "@/records/permissions";
import { TIP_PERMISSIONS } from "@/records/staff";
import { type Call, Refusal, type Routes } from "../call";
import {
  activeDrawer,
  addDrawer,
  bookEvent,
  cashierOf,
  countOf,
  type OfficeDrawer,
  type OfficeEvent,
  openDrawers,
  saveDrawer,
  unclosedDrawers,
} from "../office/cash";
import { FIRST_ID, findOwn, listOwn } from "../office/located";
import { settingsOf } from "../office/settings";
import { findEmployee, isManager } from "../office/staff";
import { pageBelow } from "./paging";
import { keepPicture } from "./pictures";

/** A count that is further off needs a manager. */
const TOLERANCE = 1000;

export const cashRoutes: Routes = {
  "GET cashbox_management/:cursor": (call) => pageBelow(listOwn(call, call.office.drawers), call.param("cursor")),
  "GET cashboxManagement/active": activeDrawer,
  "GET cashboxManagement/active/all": openDrawers,
  "GET cashboxManagement/cash_drawers/:id": (call) => {
    const drawer = drawerOf(call);
    const { PAYINS, CASH_SALES } = drawer;
    return { CASHBOX: drawer, PAYINS, CASH_SALES, cashbox: drawer, payins: PAYINS };
  },

  "POST cashbox/v2": (call) => {
    const { office, location, device } = call;
    const employee = cashierOf(call);
    // With the setting at "1" the drawer belongs to the location and its DEVICE_ID is null. A
    // second shared drawer then clashes as null with null, whereas a register's drawer clashes
    // only with another of the same register.
    const owner = settingsOf(office, location.ID).LOCATION_BASED_CASH_DRAWERS === "1" ? null : device;
    const DEVICE_ID = owner?.ID ?? null;
    if (unclosedDrawers(call).some((each) => each.DEVICE_ID === DEVICE_ID)) {
      throw new Refusal("CASH_DRAWER_ALREADY_OPEN");
    }
    return addDrawer(office, {
      LOCATION_ID: location.ID,
      DEVICE_ID,
      DEVICE_NAME: owner?.NAME ?? null,
      DATE_OPEN: Date.now(),
      AMOUNT_OPEN: countOf(call, "AMOUNT"),
      OPEN_EMPLOYEE_NAME: employee?.FULL_NAME ?? null,
    });
  },
  /** Corrects the starting cash, and opens a drawer that a bank has made. */
  "PATCH cashbox/v2/open/:id": (call) => {
    const drawer = drawerOf(call);
    // An existing DATE_OPEN is kept, so correcting the cash doesn't move the opening time. Without
    // a cashier the earlier name stays too.
    return saveDrawer(call.office, {
      ...drawer,
      DATE_OPEN: drawer.DATE_OPEN ?? Date.now(),
      AMOUNT_OPEN: countOf(call, "AMOUNT_OPEN"),
      OPEN_EMPLOYEE_NAME: cashierOf(call, "OPEN_EMPLOYEE_PIN")?.FULL_NAME ?? drawer.OPEN_EMPLOYEE_NAME,
    });
  },

  /** Money put in or taken out; an amount of 0 says that the drawer was opened. */
  "POST cashbox/v2/:id": (call) => bookEvent(call, drawerOf(call), eventOf(call)),
  "PATCH cashbox/v2/event/:id": (call) => {
    // The id is the event's, so the drawer is found through its PAYINS.
    const drawer = listOwn(call, call.office.drawers).find(({ PAYINS }) => PAYINS.some(isNamedBy(call)));
    if (!drawer) throw new Refusal("RECORD_NOT_FOUND");
    return saveDrawer(call.office, { ...drawer, PAYINS: correctEvent(call, drawer.PAYINS) });
  },

  /** Closes it. What the register expected counts for nothing. */
  "PATCH cashbox/v2/:id": (call) => {
    const drawer = drawerOf(call);
    if (drawer.DATE_CLOSE != null) throw new Refusal("CASH_DRAWER_CLOSED");
    const now = Date.now();
    // One timestamp serves both dates: a drawer that was never opened gets the same moment for
    // opening and closing.
    const closed = { ...drawer, DATE_OPEN: drawer.DATE_OPEN ?? now, DATE_CLOSE: now };
    return saveCount(call, closed, countOf(call, "AMOUNT"), "EMPLOYEE_PIN");
  },
  "PATCH cashbox/v2/close/:id": (call) =>
    saveCount(call, closedDrawerOf(call), countOf(call, "AMOUNT_CLOSE"), "CLOSE_EMPLOYEE_PIN"),
  "PATCH cashbox/verify/:id": (call) => {
    const employee = cashierOf(call, "VERIFY_EMPLOYEE_PIN");
    if (employee && !isManager(employee)) throw new Refusal("EMPLOYEE_NOT_ALLOWED_TO_VERIFY");
    // AMOUNT_VERIFIED is kept beside AMOUNT_CLOSE and doesn't replace it, so both counts can be
    // compared later.
    return saveDrawer(call.office, {
      ...closedDrawerOf(call),
      DATE_VERIFIED: Date.now(),
      AMOUNT_VERIFIED: countOf(call, "AMOUNT_VERIFIED"),
      VERIFIED_NOTES: String(call.body.VERIFIED_NOTES ?? ""),
    });
  },

  "POST operations/buckets": (call) => addBucket(call, null),
  "POST storebanks/tip": (call) => addBucket(call, findOwn(call, call.office.banks, call.body.STORE_BANK_ID).ID),
  "PATCH tips/bucket/update/:id": (call) =>
    call.office.tipBuckets.put({ ...findOwn(call, call.office.tipBuckets), AMOUNT: countOf(call, "AMOUNT") }),
  "DELETE operations/bucket/:id": (call) => call.office.tipBuckets.remove(findOwn(call, call.office.tipBuckets).ID),
};

const drawerOf = (call: Call) => findOwn(call, call.office.drawers);

function closedDrawerOf(call: Call): OfficeDrawer {
  const drawer = drawerOf(call);
  if (drawer.DATE_CLOSE == null) throw new Refusal("CASH_DRAWER_NOT_CLOSED");
  return drawer;
}

function saveCount(call: Call, drawer: OfficeDrawer, AMOUNT_CLOSE: Cents, pinKey: string): OfficeDrawer {
  const employee = cashierOf(call, pinKey);
  // The difference counts in both directions. With 20000 expected, a count of 19000 is off by
  // exactly 1000 and passes; 18999 is off by 1001 and needs a manager. A missing expectation
  // counts as 0. This runs before saving, so a refused count leaves the drawer unclosed.
  if (Math.abs(AMOUNT_CLOSE - (drawer.AMOUNT_EXPECTED ?? 0)) > TOLERANCE && !isManager(employee)) {
    throw new Refusal("EMPLOYEE_NOT_ALLOWED_TO_CLOSE");
  }
  return saveDrawer(call.office, {
    ...drawer,
    AMOUNT_CLOSE,
    CASH_REMAINING: countOf(call, "CASH_REMAINING"),
    CLOSE_EMPLOYEE_NAME: employee?.FULL_NAME ?? drawer.CLOSE_EMPLOYEE_NAME ?? null,
  });
}

/** The pay-in or pay-out that a request describes, for a drawer or for a bank. */
export function eventOf(call: Call): OfficeEvent {
  const employee = cashierOf(call);
  const content = (call.body.PICTURE as { base64?: string } | null | undefined)?.base64;
  // Without a cashier or a picture, FULL_NAME and PICTURE are left out, not set to null.
  // correctEvent relies on that: spread over the old event, the result keeps its earlier name and
  // picture. AMOUNT and NOTES are always replaced, and missing notes become an empty string.
  return {
    AMOUNT: call.number("AMOUNT"),
    NOTES: String(call.body.NOTES ?? ""),
    ...(employee && { FULL_NAME: employee.FULL_NAME }),
    ...(content && { PICTURE: keepPicture(call.office, { type: "image/jpeg", content }) }),
  };
}

/**
 * Takes the call first and the event second, so it can be handed to some() directly. The path
 * holds text, hence the Number.
 */
export const isNamedBy = (call: Call) => (event: OfficeEvent) => event.ID === Number(call.param("id"));

/**
 * Order and IDs stay as they were, because eventOf supplies no ID. It runs only for the event that
 * matches, so the others neither change nor store a picture.
 */
export const correctEvent = (call: Call, events: OfficeEvent[]): OfficeEvent[] =>
  events.map((event) => (isNamedBy(call)(event) ? { ...event, ...eventOf(call) } : event));

/** Tips lie in a jar of their own: no drawer or bank counts them. */
function addBucket(call: Call, STORE_BANK_ID: number | null) {
  const { office, location, body, tell } = call;
  const employee = findEmployee(office, body.EMPLOYEE_PIN);
  // The permission check comes before the bucket gets its ID, so a refusal uses none up.
  if (!isEmployeePermitted(employee, TIP_PERMISSIONS)) throw new Refusal("EMPLOYEE_NOT_ALLOWED");
  const bucket = office.tipBuckets.put({
    ID: office.db.next("tip bucket", FIRST_ID),
    LOCATION_ID: location.ID,
    AMOUNT: countOf(call, "AMOUNT"),
    EMPLOYEE_NAME: employee.FULL_NAME,
    DEVICE_NAME: null,
    DATE_CREATED: Date.now(),
    STORE_BANK_ID,
  });
  tell("TIP_BUCKET_INSERT", bucket);
  return bucket;
}

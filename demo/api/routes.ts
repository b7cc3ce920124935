// Every path under /api/, and who may ask it. A new endpoint is a line in its family's file.

import type { Call, Handler, Routes } from "../call";
import { bankRoutes } from "./banks";
import { billingRoutes } from "./billing";
import { cardRoutes } from "./cards";
import { cashRoutes } from "./cash";
import { checklistRoutes } from "./checklists";
import { checkoutRoutes } from "./checkout";
import { clockRoutes } from "./clock";
import { customerRoutes } from "./customers";
import { dashboardRoutes } from "./dashboards";
import { deliveryRoutes } from "./delivery";
import { dispatchRoutes } from "./dispatch";
import { displayRecordRoutes } from "./displays";
import { driverRoutes } from "./drivers";
import { employeeRoutes } from "./employees";
import { giftCardRoutes } from "./giftCards";
import { labelRoutes } from "./labels";
import { displayRoutes, locationRoutes } from "./location";
import { loginRoutes } from "./login";
import { menuRoutes } from "./menu";
import { pastTicketRoutes } from "./pastTickets";
import { pictureRoutes } from "./pictures";
import { printerRoutes } from "./printers";
import { productRoutes } from "./products";
import { readerRoutes } from "./readers";
import { receiptRoutes } from "./receipts";
import { reportRoutes } from "./reports";
import { savedTicketRoutes } from "./savedTickets";
import { settingsRoutes } from "./settings";
import { stockRoutes } from "./stock";
import { supplyRoutes } from "./supply";
import { supportRoutes } from "./support";
import { ticketRoutes } from "./tickets";
import { zoneRoutes } from "./zones";

/** Their handlers ask themselves for whom they need. */
const open = [loginRoutes, displayRoutes];
/** Only for a registered device, with somebody signed in. */
const forDevices = [
  billingRoutes,
  bankRoutes,
  cardRoutes,
  cashRoutes,
  checklistRoutes,
  clockRoutes,
  checkoutRoutes,
  customerRoutes,
  dashboardRoutes,
  displayRecordRoutes,
  deliveryRoutes,
  dispatchRoutes,
  driverRoutes,
  employeeRoutes,
  giftCardRoutes,
  labelRoutes,
  locationRoutes,
  menuRoutes,
  pastTicketRoutes,
  pictureRoutes,
  productRoutes,
  printerRoutes,
  readerRoutes,
  receiptRoutes,
  reportRoutes,
  savedTicketRoutes,
  settingsRoutes,
  stockRoutes,
  supplyRoutes,
  supportRoutes,
  ticketRoutes,
  zoneRoutes,
];

/**
 * Wraps a handler so that it runs only after the call's device and account have been read.
 */
const guard =
  (handler: Handler): Handler =>
  (call: Call) => {
    // The value is dropped; the reading itself is the check. It has to refuse by throwing, which
    // ends the call before the handler starts. Without these two lines, the routes in forDevices
    // would be answered like the open ones.
    void call.device;
    void call.account;
    return handler(call);
  };

/**
 * A path cut at its slashes. A segment that starts with a colon is a parameter and fits any text
 * in its place.
 */
interface Route {
  method: string;
  segments: string[];
  handler: Handler;
}

/**
 * Cuts a key such as "POST receipts/order/:id" into the method POST and the segments receipts,
 * order and :id. Unless a wrap is given, the handler stays as it is.
 */
const read = (routes: Routes, wrap = (handler: Handler) => handler): Route[] =>
  Object.entries(routes).map(([key, handler]) => {
    // A key needs exactly one space, between method and path: anything after a second one would be
    // lost.
    const [method = "", path = ""] = key.split(" ");
    return { method, segments: path.split("/"), handler: wrap(handler) };
  });

/**
 * Routes of equal rank keep this order, since sorting is stable.
 */
export const table = [
  ...open.flatMap((routes) => read(routes)),
  ...forDevices.flatMap((routes) => read(routes, guard)),
];
// A name counts before a parameter: "tickets/complete/all" is no ticket.
const rank = ({ segments }: Route) => segments.map((segment) => (segment.startsWith(":") ? "1" : "0")).join("");
// findRoute takes the first route that fits, so the order decides. "tickets/complete/all" ranks
// 000 and "tickets/:id/merge" ranks 010, so names win from the left. Routes of different lengths
// never compete, because a fit needs the same number of segments.
table.sort((a, b) => rank(a).localeCompare(rank(b)));

/**
 * Gives null both for an unknown path and for a known path under another method.
 */
export function findRoute(method: string, path: string): { handler: Handler; params: Record<string, string> } | null {
  // Empty segments are dropped, so "displays/" asks for the same as "displays". Decoding comes
  // after the split: an encoded slash stays inside its parameter.
  const asked = path.split("/").filter(Boolean).map(decodeURIComponent);
  const fits = ({ segments }: Route) =>
    segments.length === asked.length && segments.every((part, at) => part.startsWith(":") || part === asked[at]);
  const route = table.find((each) => each.method === method && fits(each));
  if (!route) return null;
  // For "tickets/:id/split", a request for tickets/12/split yields { id: "12" }. Parameters are
  // texts; a handler that needs a number converts it.
  const named = route.segments.flatMap((part, at) => (part.startsWith(":") ? [[part.slice(1), asked[at]]] : []));
  return { handler: route.handler, params: Object.fromEntries(named) };
}

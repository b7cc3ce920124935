// What stands on the counter, to be seen and used in a browser.

import type { IncomingMessage, ServerResponse } from "node:http";
import { readBody } from "../body";
import { Refusal } from "../call";
import { askHandheld } from "../counter/otherReaders";
import { isOwnPage } from "../ownPage";
import type { Demo } from "../server";
import { couponsPage } from "./coupons";
import { errorActions, errorsPage } from "./errors";
import { faultActions, faultsPage } from "./faults";
import { type Html, html, page, script, style } from "./layout";
import { messageActions, messagesPage } from "./messages";
import { orderActions, ordersPage, serveWebhook } from "./orders";
import { otherReaderActions } from "./otherReaders";
import { pairingActions, pairingSection } from "./pairing";
import { printerActions, printersPage } from "./printers";
import { readerActions, readerPage } from "./reader";
import { ticketPage } from "./ticket";

/**
 * Serves for the query of an address and for the fields of a form. A field may be absent despite
 * the type, which is why actions give defaults.
 */
type Query = Record<string, string>;
export type Page = [title: string, draw: (demo: Demo, query: Query) => Html];
/** What a form does, by its path. Answers with the page to go on with. */
export type Actions = Record<string, (demo: Demo, form: Query) => string | Promise<string>>;

/**
 * Looked up by the exact path. Actions answer with these same paths, without the "/demo" of their
 * own.
 */
const pages: Record<string, Page> = {
  "/messages": ["Messages", messagesPage],
  "/reader": ["Card Reader", (demo, query) => html`${readerPage(demo, query)}${pairingSection(demo)}`],
  "/coupons": ["Coupons", couponsPage],
  "/printers": ["Printers", printersPage],
  "/orders": ["Other Systems", ordersPage],
  "/errors": ["Error Reports", errorsPage],
  "/faults": ["Trouble", faultsPage],
};
/**
 * All actions share one table, so their paths must differ: of two equal ones the later spread
 * would win unnoticed.
 */
const actions: Actions = {
  ...messageActions,
  ...readerActions,
  ...otherReaderActions,
  ...printerActions,
  ...orderActions,
  ...pairingActions,
  ...errorActions,
  ...faultActions,
};
const files: Record<string, [type: string, text: string]> = {
  "/demo/style.css": ["text/css", style],
  "/demo/follow.js": ["text/javascript", script],
};

/**
 * How many error reports are kept.
 */
const MAX_REPORTS = 100;

/** Answers whether the request was for one of these pages. */
export async function servePage(
  demo: Demo,
  request: IncomingMessage,
  response: ServerResponse,
  { pathname, searchParams }: URL,
): Promise<boolean> {
  // The same path draws the error page on a GET, so this has to test the method and stand before
  // the lookup of pages.
  if (request.method === "POST" && pathname === "/errors") {
    const report = await readBody(request);
    const { db, reports } = demo.office;
    // A request without a body stores nothing but is still answered with 204. Trimming takes from
    // the front of the list: of 101 reports the first goes.
    db.change(() => {
      if (report) reports.put({ ID: db.next("report"), REPORT: report });
      for (const { ID } of reports.list().slice(0, -MAX_REPORTS)) reports.remove(ID);
    });
    response.writeHead(204).end();
    return true;
  }
  // A GET on an action's path does not run it and finds no page either, so it ends as not
  // answered.
  if (request.method === "POST" && actions[pathname]) {
    // A form of another site must not touch the till.
    if (request.headers.origin && !isOwnPage(request)) {
      response.writeHead(403).end();
      return true;
    }
    // An empty post becomes an empty form, so that actions can take it apart.
    const form = ((await readBody(request)) ?? {}) as Query;
    const next = await Promise.resolve(actions[pathname](demo, form)).catch((error) => {
      if (error instanceof Refusal) return pathname.replace("/demo/", "/").replace(/\/[^/]+$/, "");
      throw error;
    });
    // After a 303 the browser fetches the next page with GET, so reloading that page does not send
    // the form again.
    response.writeHead(303, { location: next }).end();
    return true;
  }
  // A DELETE answers with the list as it is after clearing; other methods just read it.
  if (pathname === "/demo/faults") {
    if (request.method === "DELETE") demo.faults.clear();
    response.writeHead(200, { "content-type": "application/json" }).end(JSON.stringify(demo.faults.list()));
    return true;
  }
  if (pathname === "/bluetooth") {
    // What the app would find on the air, if it ran on a tablet.
    const inReach = demo.office.handhelds.filter(({ ON }) => ON);
    // Turns the office's records into what the app's reader search expects. Handhelds that are
    // switched off were left out above, as they could not be found on the air.
    const readers = inReach.map(({ ID, BATTERY, UPDATE }) => ({
      serialNumber: ID,
      deviceType: "Handheld reader",
      batteryLevel: BATTERY,
      needsUpdate: UPDATE,
    }));
    response.writeHead(200, { "content-type": "application/json" }).end(JSON.stringify(readers));
    return true;
  }
  // "/bluetooth/updated" does not get this far, since it stands in the table of actions above.
  if (request.method === "POST" && pathname.startsWith("/bluetooth/") && isOwnPage(request)) {
    const { office } = demo;
    const said = (await readBody(request)) ?? {};
    // The rest of the path names what is asked of the handheld, and the body holds the details.
    const answer = office.db.change(() => askHandheld(office, pathname.slice("/bluetooth/".length), said));
    response.writeHead(200, { "content-type": "application/json" }).end(JSON.stringify(answer));
    return true;
  }
  if (pathname === "/labelers") {
    // And on the network.
    const on = demo.labelPrinters.filter(({ state }) => state !== "refusing");
    const found = on.map(({ address, labeler }) => ({ ipAddress: address, ...labeler }));
    response.writeHead(200, { "content-type": "application/json" }).end(JSON.stringify(found));
    return true;
  }
  if (pathname === "/webhook") return serveWebhook(demo, request, response);
  if (pathname.startsWith("/ticket/")) {
    // Compares the whole path, so a longer or shorter one finds no ticket. The page is drawn even
    // then, under a 404.
    const ticket = demo.office.tickets.find(({ UNIQUE_ID }) => pathname === `/ticket/${UNIQUE_ID}`);
    response.writeHead(ticket ? 200 : 404, { "content-type": "text/html" });
    response.end(page(pathname, "Your Ticket", ticketPage(ticket)));
    return true;
  }
  // No path is both a file and a page, so at most one of the two answers is written.
  const file = files[pathname];
  if (file) response.writeHead(200, { "content-type": file[0] }).end(file[1]);
  const shown = pages[pathname];
  if (shown) {
    const body = shown[1](demo, Object.fromEntries(searchParams));
    response.writeHead(200, { "content-type": "text/html" }).end(page(pathname, shown[0], body, request.headers.host));
  }
  // False means that nothing was written, and the response is still the caller's to answer.
  return Boolean(file ?? shown);
}

// What speaks to the registers from elsewhere: a scanner, the older ordering system, and the shop's own receiver.
import type { IncomingMessage, ServerResponse } from "node:http";
import { exampleLocation } from "@/records/examples";
import { exampleProducts } from "@/records/examples/products";
import type { LegacyOrder } from "@/records/legacyOrders";
import { readBody } from "../body";
import { isTab } from "../office/legacyOrders";
import { deviceSettingsOf, settingsOf } from "../office/settings";
import type { Demo } from "../server";
import { ago, html } from "./layout";
import type { Actions } from "./pages";

/**
 * How many webhook posts are kept; serveWebhook drops the older ones whenever it stores a new one.
 */
const MAX_POSTS = 30;

export function ordersPage(demo: Demo) {
  const { office } = demo;
  // Registers of the example location that have a truthy STATUS; both selects on this page offer
  // these.
  const registers = office.devices.filter(({ LOCATION_ID, STATUS }) => LOCATION_ID === exampleLocation.ID && STATUS);
  // Used in two forms, for the scanner and for the webhook. The last register is preselected.
  const choose = html`<select name="device" aria-label="Register">${registers.map(
    ({ ID, NAME }) => html`<option value="${ID}" ${ID === registers.at(-1)?.ID && html`selected`}>${NAME}</option>`,
  )}</select>`;
  // The form below stores the ID as text while devices carry numbers, so both sides are compared
  // as strings. Without a setting nothing matches, and the page says that no register takes scans.
  const scanning = settingsOf(office, exampleLocation.ID).BARCODE_SCAN_DEVICE;
  const scanner = registers.find(({ ID }) => String(ID) === String(scanning));
  // A register counts as reporting while its address is not empty, so saving an empty field takes
  // it off this list.
  const posting = registers.filter(({ ID }) => deviceSettingsOf(office, ID).LOCAL_WEBHOOK_URL);
  const posts = office.webhookPosts.list().reverse();

  return html`<h1>Other Systems</h1>
<p class="hint">A scanner that stands apart, the older ordering system, and a receiver to which registers report its orders.</p>
<section class="box customer"><h2>Scanner</h2>
<form action="/demo/orders/scan" method="post"><select name="product" aria-label="Product">${office.products
    .list()
    .map(({ ID, NAME }) => html`<option value="${ID}">${NAME}</option>`)}</select>
<button class="main">Scan</button></form>
<span>${scanner ? `Scans go to ${scanner.NAME}.` : "No register takes scans yet."}</span>
<form action="/demo/orders/scanner" method="post">${choose}<button>Let it take the scans</button></form></section>

<section class="box customer"><h2>Orders and tabs of the older model</h2>
<form action="/demo/orders/place" method="post"><button class="main" name="kind" value="order">Place an order</button>
<button name="kind" value="tab">Save a tab</button></form>
<table>${office.legacyOrders.list().slice(-8).reverse().map(orderRow)}</table></section>

<section class="box customer"><h2>Webhook</h2>
<form action="/demo/orders/webhook" method="post">${choose}
<input name="text" aria-label="Webhook address" value="${demo.url}/webhook"><button>Let it report there</button></form>
<table>${posts.map(
    ({ DATE, KEY, VALUE }) =>
      html`<tr><td>${ago(DATE)}</td><th>${KEY}</th><td><pre>${JSON.stringify(VALUE)}</pre></td></tr>`,
  )}</table>
<span>${posting.length ? `Reporting: ${posting.map(({ NAME }) => NAME).join(", ")}.` : "No register reports yet."}</span></section>`;
}

/**
 * Draws one order or tab with the steps still open to it. A voided or completed one gets no
 * buttons; a tab can be started, put back and completed, but not voided from here.
 */
function orderRow(order: LegacyOrder) {
  const { ID, NAME, DATE_STARTED, DATE_COMPLETED, VOIDED } = order;
  // The order of the tests matters: a completed order usually keeps its DATE_STARTED, so asking
  // for that first would show it as still in the making.
  const state = VOIDED ? "Voided" : DATE_COMPLETED ? "Done" : DATE_STARTED ? "In the making" : "Waiting";
  // The name is typed by the keys of steps, so a button cannot name a step that the advance action
  // does not know.
  const step = (name: keyof typeof steps, label: string) =>
    html`<button name="step" value="${name}">${label}</button> `;
  return html`<tr><th>${isTab(order) ? "Tab" : "Order"} ${ID}, ${NAME}</th><td>${state}</td>
<td><form action="/demo/orders/advance" method="post"><input type="hidden" name="id" value="${ID}">${
    !VOIDED &&
    !DATE_COMPLETED && [
      DATE_STARTED ? [step("complete", "Complete"), step("reset", "Put back")] : step("start", "Start"),
      !isTab(order) && step("void", "Void"),
    ]
  }</form></td></tr>`;
}

/** Each step's event, after "ORDER_" or "TAB_", and what it changes. */
const steps = {
  // Each step is a function so that Date.now() is read when the button is pressed, not once when
  // the module loads. "as const" keeps the pair a tuple, which lets the action take event and
  // change apart with their own types.
  start: () => ["PREPARED", { DATE_STARTED: Date.now() }] as const,
  reset: () => ["DEPREPARED", { DATE_STARTED: null }] as const,
  complete: () => ["FULFILLED", { DATE_COMPLETED: Date.now() }] as const,
  void: () => ["VOIDED", { VOIDED: 1 }] as const,
};

/**
 * Makes an order for one latte that nobody has begun. The same ID serves for the order, its single
 * item and that item's references, so one number from the counter is enough.
 */
function newOrder(ID: number, asTab: boolean): LegacyOrder {
  const { ID: PRODUCT_ID, NAME } = exampleProducts.latte;
  // Spread into the item and into the order, so both start out as waiting.
  const unmade = { DATE_STARTED: null, DATE_COMPLETED: null };
  const ITEMS = [{ ID, ITEM_ID: ID, DAILY_ITEM_ID: ID, PRODUCT_ID, NAME, QUANTITY: 1, ...unmade }];
  // These fields set a tab apart from an order.
  const origin = asTab ? { TICKET_TYPE: "TAB", PLATFORM: 1, TYPE: 0 } : { PLATFORM: 3, TYPE: 3 };
  // The ticket number is the last three digits of the ID: 90000001 gives 1, and 90001000 gives 0.
  return { ID, NAME: "Ada", TICKET_NUMBER: ID % 1000, ...origin, ITEMS, DATE_SENT: Date.now(), ...unmade };
}

export const orderActions: Actions = {
  "/demo/orders/scan": (demo, { product }) => {
    demo.tell("SCAN_PRODUCT", { ID: product });
    return "/orders";
  },
  "/demo/orders/scanner": (demo, { device = "" }) => {
    const { ID } = exampleLocation;
    // The record is written with its whole SETTINGS, so the present ones are spread in first;
    // without them this would wipe the location's other settings. The event after it names just
    // the changed one.
    demo.office.settings.put({ ID, SETTINGS: { ...settingsOf(demo.office, ID), BARCODE_SCAN_DEVICE: device } });
    demo.tell("SETTING_UPDATE", { BARCODE_SCAN_DEVICE: device });
    return "/orders";
  },
  "/demo/orders/place": (demo, { kind }) => {
    const { db, legacyOrders } = demo.office;
    // Registers look for a ticket of the same number to print: there is none so high.
    const order = legacyOrders.put(newOrder(db.next("legacy order", 90_000_001), kind === "tab"));
    // The order is stored before anything is told, so whoever looks it up on hearing the event
    // finds it. A tab is announced by two events, inserted and then saved; an order by one.
    for (const event of isTab(order) ? ["DAILY_TAB_INSERT", "DAILY_TAB_SAVE"] : ["checkout"]) demo.tell(event, order);
    return "/orders";
  },
  "/demo/orders/advance": (demo, { id, step }) => {
    const order = demo.office.legacyOrders.get(Number(id));
    // An unknown step gives an empty pair, so event is undefined and nothing is changed or told.
    const [event, change] = steps[step as keyof typeof steps]?.() ?? [];
    if (order && event) {
      // The event carries no more than the ID, so the change has to be stored before it goes out.
      // Starting tab 90000001 sets its DATE_STARTED and then tells "TAB_PREPARED" with that
      // number.
      demo.office.legacyOrders.put({ ...order, ...change });
      demo.tell(`${isTab(order) ? "TAB" : "ORDER"}_${event}`, order.ID);
    }
    return "/orders";
  },
  "/demo/orders/webhook": (demo, { device, text = "" }) => {
    const ID = Number(device);
    // The device's other settings are carried over, since the record is replaced as a whole. This
    // must come before the sockets are dropped, or a register that reconnects at once could read
    // the old address.
    demo.office.deviceSettings.put({ ID, SETTINGS: { ...deviceSettingsOf(demo.office, ID), LOCAL_WEBHOOK_URL: text } });
    demo.dropSockets(); // no event tells a device's settings: it reads them when it connects again
    return "/orders";
  },
};

/** A stranger to the back office: it takes a post from any page, and asks for no sign-in. */
export async function serveWebhook({ office }: Demo, request: IncomingMessage, response: ServerResponse) {
  // Other methods leave the body null and store nothing, yet get the same answer. That serves the
  // browser's OPTIONS request, which comes before a JSON post from another origin.
  const body = request.method === "POST" ? await readBody(request) : null;
  const { db, webhookPosts } = office;
  if (body) {
    // Drawing the ID, storing the post and trimming the list happen in one change.
    db.change(() => {
      webhookPosts.put({ ID: db.next("webhook post"), DATE: Date.now(), KEY: String(body.KEY), VALUE: body.VALUE });
      // With 31 posts the slice holds the first one, which goes; with 30 or fewer it is empty.
      for (const { ID } of webhookPosts.list().slice(0, -MAX_POSTS)) webhookPosts.remove(ID);
    });
  }
  // A register's page has another origin than this server, so the browser needs leave both for the
  // origin and for the JSON content type.
  const open = { "access-control-allow-origin": "*", "access-control-allow-headers": "content-type" };
  response.writeHead(200, { ...open, "content-type": "application/json" }).end("{}");
  // Tells servePage's caller that the request has been answered, whatever its method.
  return true;
}

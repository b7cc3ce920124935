/*
 * Drives loadLegacyData, loadTicketData and flushTicket on a real store while the back office is
 * mocked. Each mocked call parks its promise in replies under its path, so a test decides which
 * answer comes when. setup empties that map and builds a store bound to location 1; a test then
 * dispatches, settles replies by path, lets pending callbacks run with settle, and reads the
 * state. A reply can be settled only once the load has asked for it, so the steps of a test follow
 * the order of the requests.
 */
import { request } from "@/backoffice/request";
import { fetchOutstandingTickets } from "@/backoffice/tickets";
import type { TicketRecord } from "@/records/tickets";
import { setRunning } from "@/running";
import { type SavedState, setupStore } from "@/store/setupStore";
import { updateAuthCredentials } from "@/store/slices/auth";
import * as tickets from "@/store/slices/tickets";
import { flushTicket, loadTicketData } from "../tickets/openTickets";
import { loadLegacyData } from "./loadLocation";

jest.mock("@/backoffice/request");
jest.mock("@/backoffice/tickets");

// Each reply comes when a test lets it.
const replies: Record<string, { resolve: (reply: unknown) => void; reject: (failure: unknown) => void }> = {};
/**
 * A promise runs its executor at once, so the entry exists as soon as the request is made. A
 * second request for the same path replaces the entry, and the first can then no longer be
 * settled.
 */
const hold = (path: string) =>
  new Promise<never>((resolve, reject) => {
    replies[path] = { resolve, reject } as never;
  });
jest.mocked(request).mockImplementation((path) => hold(path));
jest.mocked(fetchOutstandingTickets).mockImplementation(() => hold("open tickets"));

/** Lets go what waits for a reply. */
const settle = () => new Promise((resolve) => setTimeout(resolve));

/**
 * Paths left from an earlier test have to go, since one test compares the keys of replies. A test
 * may hand in an auth of its own, as saved is spread last.
 */
function setup(saved: object = {}) {
  for (const path of Object.keys(replies)) delete replies[path];
  setRunning({ store: null });
  return setupStore({ auth: { token: "token", device: "device", location: 1 }, ...saved } as SavedState);
}

const CACHE = "partner/cache?FORCE_FULL=true";

test("fills the store, and keeps what the reply leaves out", async () => {
  const { dispatch, getState } = setup({
    shop: { employee: { ID: 4 }, textCampaigns: ["old"] },
    menu: { products: [{ ID: 1 }], categories: [{ ID: 1 }] },
    receipt: { printers: [{ ID: 1 }] },
  });
  const load = dispatch(loadLegacyData());
  replies[CACHE]!.resolve({
    location: { ID: 1 },
    device: null,
    settings: { REPORTING_MODE: "AUDIT" },
    categories: [{ ID: 2 }],
    ingredients: { 12: { ID: 12 }, 3: { ID: 3 }, 7: { ID: 7 } },
    timesheets: [
      { ID: 1, DELIVERY: 1, DATE_END: 5 },
      { ID: 2, DELIVERY: 1, DATE_END: null },
      { ID: 3, DATE_END: null },
    ],
  });
  // The receipts are asked for only after the cache has been stored, so without this pause replies
  // has no entry for them yet.
  await settle();
  replies["receipts/cache"]!.resolve(undefined);
  // Resolves while tables, checks, labels and prompts are still unanswered: the register doesn't
  // wait for them.
  await load;

  const { shop, menu, receipt, reporting, supply, delivery } = getState();
  // The employee is missing in the reply and stays, while a device of null counts as an answer.
  // The old text campaigns don't survive, although the reply has none.
  expect(shop).toMatchObject({ employee: { ID: 4 }, location: { ID: 1 }, device: null, textCampaigns: [] });
  expect(menu).toMatchObject({ products: [{ ID: 1 }], categories: [{ ID: 2 }] });
  expect(receipt.printers).toEqual([{ ID: 1 }]);
  expect(reporting).toMatchObject({ isAuditMode: true, locations: [{ ID: 1 }] });
  // The reply gives these as an object. JavaScript enumerates integer keys in ascending order, so
  // 12, 3, 7 comes out as 3, 7, 12.
  expect(supply.data.map(({ ID }) => ID)).toEqual([3, 7, 12]);
  // Sheet 1 has ended and sheet 3 has no DELIVERY, which leaves 2.
  expect(delivery.activeDrivers.map(({ ID }) => ID)).toEqual([2]);

  // The rest lands by itself, and a failure stays alone.
  jest.spyOn(console, "log").mockImplementationOnce(() => {});
  // loadList hands this failure to logConsole and goes on without a list, so the checks end up as
  // [] and the tables can still land.
  replies.check!.reject({ error: "DOWN" });
  replies["prompts/cache"]!.reject({ error: "DOWN" });
  replies["labels/cache"]!.resolve({ labels: [{ ID: 8 }] });
  await settle();
  expect(getState().table.data).toEqual([]); // waits for both
  replies.tables!.resolve([{ ID: 5 }]);
  await settle();
  expect(getState().table).toMatchObject({ data: [{ ID: 5 }], checks: [] });
  expect(getState().label.data).toEqual([{ ID: 8 }]);
});

test("goes on without a field that can't be read, and names it in the log", async () => {
  const log = jest.spyOn(console, "log").mockImplementation(() => {});
  const { dispatch, getState } = setup({ menu: { categories: [{ ID: 1 }] } });
  // Not awaited, because the receipts stay unanswered here. What the test looks at is stored
  // before they are asked for.
  dispatch(loadLegacyData()).catch(() => {});
  const billings = { 3: { ID: 3 } };
  replies[CACHE]!.resolve({ dashboard: {}, categories: { 2: { ID: 2 } }, billings, products: [{ ID: 5 }] });
  await settle();
  expect(getState().menu).toMatchObject({
    dashboard: { data: [], products: [] },
    categories: [{ ID: 1 }],
    products: [{ ID: 5 }],
  });
  // Log lines that don't match give an empty list, which flatMap drops; only the names of the
  // unread fields remain, in the order they were logged.
  expect(log.mock.calls.flatMap(([text]) => /"(\w+)" can't be read/.exec(text)?.[1] ?? [])).toEqual([
    "dashboard",
    "categories",
    "billings",
  ]);
  log.mockRestore();
});

test("rejects without its receipts, and then asks for no more", async () => {
  const { dispatch, getState } = setup();
  const load = dispatch(loadLegacyData());
  replies[CACHE]!.resolve({ products: [{ ID: 1 }] });
  await settle();
  replies["receipts/cache"]!.reject({ error: "DOWN" });
  await expect(load).rejects.toEqual({ error: "DOWN" });
  expect(getState().menu.products).toHaveLength(1);
  // String keys keep the order of insertion, so this also shows that the receipts came second and
  // that loadTheRest was never reached.
  expect(Object.keys(replies)).toEqual([CACHE, "receipts/cache"]);
});

test("drops every reply that was asked for before a sign-out or another binding", async () => {
  const { dispatch, getState } = setup();
  const load = dispatch(loadLegacyData());
  replies[CACHE]!.resolve({ location: { ID: 1 } });
  await settle();
  replies["receipts/cache"]!.resolve({});
  await load;
  // The first reading has ended, so this starts a new one instead of joining it. The background
  // requests of the first load are still open, too.
  const again = dispatch(loadLegacyData());
  const open = dispatch(loadTicketData());

  dispatch(updateAuthCredentials({ device: "other", location: 2 }));
  // Compared by identity at the end: even a late reply that wrote equal values into a new object
  // would fail the test.
  const before = getState();
  replies["marketing/fundraisers/active"]!.resolve([{ ID: 1 }]);
  replies.tables!.resolve([{ ID: 1 }]);
  replies.check!.resolve([{ ID: 1 }]);
  replies[CACHE]!.resolve({ products: [{ ID: 1 }] });
  replies["open tickets"]!.resolve([{ ID: 1 }]);
  // Loads that somebody awaits tell of the new binding by rejecting; those that loadTheRest
  // started are dropped in silence.
  await expect(again).rejects.toThrow("bound anew");
  await expect(open).rejects.toThrow("bound anew");
  await settle();
  expect(getState()).toBe(before);
});

test("events that come while the open tickets load are newer than the reply", async () => {
  const ticket = (ID: number, NAME = "as loaded") =>
    ({ ID, UNIQUE_ID: `tick_${ID}`, NAME, ITEMS: [] as unknown[] }) as TicketRecord;
  const { dispatch, getState } = setup({ tickets: { data: [1, 2, 3, 4].map((ID) => ticket(ID, "before")) } });
  // Has to begin before the changes below: only what happens between the request and its reply
  // outweighs the reply.
  const load = dispatch(loadTicketData());
  dispatch(tickets.updateTicketPayload(2, { NAME: "changed" }));
  dispatch(flushTicket("tick_3"));
  dispatch(tickets.updateTicket(ticket(5, "created")));
  dispatch(tickets.updateTicket(ticket(6, "created")));
  dispatch(flushTicket("tick_6"));
  // 4 was closed while this device was offline; 6 came and went since.
  replies["open tickets"]!.resolve([1, 2, 3, 6, 7].map((ID) => ticket(ID)));
  await load;
  // 1 and 7 are taken from the reply, 2 keeps its newer name, and 3 and 6 stay away though the
  // reply lists them. 5 is unknown to the reply and goes to the end.
  expect(getState().tickets.data.map(({ ID, NAME }) => `${ID} ${NAME}`)).toEqual([
    "1 as loaded",
    "2 changed",
    "7 as loaded",
    "5 created",
  ]);
});

test("a deleted ticket leaves its house account, too", () => {
  const paid = { UNIQUE_ID: "tick_1", PAYMENT_INTENT: { TOTAL: 300 } };
  const accounts = [
    { ID: 1, TOTAL: 1000, TICKETS: [paid, { UNIQUE_ID: "tick_2" }] },
    { ID: 2, TOTAL: 5 },
  ];
  const { dispatch, getState } = setup({ tickets: { data: [paid] }, billing: { data: accounts } });
  dispatch(flushTicket("tick_1"));
  expect(getState().tickets.data).toEqual([]);
  // The 300 of the ticket comes off the 1000 of the account that lists it, which leaves 700. An
  // account without TICKETS has to pass through unchanged.
  expect(getState().billing.data).toEqual([{ ID: 1, TOTAL: 700, TICKETS: [{ UNIQUE_ID: "tick_2" }] }, accounts[1]]);
});

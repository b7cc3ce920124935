import { device } from "@/platform/device";
import type { AppliedPromotion, PaymentSource } from "@/records/checkout";
import type { LineItem, TicketDiscount, TicketRecord } from "@/records/tickets";
import { base, servers } from "./config";
import { worksHere } from "./employees";
import { type Answer, listOf } from "./fillGaps";
import { request } from "./request";
import { isRefusal, type Method, type Patience, send } from "./transport";

// Tickets lie in a service of their own, which wants to know who is asking in its own way.

interface Setup {
  location: number | string | null;
  /** The device's token. */
  device: string | null;
  /** The account's token. */
  account: string | null;
  /** The key with which the service knows this app. */
  application: string | null;
  /** One of the service's back offices, see `getBaseURL`. */
  mode: string;
  /** `TYPE` of the tickets made here. */
  product: string | null;
  /** Their `PLATFORM`: "KIOSK" or "POS". */
  platform: string | null;
  /** Of the app. */
  version: string | null;
}

const setup: Setup = {
  location: null,
  device: null,
  account: null,
  application: null,
  mode: "LOCAL",
  product: null,
  platform: null,
  version: null,
};

/** Who asks from now on. What is absent or empty stays as it was. */
export function setupKestrelTickets(values: Partial<Setup>): void {
  Object.assign(setup, Object.fromEntries(Object.entries(values).filter(([, value]) => value)));
  console.log(`Kestrel Tickets has been setup with mode: ${setup.mode}`);
}

export function fetchKestrelTicketHeaders(): Record<string, string> {
  const headers = {
    Source: `Kestrel-Tickets ${device.os} v1.0.0`,
    Location: setup.location,
    "Device-Token": setup.device,
    Authentication: setup.account,
    Application: setup.application,
    Versioning: setup.version,
  };
  return Object.fromEntries(
    Object.entries(headers).flatMap(([name, value]) => (value === null ? [] : [[name, String(value)]])),
  );
}

export const fetchApiMode = () => setup.mode;
export const fetchProduct = () => setup.product;
export const fetchPlatform = () => setup.platform;

/** Asks the tickets service, as `request` asks the back office. */
export const askTickets = <Data = unknown>(
  path: string,
  method: Method,
  body?: object,
  patience?: Patience,
): Promise<Answer<Data>> => {
  const json = "application/json";
  const headers = { Accept: json, "Content-Type": json, ...fetchKestrelTicketHeaders() };
  return send(getBaseURL() + path, method, headers, body, patience);
};

function getBaseURL(): string {
  switch (setup.mode) {
    case "LIVE":
      return base(process.env.EXPO_PUBLIC_PRODUCTION_TICKETS ?? servers.production());
    case "BETA":
      return servers.beta();
    case "QE":
      return servers.qe();
    case "REGRESSION":
    case "STAGING":
    case "TESTING":
      return servers.test();
    default:
      return `${base(process.env.EXPO_PUBLIC_LOCAL_TICKETS ?? servers.local())}api/`;
  }
}

/** Sends a sale under its seller's name, or under none when they have been let go since: it counts all the same. */
export const sendSigned = <Body extends { EMPLOYEE_ID?: number | null }, Reply>(
  body: Body,
  send: (body: Body) => Promise<Reply>,
) =>
  send(body).catch(async (failure) => {
    if (body.EMPLOYEE_ID == null || !isRefusal(failure) || (await worksHere(body.EMPLOYEE_ID))) throw failure;
    return send({ ...body, EMPLOYEE_ID: null });
  });

// A ticket's id is its `ID` or its `UNIQUE_ID`.
type Id = number | string;

/** The location's open tickets. */
export const fetchOutstandingTickets = () =>
  listOf(askTickets<TicketRecord[]>("tickets", "GET", undefined, { isLong: true }));
export const fetchTicket = (id: Id) => askTickets<TicketRecord>(`tickets/${id}`, "GET");
export const fetchTicketEvents = (id: Id) => listOf(askTickets<unknown[]>(`tickets/${id}/events`, "GET"));

/** Fires it to the kitchen. */
export const sendTicket = (id: Id) => askTickets(`tickets/${id}`, "POST", {});
export const saveTicket = (id: Id, items: LineItem[], discounts: TicketDiscount[]) =>
  askTickets<TicketRecord>(`tickets/${id}`, "PUT", { ITEMS: items, DISCOUNTS: discounts });
/** Changes the given fields. */
export const updateTicket = (id: Id, patch: { EMPLOYEE_ID?: number | null; [field: string]: unknown }) =>
  sendSigned(patch, (body) => askTickets(`tickets/${id}`, "PATCH", body));
export const processTicket = (id: Id, sources: PaymentSource[]) =>
  askTickets<TicketRecord>(`tickets/${id}/process`, "POST", { SOURCES: sources });

export const putItems = (id: Id, items: LineItem[]) => askTickets(`tickets/${id}/items`, "PUT", { ITEMS: items });
export const putItemsAndDiscounts = (id: Id, items: LineItem[], discounts: TicketDiscount[]) =>
  askTickets(`tickets/${id}/items/discounts`, "PUT", { ITEMS: items, DISCOUNTS: discounts });
export const putPromotions = (id: Id, promotions: AppliedPromotion[]) =>
  request(`tickets/${id}/promotions`, "PUT", { PROMOTIONS: promotions });
export const appendItems = (id: Id, items: LineItem[]) => askTickets(`tickets/${id}/items`, "POST", { ITEMS: items });
export const appendItem = (id: Id, item: LineItem) => appendItems(id, [item]);
/** Refused, the order itself tells whether the line is gone: another register may have taken it off. */
export async function removeItem(id: number, line: number): Promise<void> {
  try {
    await request(`tickets/${id}/items/${line}`, "DELETE", {});
  } catch (failure) {
    if (!isRefusal(failure) || (await fetchTicket(id)).ITEMS.some(({ ID }) => ID === line)) throw failure;
  }
}

// The service has nothing behind these yet: they send nothing.
export const checkKestrelTicketConnection = (): void => {};
export const appendTicket = async (_ticket: Partial<TicketRecord>): Promise<void> => {};
export const modifyTicket = async (_id: Id, _patch: object): Promise<void> => {};

/** What the service itself counts with. Checkout asks `store/actions/cart/fees`. */
export { getGratuityOfLines as fetchAutoGratuityAmount } from "@/pricing/gratuity";

// What the form of a saved order holds, what it asks of that, and what the back office gets.
import { object, string } from "yup";
import { type DeliveryValues, deliveryValues, toDeliveryOrder } from "@/orders/address/deliveryForm";
import type { Flag, Time } from "@/records/common";
import { isPreAuthorizedTip } from "@/records/lineTypes";
import type { OrderType } from "@/records/menu";
import type { TicketRecord } from "@/records/tickets";
import type { OrderDetails } from "@/store/actions/tickets/savedTickets";
import { hasId } from "@/store/changeList";
import { maskPhone } from "@/values/masks";
import { toDollars } from "@/values/money";
import { isValidEmail, isValidPhone, toStoredPhone } from "@/values/phone";
import { compareSequence } from "@/values/sequence";
import { sumOf } from "@/values/sum";

export interface OrderValues extends DeliveryValues {
  /** As it is shown. */
  phone: string;
  email: string;
  name: string;
  /** Null: as soon as possible. */
  date: Time | null;
  /** The `ID` of an order type. */
  type: number;
  notes: string;
  /** The held card. */
  payment: string | null;
  /** Dollars, as they are shown. */
  tip: string;
}

/** Customers place mobile and drive orders themselves. */
export const offeredTypes = (types: OrderType[]): OrderType[] =>
  types
    .filter(({ ENABLED, ARCHIVED, TYPE }) => ENABLED && !ARCHIVED && TYPE !== "MOBILE" && TYPE !== "DRIVE")
    .sort(compareSequence);

export const isDelivery = (types: OrderType[], id: number): boolean =>
  (types.find(hasId(id)) ?? types[0])?.TYPE === "DELIVERY";

/** Those of a ticket; without one, those of a new order. `defaultType` is the device's setting. */
export function startingValues(ticket: TicketRecord | null, types: OrderType[], defaultType: string): OrderValues {
  const tip = sumOf(ticket?.ITEMS.filter(isPreAuthorizedTip) ?? [], ({ AMOUNT }) => AMOUNT);
  const offered = offeredTypes(types);
  const first = (offered.find(hasId(Number.parseInt(defaultType, 10))) ?? offered[0] ?? types[0])!.ID;
  const door = ticket?.DELIVERY?.PAY_AT_DOOR ?? (ticket as { PAY_AT_DOOR?: Flag } | null)?.PAY_AT_DOOR;
  return {
    ...deliveryValues(ticket?.DELIVERY),
    door: door ? 1 : 0,
    phone: maskPhone(ticket?.PHONE ?? ""),
    email: ticket?.EMAIL ?? "",
    name: ticket?.NAME ?? "",
    date: ticket?.DATE_SCHEDULED ?? null,
    type: ticket?.TICKET_TYPE_ID ?? first,
    notes: ticket?.NOTES ?? "",
    payment: ticket?.PAYMENT_INTENT?.PRE_AUTHORIZATION_ID ?? null,
    tip: tip ? toDollars(tip) : "",
  };
}

/** As it is stored: "1" and ten digits. Null for what is no number. */
export const readPhone = (typed: string): string | null => (isValidPhone(typed) ? toStoredPhone(typed) : null);
export const readEmail = (typed: string): string | null => (typed && isValidEmail(typed) ? typed.toLowerCase() : null);

/** A phone number or an e-mail address that was given elsewhere may stay as it is. */
export const rulesFor = (start: OrderValues) => {
  const optional = (name: "phone" | "email", read: (typed: string) => unknown, message: string) =>
    string().test("valid", message, (typed) => !typed?.trim() || typed === start[name] || Boolean(read(typed)));
  return object({
    name: string()
      .required("Order name is required")
      .test("blank", "Please select a name", (name) => name?.trim() !== ""),
    email: optional("email", readEmail, "Please enter a valid email"),
    phone: optional("phone", readPhone, "Please enter a valid phone"),
    tip: string().typeError("Tip has to be a valid number"),
  });
};

/** Of values that keep the rules, for a ticket that holds these. Null for a delivery without an address. */
export function getPayload(values: OrderValues, types: OrderType[], held: TicketRecord | null): OrderDetails | null {
  const PHONE = held?.PHONE && values.phone === maskPhone(held.PHONE) ? held.PHONE : readPhone(values.phone);
  const EMAIL = held?.EMAIL && values.email === held.EMAIL ? held.EMAIL : readEmail(values.email);
  const DELIVERY = isDelivery(types, values.type) ? toDeliveryOrder(values) : undefined;
  if (DELIVERY === null) return null;
  return {
    NAME: values.name,
    NOTES: values.notes,
    TICKET_TYPE_ID: values.type,
    DATE_SCHEDULED: values.date,
    PRE_AUTHORIZATION_ID: values.payment,
    ...(PHONE && { PHONE }),
    ...(EMAIL && { EMAIL }),
    ...(DELIVERY && { DELIVERY }),
  };
}

import type { PaymentSource } from "@/records/checkout";
import type { LineItem, TicketRecord } from "@/records/tickets";
import type { DisplayPayload } from "@/store/slices/display";
import { isEqual } from "@/values/isEqual";

/**
 * The sale as it goes to a display, with each change: what is shown there, or counts in its sums. Whole, most of it would be
 * products, taxes and what the card processor has said. A display keeps what doesn't come, such as the lines of the cart.
 */
export function leanSale({ cart, ticket, checkout, ...more }: DisplayPayload): object {
  const items = (ticket?.uniqueID && ticket.items) || []; // until "Charge", they are the cart's
  const isSame = items.length > 0 && isEqual(items, cart?.items);
  return {
    ...more,
    cart: { ...pick(cart, "tax", "ticket"), ...(!isSame && { items: cart?.items?.map(leanLine) }) },
    ticket: {
      ...pick(ticket, "uniqueID", "name", "redeemRules", "taxEnabled", "taxTicketTypeEnabled"),
      items: items.map(leanLine),
      sources: ticket?.sources?.map(leanSource),
    },
    checkout: {
      ...pick(checkout, "step", "stepParams", "patron", "giftcard", "isReaderPreparing", "isProcessing"),
      items: checkout?.items?.map(leanLine),
      source: checkout?.source && leanSource(checkout.source),
      stripePaymentIntent: checkout?.stripePaymentIntent && pick(checkout.stripePaymentIntent, "id"),
      ticket: checkout?.ticket && leanTicket(checkout.ticket),
    },
  };
}

const leanLine = ({ product, SELECTIONS, ...line }: LineItem) => ({
  ...pick(line, "ID", "CART_ID", "NAME", "TYPE", "OBJECT_ID", "QUANTITY", "DATE_PAYED"),
  ...pick(line, "AMOUNT", "AMOUNT_DISCOUNT", "AMOUNT_TAX", "TOTAL"),
  SELECTIONS: SELECTIONS?.map((chosen) => pick(chosen, "MODIFIER_TYPE", "MODIFIER_NAME", "OPTION_NAME", "QUANTITY")),
  ...(product && { product: pick(product, "TAX_OVERRIDE") }),
});

const leanSource = (source: PaymentSource) => pick(source, "TYPE", "AMOUNT", "AMOUNT_TIP", "CONTENT");

/** Whose it is, and what they can still ask for. */
const leanTicket = (ticket: TicketRecord) => ({
  ...pick(ticket, "ID", "UNIQUE_ID", "NAME", "PHONE", "EMAIL", "ACCOUNT_ID"),
  ...pick(ticket, "LAST_FOUR", "POINTS", "POINTS_EARNED", "POINTS_CARD_LINKED"),
});

const pick = <Fields extends object>(from: Fields | undefined, ...names: (keyof Fields)[]) =>
  Object.fromEntries(names.map((name) => [name, from?.[name]]));

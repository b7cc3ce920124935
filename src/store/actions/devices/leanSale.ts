import type { PaymentSource } from "@/records/checkout";
import type { LineItem, TicketRecord } from "@/records/tickets";
import type { DisplayPayload } from "@/store/slices/display";
import { isEqual } from "@/values/isEqual";

/**
 * The sale as it goes to a display, with each change: what is shown there, or counts in its sums. Whole, most of it would be
 * products, single taxes and what the card processor has said.
 */
export function leanSale({ cart, ticket, checkout, ...more }: DisplayPayload): object {
  const items = (ticket?.uniqueID && ticket.items) || []; // until "Charge", they are the cart's
  const isSame = items.length > 0 && isEqual(items, cart?.items);
  return {
    ...more,
    cart: { tax: cart?.tax, ...(!isSame && { items: cart?.items?.map(leanLine) }) },
    ticket: {
      ...pick(ticket, "uniqueID", "name", "redeemRules", "taxEnabled", "taxTicketTypeEnabled"),
      items: items.map(leanLine),
      sources: ticket?.sources?.map(leanSource),
    },
    checkout: {
      ...pick(checkout, "step", "stepParams", "patron", "items", "stripePaymentIntent", "giftcard"),
      ...pick(checkout, "isReaderPreparing", "isProcessing"),
      source: checkout?.source && leanSource(checkout.source),
      ticket: checkout?.ticket && leanTicket(checkout.ticket),
    },
  };
}

/** Of a product, the display asks one thing: whether it stays taxed. */
const leanLine = ({ product, TAX_RATES: _, SELECTIONS, ...line }: LineItem) => ({
  ...line,
  SELECTIONS: SELECTIONS?.map(({ TAX_RATES: _, ...selection }) => selection),
  ...(product && { product: { TAX_OVERRIDE: product.TAX_OVERRIDE } }),
});

const leanSource = (source: PaymentSource) => pick(source, "TYPE", "AMOUNT", "AMOUNT_TIP", "CONTENT");

/** Whose it is, and what can be done with it once it is paid. */
const leanTicket = ({ ITEMS: _, PAYMENT_INTENT: __, BATCHES: ___, ...ticket }: TicketRecord) => ticket;

const pick = <Fields extends object>(from: Fields | undefined, ...names: (keyof Fields)[]) =>
  Object.fromEntries(names.map((name) => [name, from?.[name]]));

// The `TYPE` of a line, as the back office reads it. "PRODUCT", "GIFT_CARD", "E_GIFT_CARD", "TIP", "FUNDRAISER",
// "TICKET_REFUND", "PRE_TIP", "THIRD_PARTY_TIP" and "UNKNOWN" are written as they are.

/** An item sold at a typed price. */
export const CUSTOM_PRODUCT_TYPE = "CUSTOM_PRODUCT";
/** A fee that the system adds: processing, service, delivery. */
export const DELIVERY_FEE_TYPE = "FEE";
/** A fee that an employee adds. */
export const FEE_TYPE = "TICKET_FEE";
/** A ticket discount given at the register; older tickets hold their discounts as lines of this type. */
export const DISCOUNT_TYPE = "TICKET_DISCOUNT";

export const isDonation = ({ TYPE }: { TYPE: string }): boolean => TYPE === "FUNDRAISER";

/** The name of the tip that a customer agrees to when a card is held for a saved ticket. Merged tickets have several. */
export const PRE_AUTHORIZED_TIP = "Pre-Authorized Tip";

export const isPreAuthorizedTip = (line: { TYPE: string; NAME: string; DATE_PAYED?: number | null }): boolean =>
  line.TYPE === "TIP" && line.NAME === PRE_AUTHORIZED_TIP && !line.DATE_PAYED;

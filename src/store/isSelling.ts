import type { RootState } from "./reducer";

/** Whether something lies in the cart or is being paid, whatever screen is in front: a restart would lose it. */
export const isSelling = ({ cart, ticket }: RootState): boolean =>
  cart.items.length > 0 || cart.ticket !== null || ticket.uniqueID !== null;

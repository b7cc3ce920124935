import { TAX_STATUSES, type TicketRecord } from "@/records/tickets";
import type { RootState, Thunk } from "@/store/reducer";
import { updateCartTax } from "@/store/slices/cart";
import { updateTicketTaxStatus } from "@/store/slices/tickets";
import { fetchCartTicket, kindOf } from "./totals";

// An open ticket knows itself whether it is taxed. The switch of a cart that edits it follows.

export function isTicketTaxed(state: RootState, ticket: TicketRecord): boolean {
  const { taxEnabled, taxTicketTypeEnabled } = kindOf(state, ticket);
  return taxEnabled && taxTicketTypeEnabled;
}

/** A ticket's tax was switched, here or on another device. */
export const takeTaxStatus =
  (uniqueID: string, status: number): Thunk =>
  (dispatch, getState) => {
    dispatch(updateTicketTaxStatus(uniqueID, status));
    const ticket = dispatch(fetchCartTicket());
    if (getState().cart.ticket !== uniqueID) return;
    dispatch(updateCartTax(ticket ? isTicketTaxed(getState(), ticket) : status !== TAX_STATUSES.OFF));
  };

/** Takes in news of a ticket, which may bring another order type or tax status. */
export const followTax =
  (news: Thunk): Thunk =>
  (dispatch, getState) => {
    const isTaxed = () => {
      const ticket = dispatch(fetchCartTicket());
      return ticket && isTicketTaxed(getState(), ticket);
    };
    const before = isTaxed();
    dispatch(news);
    const after = isTaxed();
    if (before !== null && after === !before) dispatch(updateCartTax(after));
  };

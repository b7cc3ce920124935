import type { CheckoutTicket, PaymentSource } from "@/records/checkout";
import { append, changerOf } from "../changeList";
import { defineSlice } from "../defineSlice";
import type { Thunk } from "../reducer";

/** The ticket being paid. The customer display receives it as it is: its field names are a wire format. */
type TicketState = CheckoutTicket;

const initialState: TicketState = {
  id: null,
  cartID: null,
  uniqueID: null,
  name: null,
  type: null,
  phone: null,
  email: null,
  sources: [],
  items: [],
  discounts: [],
  promotions: [],
  redeemRules: [],
  notes: null,
  dateScheduled: null,
  employeeID: null,
  accountID: null,
  internalNotes: null,
  authorizationID: null,
  promptResponses: [],
  taxEnabled: true,
  taxTicketTypeEnabled: true,
};
const { changes, sets, merges, reducer } = defineSlice(initialState);

/** Sets several fields at once. */
export const updateTicket = merges("UPDATE_TICKET");
export const resetTicket = changes("RESET_TICKET", () => initialState);
export const updateTicketID = sets("id", "UPDATE_TICKET_ID");
export const updateTicketCartID = sets("cartID", "UPDATE_TICKET_CART_ID");
export const updateTicketUniqueID = sets("uniqueID", "UPDATE_TICKET_UNIQUE_ID");
export const updateTicketName = sets("name", "UPDATE_TICKET_NAME");
export const updateTicketType = sets("type", "UPDATE_TICKET_TYPE");
export const updateTicketPhone = sets("phone", "UPDATE_TICKET_PHONE");
export const updateTicketEmail = sets("email", "UPDATE_TICKET_EMAIL");
export const updateTicketSources = sets("sources", "UPDATE_TICKET_SOURCES");
export const updateTicketItems = sets("items", "UPDATE_TICKET_ITEMS");
export const updateTicketDiscounts = sets("discounts", "UPDATE_TICKET_DISCOUNTS");
export const updateTicketPromotions = sets("promotions", "UPDATE_TICKET_PROMOTIONS");
export const updateTicketRedeemRules = sets("redeemRules", "UPDATE_TICKET_REDEEM_RULES");
export const updateTicketNotes = sets("notes", "UPDATE_TICKET_NOTES");
export const updateTicketDateScheduled = sets("dateScheduled", "UPDATE_TICKET_DATE_SCHEDULED");
export const updateTicketEmployeeID = sets("employeeID", "UPDATE_TICKET_EMPLOYEE_ID");
export const updateTicketAccountID = sets("accountID", "UPDATE_TICKET_ACCOUNT_ID");
export const updateTicketInternalNotes = sets("internalNotes", "UPDATE_TICKET_INTERNAL_NOTES");
export const updateTicketAuthorizationID = sets("authorizationID", "UPDATE_TICKET_AUTHORIZATION_ID");
export const updateTicketPromptResponses = sets("promptResponses", "UPDATE_TICKET_PROMPT_RESPONSES");
export const updateTicketTaxEnabled = sets("taxEnabled", "UPDATE_TICKET_TAX_ENABLED");
export const updateTicketTypeTaxEnabled = sets("taxTicketTypeEnabled", "UPDATE_TICKET_TYPE_TAX_ENABLED");

/** Records a tender that has been taken. */
export const insertTicketSource = changerOf(
  (state) => state.ticket.sources,
  updateTicketSources,
)(append<PaymentSource>);

export const fetchTicketCoupons = (): Thunk<TicketState["promotions"]> => (_, getState) =>
  getState().ticket.promotions.filter((promotion) => promotion.COUPON_ID);

export const fetchTicketPromotions = (): Thunk<TicketState["promotions"]> => (_, getState) =>
  getState().ticket.promotions.filter((promotion) => !promotion.COUPON_ID);

export const fetchTicketRedeemRules = (): Thunk<TicketState["redeemRules"]> => (_, getState) =>
  getState().ticket.redeemRules;

export default reducer();

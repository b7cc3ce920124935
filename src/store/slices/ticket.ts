import { createAction, createReducer } from "@reduxjs/toolkit";
import type { CheckoutTicket } from "@/records/checkout";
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

/** Sets several fields at once. */
export const updateTicket = createAction<Partial<TicketState>>("UPDATE_TICKET");
export const resetTicket = createAction("RESET_TICKET");
export const updateTicketID = createAction<TicketState["id"]>("UPDATE_TICKET_ID");
export const updateTicketCartID = createAction<TicketState["cartID"]>("UPDATE_TICKET_CART_ID");
export const updateTicketUniqueID = createAction<TicketState["uniqueID"]>("UPDATE_TICKET_UNIQUE_ID");
export const updateTicketName = createAction<TicketState["name"]>("UPDATE_TICKET_NAME");
export const updateTicketType = createAction<TicketState["type"]>("UPDATE_TICKET_TYPE");
export const updateTicketPhone = createAction<TicketState["phone"]>("UPDATE_TICKET_PHONE");
export const updateTicketEmail = createAction<TicketState["email"]>("UPDATE_TICKET_EMAIL");
export const updateTicketSources = createAction<TicketState["sources"]>("UPDATE_TICKET_SOURCES");
export const updateTicketItems = createAction<TicketState["items"]>("UPDATE_TICKET_ITEMS");
export const updateTicketDiscounts = createAction<TicketState["discounts"]>("UPDATE_TICKET_DISCOUNTS");
export const updateTicketPromotions = createAction<TicketState["promotions"]>("UPDATE_TICKET_PROMOTIONS");
export const updateTicketRedeemRules = createAction<TicketState["redeemRules"]>("UPDATE_TICKET_REDEEM_RULES");
export const updateTicketNotes = createAction<TicketState["notes"]>("UPDATE_TICKET_NOTES");
export const updateTicketDateScheduled = createAction<TicketState["dateScheduled"]>("UPDATE_TICKET_DATE_SCHEDULED");
export const updateTicketEmployeeID = createAction<TicketState["employeeID"]>("UPDATE_TICKET_EMPLOYEE_ID");
export const updateTicketAccountID = createAction<TicketState["accountID"]>("UPDATE_TICKET_ACCOUNT_ID");
export const updateTicketInternalNotes = createAction<TicketState["internalNotes"]>("UPDATE_TICKET_INTERNAL_NOTES");
export const updateTicketAuthorizationID = createAction<TicketState["authorizationID"]>(
  "UPDATE_TICKET_AUTHORIZATION_ID",
);
export const updateTicketPromptResponses = createAction<TicketState["promptResponses"]>(
  "UPDATE_TICKET_PROMPT_RESPONSES",
);
export const updateTicketTaxEnabled = createAction<boolean>("UPDATE_TICKET_TAX_ENABLED");
export const updateTicketTypeTaxEnabled = createAction<boolean>("UPDATE_TICKET_TYPE_TAX_ENABLED");

/** Records a tender that has been taken. */
export const insertTicketSource =
  (source: TicketState["sources"][number]): Thunk =>
  (dispatch, getState) =>
    dispatch(updateTicketSources([...getState().ticket.sources, source]));

export const fetchTicketCoupons = (): Thunk<TicketState["promotions"]> => (_, getState) =>
  getState().ticket.promotions.filter((promotion) => promotion.COUPON_ID);

export const fetchTicketPromotions = (): Thunk<TicketState["promotions"]> => (_, getState) =>
  getState().ticket.promotions.filter((promotion) => !promotion.COUPON_ID);

export const fetchTicketRedeemRules = (): Thunk<TicketState["redeemRules"]> => (_, getState) =>
  getState().ticket.redeemRules;

export default createReducer(initialState, (on) => {
  on.addCase(updateTicket, (ticket, { payload }) => ({ ...ticket, ...payload }));
  on.addCase(resetTicket, () => initialState);
  on.addCase(updateTicketID, (ticket, { payload }) => ({ ...ticket, id: payload }));
  on.addCase(updateTicketCartID, (ticket, { payload }) => ({ ...ticket, cartID: payload }));
  on.addCase(updateTicketUniqueID, (ticket, { payload }) => ({ ...ticket, uniqueID: payload }));
  on.addCase(updateTicketName, (ticket, { payload }) => ({ ...ticket, name: payload }));
  on.addCase(updateTicketType, (ticket, { payload }) => ({ ...ticket, type: payload }));
  on.addCase(updateTicketPhone, (ticket, { payload }) => ({ ...ticket, phone: payload }));
  on.addCase(updateTicketEmail, (ticket, { payload }) => ({ ...ticket, email: payload }));
  on.addCase(updateTicketSources, (ticket, { payload }) => ({ ...ticket, sources: payload }));
  on.addCase(updateTicketItems, (ticket, { payload }) => ({ ...ticket, items: payload }));
  on.addCase(updateTicketDiscounts, (ticket, { payload }) => ({ ...ticket, discounts: payload }));
  on.addCase(updateTicketPromotions, (ticket, { payload }) => ({ ...ticket, promotions: payload }));
  on.addCase(updateTicketRedeemRules, (ticket, { payload }) => ({ ...ticket, redeemRules: payload }));
  on.addCase(updateTicketNotes, (ticket, { payload }) => ({ ...ticket, notes: payload }));
  on.addCase(updateTicketDateScheduled, (ticket, { payload }) => ({ ...ticket, dateScheduled: payload }));
  on.addCase(updateTicketEmployeeID, (ticket, { payload }) => ({ ...ticket, employeeID: payload }));
  on.addCase(updateTicketAccountID, (ticket, { payload }) => ({ ...ticket, accountID: payload }));
  on.addCase(updateTicketInternalNotes, (ticket, { payload }) => ({ ...ticket, internalNotes: payload }));
  on.addCase(updateTicketAuthorizationID, (ticket, { payload }) => ({ ...ticket, authorizationID: payload }));
  on.addCase(updateTicketPromptResponses, (ticket, { payload }) => ({ ...ticket, promptResponses: payload }));
  on.addCase(updateTicketTaxEnabled, (ticket, { payload }) => ({ ...ticket, taxEnabled: payload }));
  on.addCase(updateTicketTypeTaxEnabled, (ticket, { payload }) => ({ ...ticket, taxTicketTypeEnabled: payload }));
});

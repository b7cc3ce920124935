import { createAction, createReducer } from "@reduxjs/toolkit";

/** How the register's product area looks. */
interface RegisterState {
  /**
   * The page shown: -1 all products, -2 special items, above 0 a category's `ID`, -10 and below a dashboard
   * (-14 is the one with `ID` 4).
   */
  category: number;
  search: string;
  /** True: tiles; false: a list. */
  grid: boolean;
  /** The saved tickets stand open beside the products. */
  openSavedTickets: boolean;
  /** Counts the sales, which have no id while they are in the cart: an answer for one is nothing for the next. */
  sale: number;
}

const initialState: RegisterState = { category: -1, search: "", grid: true, openSavedTickets: false, sale: 0 };

export const updateRegisterCategory = createAction<number>("UPDATE_REGISTER_CATEGORY");
export const updateRegisterGrid = createAction<boolean>("UPDATE_GRID");
export const updateRegisterSearch = createAction<string>("UPDATE_REGISTER_SEARCH");
export const updateOpenSavedTickets = createAction<boolean>("UPDATE_OPEN_SAVED_TICKETS");
export const countSale = createAction("COUNT_SALE");

export default createReducer(initialState, (on) => {
  on.addCase(updateRegisterCategory, (register, { payload }) => ({ ...register, category: payload }));
  on.addCase(countSale, (register) => ({ ...register, sale: register.sale + 1 }));
  on.addCase(updateRegisterGrid, (register, { payload }) => ({ ...register, grid: payload }));
  on.addCase(updateRegisterSearch, (register, { payload }) => ({ ...register, search: payload }));
  on.addCase(updateOpenSavedTickets, (register, { payload }) => ({ ...register, openSavedTickets: payload }));
});

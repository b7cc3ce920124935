import { defineSlice } from "../defineSlice";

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

const { changes, sets, reducer } = defineSlice<RegisterState>({
  category: -1,
  search: "",
  grid: true,
  openSavedTickets: false,
  sale: 0,
});

export const updateRegisterCategory = sets("category", "UPDATE_REGISTER_CATEGORY");
export const updateRegisterGrid = sets("grid", "UPDATE_GRID");
export const updateRegisterSearch = sets("search", "UPDATE_REGISTER_SEARCH");
export const updateOpenSavedTickets = sets("openSavedTickets", "UPDATE_OPEN_SAVED_TICKETS");
export const countSale = changes("COUNT_SALE", ({ sale }) => ({ sale: sale + 1 }));

export default reducer();

/*
 * Joins the slice reducers into one state and handles two actions ahead of them. A reset builds
 * the defaults anew and carries one field over from the old state. `updateSlice` lays its fields
 * straight over the open slices, whose own reducers don't see that action once there is a state.
 * Other actions go on to the slice reducers. The state's type is derived from the same list of
 * slices that runs.
 */
import { combineReducers, createAction, type ThunkDispatch, type UnknownAction } from "@reduxjs/toolkit";
import auth from "./slices/auth";
import bank from "./slices/bank";
import billing from "./slices/billing";
import cards from "./slices/cards";
import cart from "./slices/cart";
import cash from "./slices/cash";
import check from "./slices/check";
import checklists from "./slices/checklists";
import checkout from "./slices/checkout";
import connection from "./slices/connection";
import counting from "./slices/counting";
import delivery from "./slices/delivery";
import display from "./slices/display";
import entry from "./slices/entry";
import hardware from "./slices/hardware";
import heldForm from "./slices/heldForm";
import ingredient from "./slices/ingredient";
import inventory from "./slices/inventory";
import inventoryLog from "./slices/inventoryLog";
import kiosk from "./slices/kiosk";
import label from "./slices/label";
import layout from "./slices/layout";
import management from "./slices/management";
import menu from "./slices/menu";
import messaging from "./slices/messaging";
import offline from "./slices/offline";
import patrons from "./slices/patrons";
import receipt from "./slices/receipt";
import register from "./slices/register";
import report from "./slices/report";
import reporting from "./slices/reporting";
import settings from "./slices/settings";
import setup from "./slices/setup";
import shop from "./slices/shop";
import supply from "./slices/supply";
import table from "./slices/table";
import ticket from "./slices/ticket";
import tickets from "./slices/tickets";
import transaction from "./slices/transaction";

/** What `updateSlice` may write into: the lists that many screens share, and what belongs to them. */
const openSlices = {
  checklists,
  transaction,
  inventoryLog,
  messaging,
  patrons,
  cash,
  bank,
  cards,
  settings,
  report,
  billing,
  label,
  layout,
  ingredient,
  check,
  reporting,
  supply,
};

const slices = combineReducers({
  ...openSlices,
  shop,
  tickets,
  checkout,
  cart,
  setup,
  inventory,
  hardware,
  auth,
  entry,
  menu,
  management,
  delivery,
  offline,
  register,
  kiosk,
  display,
  ticket,
  table,
  receipt,
  connection,
  counting,
  heldForm,
});

export type RootState = ReturnType<typeof slices>;
/**
 * Thunks get no extra argument: they work with `dispatch` and `getState` alone.
 */
export type Dispatch = ThunkDispatch<RootState, undefined, UnknownAction>;

/** An action that does more than set fields: it may read the state, ask the back office, dispatch others. */
export type Thunk<Result = void> = (dispatch: Dispatch, getState: () => RootState) => Result;

export const RESET_STORE = "RESET_STORE";

type OpenSlice = keyof typeof openSlices;

/** Sets fields by slice: `updateSlice({ patrons: { search: "Ada" } })`. */
export const updateSlice = createAction<{ [Slice in OpenSlice]?: Partial<RootState[Slice]> }>("UPDATE_SLICE");

export function reducer(state: RootState | undefined, action: UnknownAction): RootState {
  if (action.type === RESET_STORE) {
    // Given `undefined`, each slice falls back to its own initial state. A reset without an
    // earlier state leaves the channel at null.
    const fresh = slices(undefined, action);
    // The update channel chosen for this device outlives a sign-out.
    return { ...fresh, auth: { ...fresh.auth, codePushToken: state?.auth.codePushToken ?? null } };
  }
  // Without a state there is nothing to lay fields over, so even an `updateSlice` goes to the
  // slice reducers then.
  if (!state || !updateSlice.match(action)) return slices(state, action);
  const next = { ...state };
  // Goes through the open slices instead of the payload's keys, so a key of some other slice is
  // ignored even where a cast got it past the types.
  for (const slice of Object.keys(openSlices) as OpenSlice[]) {
    const fields = action.payload[slice];
    // The merge is one level deep: `{ transaction: { filter: { PLATFORM: ["WEB"] } } }` replaces
    // the whole `filter`, with its other keys, but keeps `search`. A slice named with `{}` still
    // becomes a new object, while the slices not named keep theirs.
    if (fields) Object.assign(next, { [slice]: { ...state[slice], ...fields } });
  }
  return next;
}

import * as cancelCard from "./actions/cancelCard";
import * as cardActions from "./actions/cards";
import * as cartActions from "./actions/cart";
import * as cartTicket from "./actions/cartTicket";
import * as cashActions from "./actions/cash";
import { loadChecklist } from "./actions/checklists";
import * as checkoutActions from "./actions/checkout";
import * as convertToNewCart from "./actions/convertToNewCart";
import * as deliveries from "./actions/deliveries";
import * as displayActions from "./actions/display";
import { canRetrySale, resetSale, retrySale } from "./actions/failedSale";
import * as fees from "./actions/fees";
import * as finishSale from "./actions/finishSale";
import { fireTicket } from "./actions/fireTicket";
import * as kioskActions from "./actions/kiosk";
import * as leaveCheckout from "./actions/leaveCheckout";
import * as leaveMode from "./actions/leaveMode";
import * as lists from "./actions/lists";
import * as loadLocation from "./actions/loadLocation";
import * as offlineActions from "./actions/offline";
import * as openTickets from "./actions/openTickets";
import * as payment from "./actions/payment";
import { playSound } from "./actions/playSound";
import * as prepareTicket from "./actions/prepareTicket";
import * as readerDisplay from "./actions/readerDisplay";
import * as readers from "./actions/readers";
import * as savedTickets from "./actions/savedTickets";
import { saveSettings } from "./actions/saveSettings";
import * as session from "./actions/session";
import * as staff from "./actions/staff";
import * as stock from "./actions/stock";
import * as tables from "./actions/tables";
import { takeCard } from "./actions/takeCard";
import * as ticketDiscounts from "./actions/ticketDiscounts";
import * as tips from "./actions/tips";
import * as totals from "./actions/totals";
import { updateSlice } from "./reducer";
import * as selection from "./selection";
import * as auth from "./slices/auth";
import * as bank from "./slices/bank";
import * as billing from "./slices/billing";
import * as cards from "./slices/cards";
import * as cart from "./slices/cart";
import * as cash from "./slices/cash";
import * as check from "./slices/check";
import * as checklists from "./slices/checklists";
import * as checkout from "./slices/checkout";
import * as connection from "./slices/connection";
import * as delivery from "./slices/delivery";
import * as display from "./slices/display";
import * as entry from "./slices/entry";
import * as hardware from "./slices/hardware";
import * as ingredient from "./slices/ingredient";
import * as inventory from "./slices/inventory";
import * as kiosk from "./slices/kiosk";
import * as label from "./slices/label";
import * as layout from "./slices/layout";
import * as management from "./slices/management";
import * as menu from "./slices/menu";
import * as offline from "./slices/offline";
import * as receipt from "./slices/receipt";
import * as register from "./slices/register";
import * as report from "./slices/report";
import * as reporting from "./slices/reporting";
import * as setup from "./slices/setup";
import * as shop from "./slices/shop";
import * as table from "./slices/table";
import * as ticket from "./slices/ticket";
import * as tickets from "./slices/tickets";
import * as transaction from "./slices/transaction";

// Where two modules share a name, the later one counts: screens get the `updateTicket` of the ticket being paid.
const { default: _reducer, ...actions } = {
  ...selection,
  ...auth,
  ...cart,
  ...checkout,
  ...hardware,
  ...inventory,
  ...shop,
  ...tickets,
  ...entry,
  ...setup,
  ...menu,
  ...management,
  ...delivery,
  ...checklists,
  ...offline,
  ...register,
  ...transaction,
  ...cards,
  ...report,
  ...billing,
  ...kiosk,
  ...label,
  ...ingredient,
  ...cash,
  ...bank,
  ...display,
  ...ticket,
  ...table,
  ...check,
  ...receipt,
  ...connection,
  ...reporting,
  ...layout,
  ...cancelCard,
  ...cardActions,
  ...cartActions,
  ...cartTicket,
  ...cashActions,
  loadChecklist,
  ...checkoutActions,
  ...convertToNewCart,
  ...deliveries,
  ...displayActions,
  canRetrySale,
  resetSale,
  retrySale,
  ...fees,
  ...finishSale,
  fireTicket,
  ...kioskActions,
  ...leaveCheckout,
  ...leaveMode,
  ...lists,
  ...loadLocation,
  ...offlineActions,
  ...openTickets,
  ...payment,
  playSound,
  ...prepareTicket,
  ...readerDisplay,
  ...readers,
  ...savedTickets,
  saveSettings,
  ...session,
  ...staff,
  ...stock,
  ...tables,
  takeCard,
  ...tips,
  ...ticketDiscounts,
  ...totals,
  updateSlice,
};

/** Every action by its name, as connected classes receive them. */
export const getActions = () => actions;

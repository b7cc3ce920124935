import * as cartActions from "./actions/cart/cart";
import * as cartTicket from "./actions/cart/cartTicket";
import * as convertToNewCart from "./actions/cart/convertToNewCart";
import * as fees from "./actions/cart/fees";
import * as ticketDiscounts from "./actions/cart/ticketDiscounts";
import * as totals from "./actions/cart/totals";
import { watchEmptyCart } from "./actions/cart/watchEmptyCart";
import * as cancelCard from "./actions/checkout/cancelCard";
import { canChangeAmount } from "./actions/checkout/changeSale";
import { chargeCard } from "./actions/checkout/chargeCard";
import * as checkoutActions from "./actions/checkout/checkout";
import { createTicket } from "./actions/checkout/createTicket";
import { donate, offerFundraiser } from "./actions/checkout/customerAnswers";
import { cleanCheckout, isPaying, stopPaying } from "./actions/checkout/endSale";
import { canRetrySale, resetSale, retrySale } from "./actions/checkout/failedSale";
import { executeCheckout } from "./actions/checkout/finishSale";
import { fireTicket } from "./actions/checkout/fireTicket";
import { takeGiftCard } from "./actions/checkout/giftCards";
import { noteCheckout, noteSale } from "./actions/checkout/journal";
import * as keyedCard from "./actions/checkout/keyedCard";
import * as leaveCheckout from "./actions/checkout/leaveCheckout";
import { loadOfflineCrypt } from "./actions/checkout/loadOfflineCrypt";
import { takeBackPayments } from "./actions/checkout/otherRegister";
import * as payment from "./actions/checkout/payment";
import * as prepareTicket from "./actions/checkout/prepareTicket";
import { needsQueue, processOffline } from "./actions/checkout/processOffline";
import { processTicket } from "./actions/checkout/processTicket";
import * as promotions from "./actions/checkout/promotions";
import * as rewards from "./actions/checkout/rewards";
import { dropQueuedSale, leaveSale, settleSales } from "./actions/checkout/settleSales";
import * as split from "./actions/checkout/split";
import { takeCard } from "./actions/checkout/takeCard";
import { patchTicket, patchTicketType } from "./actions/checkout/ticketDetails";
import * as tips from "./actions/checkout/tips";
import { undoTender } from "./actions/checkout/undoTender";
import * as billingAccounts from "./actions/customers/billingAccounts";
import * as cardActions from "./actions/customers/cards";
import * as saleCustomer from "./actions/customers/saleCustomer";
import { topUpCard } from "./actions/customers/topUp";
import * as deliveries from "./actions/delivery/deliveries";
import * as zones from "./actions/delivery/zones";
import * as displayActions from "./actions/devices/display";
import * as pairing from "./actions/devices/pairing";
import { playSound } from "./actions/devices/playSound";
import * as printers from "./actions/devices/printers";
import * as readerDisplay from "./actions/devices/readerDisplay";
import * as readers from "./actions/devices/readers";
import * as kioskActions from "./actions/kiosk/kiosk";
import { takeKioskCard } from "./actions/kiosk/kioskCard";
import * as kioskOrder from "./actions/kiosk/kioskOrder";
import * as kioskTicket from "./actions/kiosk/kioskTicket";
import { findSoldOut, loadKiosk } from "./actions/kiosk/loadKiosk";
import { updatePayloadSlice } from "./actions/lists/updatePayloadSlice";
import * as products from "./actions/menu/products";
import * as pastTickets from "./actions/orders/pastTickets";
import * as refunds from "./actions/orders/refunds";
import { catchUp } from "./actions/session/catchUp";
import * as leaveMode from "./actions/session/leaveMode";
import * as loadLocation from "./actions/session/loadLocation";
import { fetchReceiptData, untilCaughtUp } from "./actions/session/readLocation";
import { saveSettings } from "./actions/session/saveSettings";
import * as session from "./actions/session/session";
import * as dashboards from "./actions/settings/dashboards";
import * as bankActions from "./actions/staff/banks";
import * as cashActions from "./actions/staff/cash";
import { loadChecklist, loadChecklists } from "./actions/staff/checklists";
import { compareEmployee } from "./actions/staff/employees";
import * as staff from "./actions/staff/staff";
import * as timeStamps from "./actions/staff/timeStamps";
import * as tipBuckets from "./actions/staff/tipBuckets";
import { endCount, noteCount, publishCount } from "./actions/stock/counting";
import * as counts from "./actions/stock/counts";
import * as stockRules from "./actions/stock/rules";
import * as stock from "./actions/stock/stock";
import { collectCardToHold } from "./actions/tickets/holdCard";
import * as openTickets from "./actions/tickets/openTickets";
import { mergeTickets, splitTicket } from "./actions/tickets/regroup";
import { changeSavedTicket, chooseSavedTicket, createSavedTicket } from "./actions/tickets/savedTickets";
import * as tables from "./actions/tickets/tables";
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
  ...billingAccounts,
  ...cardActions,
  ...saleCustomer,
  topUpCard,
  ...cartActions,
  ...cartTicket,
  watchEmptyCart,
  ...cashActions,
  ...bankActions,
  loadChecklist,
  catchUp,
  fetchReceiptData,
  untilCaughtUp,
  loadChecklists,
  ...timeStamps,
  ...tipBuckets,
  ...checkoutActions,
  canChangeAmount,
  donate,
  offerFundraiser,
  takeGiftCard,
  ...keyedCard,
  ...promotions,
  ...rewards,
  ...split,
  ...convertToNewCart,
  ...dashboards,
  ...deliveries,
  ...zones,
  ...displayActions,
  canRetrySale,
  resetSale,
  retrySale,
  ...fees,
  cleanCheckout,
  createTicket,
  executeCheckout,
  isPaying,
  needsQueue,
  processOffline,
  processTicket,
  stopPaying,
  fireTicket,
  chargeCard,
  dropQueuedSale,
  leaveSale,
  noteCheckout,
  noteSale,
  settleSales,
  ...kioskActions,
  ...kioskOrder,
  ...kioskTicket,
  findSoldOut,
  loadKiosk,
  takeKioskCard,
  ...leaveCheckout,
  ...leaveMode,
  updatePayloadSlice,
  ...loadLocation,
  loadOfflineCrypt,
  ...openTickets,
  ...pastTickets,
  ...pairing,
  ...payment,
  playSound,
  ...prepareTicket,
  ...products,
  ...printers,
  ...readerDisplay,
  ...readers,
  ...refunds,
  changeSavedTicket,
  chooseSavedTicket,
  collectCardToHold,
  createSavedTicket,
  mergeTickets,
  splitTicket,
  saveSettings,
  ...session,
  compareEmployee,
  ...staff,
  ...stock,
  ...counts,
  endCount,
  noteCount,
  publishCount,
  ...stockRules,
  ...tables,
  takeBackPayments,
  takeCard,
  ...tips,
  undoTender,
  patchTicket,
  patchTicketType,
  ...ticketDiscounts,
  ...totals,
  updateSlice,
};

/** Every action by its name, as connected classes receive them. */
export const getActions = () => actions;

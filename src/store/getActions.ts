import * as actionModules from "./actionModules";
import { watchEmptyCart } from "./actions/cart/watchEmptyCart";
import { chargeCard } from "./actions/checkout/cards/chargeCard";
import { canChangeAmount } from "./actions/checkout/changeSale";
import { donate, offerFundraiser } from "./actions/checkout/customerAnswers";
import { cleanCheckout, isBeingPaid, isPaying, stopPaying } from "./actions/checkout/finish/endSale";
import { fireTicket } from "./actions/checkout/finish/fireTicket";
import { takeBackPayments } from "./actions/checkout/finish/otherRegister";
import { needsQueue, processOffline } from "./actions/checkout/finish/processOffline";
import { takeGiftCard } from "./actions/checkout/giftCards";
import { noteCheckout, noteSale } from "./actions/checkout/journal/journal";
import { dropQueuedSale, leaveSale, settleSales } from "./actions/checkout/journal/settleSales";
import { patchTicket, patchTicketType } from "./actions/checkout/ticketDetails";
import { fetchReceiptData, untilCaughtUp } from "./actions/session/readLocation";
import { saveSettings, untilSettingsSaved } from "./actions/session/saveSettings";
import { loadChecklist, loadChecklists } from "./actions/staff/checklists";
import { endCount, noteCount, publishCount } from "./actions/stock/counting";
import { mergeTickets, splitTicket } from "./actions/tickets/regroup";
import { changeSavedTicket, chooseSavedTicket, createSavedTicket } from "./actions/tickets/savedTickets";
import { updateSlice } from "./reducer";

// What screens get of the other modules. It stands first, or a name that both have would go unnoticed.
const actions = {
  watchEmptyCart,
  canChangeAmount,
  chargeCard,
  donate,
  offerFundraiser,
  cleanCheckout,
  isBeingPaid,
  isPaying,
  stopPaying,
  fireTicket,
  takeGiftCard,
  noteCheckout,
  noteSale,
  takeBackPayments,
  needsQueue,
  processOffline,
  dropQueuedSale,
  leaveSale,
  settleSales,
  patchTicket,
  patchTicketType,
  fetchReceiptData,
  untilCaughtUp,
  saveSettings,
  untilSettingsSaved,
  loadChecklist,
  loadChecklists,
  endCount,
  noteCount,
  publishCount,
  mergeTickets,
  splitTicket,
  changeSavedTicket,
  chooseSavedTicket,
  createSavedTicket,
  updateSlice,
  ...actionModules,
};

/** Every action by its name, as connected classes receive them. */
export const getActions = () => actions;

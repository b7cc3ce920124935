import type { ProcessorPaymentIntent, TicketPayload } from "@/records/checkout";
import type { Patron } from "@/records/customers";
import type { Category, Product } from "@/records/menu";
import type { DeviceSettings, LocationSettings } from "@/records/settings";
import type { Device, KioskLocation } from "@/records/shop";
import type { LineItem, TicketRecord } from "@/records/tickets";
import { defineSlice } from "../defineSlice";

/** The self-order stand: the order in progress, and its own copy of menu and settings. */
export interface KioskState {
  name: string | null;
  phone: string | null;
  patron: Patron | null;
  /** The reward chosen, and what it takes off. */
  cartLoyaltyRule: { ID: number; AMOUNT: number } | null;
  cart: LineItem[];
  /** The order's latest card payment. Its `amount` is the total that it was made for, without any tip. */
  payment: ProcessorPaymentIntent | null;
  /** The card reader has asked for the tip. */
  deviceTip: boolean;
  /** The ticket as it was sent, while that has failed. It may exist all the same: only this is ever sent again. */
  unconfirmed: TicketPayload | null;
  ticket: TicketRecord | null;
  products: Product[];
  categories: Category[];
  location: KioskLocation | null;
  deviceSettings: DeviceSettings;
  settings: LocationSettings;
  device: Partial<Device>;
  /** The `UNIQUE_ID` that the order's ticket gets. */
  unique: string | null;
}

const newOrder = () => ({
  name: null,
  phone: null,
  patron: null,
  cartLoyaltyRule: null,
  cart: [],
  payment: null,
  deviceTip: false,
  unconfirmed: null,
  ticket: null,
  unique: null,
});
const { changes, sets, merges, reducer } = defineSlice<KioskState>({
  ...newOrder(),
  name: "",
  products: [],
  categories: [],
  location: null,
  deviceSettings: {},
  settings: {},
  device: {},
});

export const updateKiosk = merges("UPDATE_KIOSK");
export const updateKioskCart = sets("cart", "UPDATE_KIOSK_CART");
export const updateKioskCartLoyaltyRule = sets("cartLoyaltyRule", "UPDATE_KIOSK_CART_LOYALTY_RULE");
export const updateKioskPayment = sets("payment", "UPDATE_KIOSK_PAYMENT");
export const updateKioskDeviceTip = sets("deviceTip", "UPDATE_KIOSK_DEVICE_TIP");
export const updateKioskTicket = sets("ticket", "UPDATE_KIOSK_TICKET");
export const updateKioskLocation = sets("location", "UPDATE_KIOSK_LOCATION");
export const updateKioskProducts = sets("products", "UPDATE_KIOSK_PRODUCTS");
export const updateKioskCategories = sets("categories", "UPDATE_KIOSK_CATEGORIES");
export const updateKioskDeviceSettings = sets("deviceSettings", "UPDATE_KIOSK_DEVICE_SETTINGS");
/** Ends the order. */
export const resetKiosk = changes("RESET_KIOSK", newOrder);

export default reducer();

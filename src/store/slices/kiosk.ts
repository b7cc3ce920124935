import { createAction, createReducer } from "@reduxjs/toolkit";
import type { ProcessorPaymentIntent, TicketPayload } from "@/records/checkout";
import type { Patron } from "@/records/customers";
import type { Category, Product } from "@/records/menu";
import type { DeviceSettings, LocationSettings } from "@/records/settings";
import type { Device, KioskLocation } from "@/records/shop";
import type { LineItem, TicketRecord } from "@/records/tickets";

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

const initialState: KioskState = {
  name: "",
  phone: null,
  patron: null,
  cartLoyaltyRule: null,
  cart: [],
  payment: null,
  deviceTip: false,
  unconfirmed: null,
  ticket: null,
  products: [],
  categories: [],
  location: null,
  deviceSettings: {},
  settings: {},
  device: {},
  unique: null,
};

export const updateKiosk = createAction<Partial<KioskState>>("UPDATE_KIOSK");
export const updateKioskCart = createAction<LineItem[]>("UPDATE_KIOSK_CART");
export const updateKioskCartLoyaltyRule = createAction<KioskState["cartLoyaltyRule"]>("UPDATE_KIOSK_CART_LOYALTY_RULE");
export const updateKioskPayment = createAction<ProcessorPaymentIntent | null>("UPDATE_KIOSK_PAYMENT");
export const updateKioskDeviceTip = createAction<boolean>("UPDATE_KIOSK_DEVICE_TIP");
export const updateKioskTicket = createAction<TicketRecord | null>("UPDATE_KIOSK_TICKET");
export const updateKioskLocation = createAction<KioskState["location"]>("UPDATE_KIOSK_LOCATION");
export const updateKioskProducts = createAction<Product[]>("UPDATE_KIOSK_PRODUCTS");
export const updateKioskCategories = createAction<Category[]>("UPDATE_KIOSK_CATEGORIES");
export const updateKioskDeviceSettings = createAction<DeviceSettings>("UPDATE_KIOSK_DEVICE_SETTINGS");
/** Ends the order. */
export const resetKiosk = createAction("RESET_KIOSK");

export default createReducer(initialState, (on) => {
  on.addCase(updateKiosk, (kiosk, { payload }) => ({ ...kiosk, ...payload }));
  on.addCase(updateKioskCart, (kiosk, { payload }) => ({ ...kiosk, cart: payload }));
  on.addCase(updateKioskCartLoyaltyRule, (kiosk, { payload }) => ({ ...kiosk, cartLoyaltyRule: payload }));
  on.addCase(updateKioskPayment, (kiosk, { payload }) => ({ ...kiosk, payment: payload }));
  on.addCase(updateKioskDeviceTip, (kiosk, { payload }) => ({ ...kiosk, deviceTip: payload }));
  on.addCase(updateKioskTicket, (kiosk, { payload }) => ({ ...kiosk, ticket: payload }));
  on.addCase(updateKioskLocation, (kiosk, { payload }) => ({ ...kiosk, location: payload }));
  on.addCase(updateKioskProducts, (kiosk, { payload }) => ({ ...kiosk, products: payload }));
  on.addCase(updateKioskCategories, (kiosk, { payload }) => ({ ...kiosk, categories: payload }));
  on.addCase(updateKioskDeviceSettings, (kiosk, { payload }) => ({ ...kiosk, deviceSettings: payload }));
  on.addCase(resetKiosk, (kiosk) => ({
    ...kiosk,
    name: null,
    phone: null,
    patron: null,
    cartLoyaltyRule: null,
    cart: [],
    payment: null,
    unconfirmed: null,
    ticket: null,
    unique: null,
    deviceTip: false,
  }));
});

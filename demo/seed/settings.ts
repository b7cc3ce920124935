// A value for every switch and choice of the settings screen. Some readers count an unset key as on while its switch
// shows off: with these, what the screen shows is what the café does.
import { DEVICE_COLORS } from "@/backoffice/constants";
import { exampleDevices } from "@/records/examples";
import { exampleOrderTypes } from "@/records/examples/menu";
import type { Settings } from "@/records/settings";

/**
 * Values are the string "0", not the number.
 */
const off = (...keys: string[]): Settings => Object.fromEntries(keys.map((key) => [key, "0"]));

/**
 * The keys that are off are spread first, so a key that is also written out below would take the
 * value from there. ORDER_RESET_TIME holds the word "null" as a string, not an empty value.
 * SAVED_TICKET_MODAL_TABS and TABLE_SERVICE_ENABLED are "0" here, and `seedSavedOrders` writes "1"
 * over them for the example location.
 */
export const locationChoices: Settings = {
  ...off(
    "PRODUCT_COLLAPSED_MODIFIERS",
    "PRODUCT_COLLAPSED_IGNORE_VARIANTS",
    "PASS_PROCESSING_FEES_MOBILE",
    "REWARDS_PROMPT",
    "REQUIRE_CASH_DRAWER",
    "REQUIRE_EMPLOYEE_PIN_CASH_DRAWER_EVENT",
    "ENABLE_STORE_BANKS",
    "V2_CASH_DRAWER_COMMAND",
    "TIME_CARD_CLOCK_IN_PIN",
    "TIME_CARD_BLESSING_CASH_DRAWER_PAYOUTS",
    "TIME_CARD_BREAKS_SHOW_ALERT",
    "AUTO_COMPLETE_REGISTER_ORDERS",
    "AUTO_COMPLETE_KIOSK_ORDERS",
    "AUTO_COMPLETE_MOBILE_ORDERS",
    "AUTO_COMPLETE_WEB_ORDERS",
    "AUTO_COMPLETE_TAB_ORDERS",
    "AUTO_COMPLETE_CUSTOM_PRODUCTS",
    "QUICK_KDS_FORMAT",
    "PIN_PROTECT_REFUNDS",
    "SAVED_TICKET_MODAL_TABS",
    "DAILY_TABS_ENABLED",
    "TABLE_SERVICE_ENABLED",
    "TABLE_SERVICE_EXTENDED_CAPTURE",
    "TABLE_SERVICE_PRINT_TIPS",
    "TABLE_SERVICE_PRINT_QR_CODE",
    "AUTO_GRATUITY_ENABLED",
  ),
  NAME_MODAL_DEFAULT: "1",
  KIOSK_ENABLED: "1",
  REGISTER_COLUMNS: "4",
  ORDER_RESET_TIME: "null",
  TABLE_DEFAULT_ZOOM: "1",
  AUTO_GRATUITY_SEATS: "8",
  AUTO_GRATUITY_AMOUNT: "18",
};

/** Of the location that has this device. */
export const scannerHost: Settings = { BARCODE_SCAN_DEVICE: String(exampleDevices.front.ID) };

/**
 * One device's choices; just the colour depends on the ID passed in. IDs that follow each other
 * land five places apart in the palette and wrap around at its end. In a palette of 12, devices 1,
 * 2 and 3 would get places 5, 10 and 3. The length should not be a multiple of five: a palette of
 * 10 would give places 0 and 5 and nothing else. The ID has to be a whole number from zero up, or
 * the index finds no colour.
 */
export const deviceChoices = (device: number): Settings => ({
  ...off(
    "PRODUCT_MODAL_V2_ENABLED",
    "ALWAYS_SHOW_PATRON_CHECKOUT",
    "FILTER_PATRON_GIFT_CARDS",
    "REGISTER_RECEIPT_TIMEOUT",
    "BETA_INCREMENTAL_CHARGES",
    "SIGNATURE_SCREEN",
    "CHECKOUT_ASSUME_CARD",
    "CARD_READER_V2",
    "IS_FRONT_FACING_HOST_DEVICE",
    "FIRE_ON_ADD_ITEM",
    "SEND_NAMED_TICKETS",
    "FIRE_TICKET_ON_PAYMENT",
    "SAVED_TICKET_SAVE_PATRON",
    "NEW_ORDER_TO_SAVED_TICKET",
    "TICKET_COLLAPSE",
    "COMPACT_TICKETS",
    "IGNORE_MODIFIER_NAMES",
    "HIDE_CUSTOM_ITEMS",
    "PATRON_NAME_OVERRIDE_TICKET_NAME",
    "FLUSH_TICKET_ON_CREATE",
    "TICKET_TIMER",
    "CHECKOUT_SOUND",
  ),
  REGISTER_COMPLETE_ON_RECEIPT: "1",
  TICKET_SCREEN_SWIPE: "1",
  CHECKOUT_MOBILE_SOUND: "1",
  SOUND_INCOMING_ORDER: "DING",
  SOUND_LOOPS: "1",
  SAVE_TICKET_FOCUS_FIELD: null,
  AUTOCLOSE_SAVED_TICKETS_MODAL: "1",
  DEVICE_COLOR: DEVICE_COLORS[(device * 5) % DEVICE_COLORS.length], // neighbours in the list look alike
  KIOSK_TICKET_TYPE: exampleOrderTypes.toGo.ID,
});

import { getUrl } from "./images";

// Names under which credentials are stored on the device. Nothing reads them back: a start finds them in the `auth`
// slice. The user token's name is `getAuthenticationToken`.
export const LOCAL_STORAGE_DEVICE_TOKEN = "device-token";
export const LOCAL_STORAGE_LOCATION = "location";

// The account of an app reviewer, who signs in without a text message. Without these settings there is none.

/** "1" and ten digits. */
export const BACKDOOR_PHONE_NUMBER = process.env.EXPO_PUBLIC_REVIEW_PHONE || null;
/** The six digits that count as the code of the text message. */
export const BACKDOOR_TOKEN = process.env.EXPO_PUBLIC_REVIEW_CODE || null;
/** The user token that the reviewer is signed in with. */
export const BACKDOOR_AUTH = process.env.EXPO_PUBLIC_REVIEW_TOKEN || null;

// The service's codes to leave the modes that customers use.

/** The self-order mode, also on a device without a `KIOSK_PIN`. */
export const KIOSK_EXIT_CODE = process.env.EXPO_PUBLIC_KIOSK_EXIT_CODE ?? "647315";
/** The customer display, once it follows a register. */
export const DISPLAY_UNPAIR_CODE = process.env.EXPO_PUBLIC_DISPLAY_UNPAIR_CODE ?? "647315";

/** Where customers and staff text START to, to receive text messages again. */
export const SUPPORT_TEXT_NUMBER = process.env.EXPO_PUBLIC_SUPPORT_TEXT_NUMBER ?? "(555) 010-0199";

/** The system's own page, printed on receipts. */
export const PRODUCT_SITE = process.env.EXPO_PUBLIC_PRODUCT_SITE ?? "tavero.example";

/** Opens what only the service's own staff may change. Without this setting nothing does. */
export const ADMIN_PIN = process.env.EXPO_PUBLIC_ADMIN_PIN || null;

/** The keys that make a card reader show its pairing code; its maker documents them. */
export const READER_CODE_KEYS = process.env.EXPO_PUBLIC_READER_CODE_KEYS ?? "0-7-1-3-9";

/** The pictures that a product can have without uploading one. Their low resolution is the picture itself. */
export const defaultProductImages = [
  "default-product-logo.png",
  "default-product-bakery.jpg",
  "default-product-beer.jpg",
  "default-product-bowls.jpg",
  "default-product-bread.jpg",
  "default-product-brunch.jpg",
  "default-product-cars.jpg",
  "default-product-cocktails.jpg",
  "default-product-dessert.jpg",
  "default-product-espresso.jpg",
  "default-product-fork.jpg",
  "default-product-grabngo.jpg",
  "default-product-otherbevs.jpg",
  "default-product-greenpizza.jpg",
  "default-product-purplepizza.jpg",
  "default-product-redpizza.jpg",
  "default-product-redpizzawhole.jpg",
  "default-product-retail.jpg",
  "default-product-salad.jpg",
  "default-product-shots.jpg",
  "default-product-smoothies.jpg",
  "default-product-specials.jpg",
  "default-product-stars.jpg",
  "default-product-takebake.jpg",
  "default-product-toast.jpg",
  "default-product-wholepizza.jpg",
  "default-product-wine.jpg",
  "default-product-winner.jpg",
  "default-product-workout.jpg",
].map(getUrl);

/** `TRANSACTION_TYPE` of an older order. */
export const TRANSACTION_TYPES = {
  MOBILE: 0,
  CARD: 1,
  CASH: 2,
  TAB: 3,
  GIFT_CARD: 4,
  OTHER: 5,
  INVOICE: 6,
  REWARD: 7,
  SPLIT: 8,
} as const;

/** What a device's colour is chosen from. */
export const DEVICE_COLORS = [
  "#5CAABC",
  "#438ABE",
  "#B195CD",
  "#75B673",
  "#ADCF7A",
  "#7FC19D",
  "#EC9760",
  "#E99235",
  "#DA755E",
  "#C25B7E",
  "#F1BC52",
  "#EBC149",
];

/** By the `TYPE` of an entry of a gift card's log, what happened. */
export const GIFT_CARD_LOG_TYPES: Record<string, string> = {
  IMPORT: "Imported",
  ACTIVATION: "Activation",
  ACTIVE: "Activation",
  RELOAD: "Card Reload",
  CLEAR: "Card Reset",
  USAGE: "Card Used",
  REFUND_PURCHASE: "Gift Card Purchase Refunded",
  REFUND_USAGE: "Gift Card Usage Refunded",
  BACKFILL: "Backfilled",
  BACKFILL_ACTIVE: "Backfilled",
  BACKFILL_USAGE: "Backfilled",
  BACKFILL_REFUND_PURCHASE: "Backfilled Refunded Gift Card Purchase",
  BACKFILL_REFUND_USAGE: "Backfilled Refunded Gift Card Usage",
  BACKFILL_DUMB: "Backfilled",
  B_DUMB: "Backfilled",
};

/** When a ticket goes to the kitchen: device settings in the order in which they count, with their labels. */
export const FIRE_TICKET_SETTING_OPTIONS = {
  FIRE_ON_ADD_ITEM: "Fire tickets when items are added to cart",
  SEND_NAMED_TICKETS: "Fire tickets when named",
  FIRE_TICKET_ON_PAYMENT: "Fire tickets when payment method is selected",
  FIRE_TICKET_ON_CHECKOUT: "Fire tickets when checkout is complete (default)",
} as const;

import type { Cents, Time } from "./common";

/** A card reader of the location. */
export interface CardReader {
  ID: number;
  NAME: string;
  TYPE: "WIFI" | "BLUETOOTH";
  /** "POS": a register's; "FRONT": that of its customer-facing device; "CHIPPER": a Bluetooth one. */
  MODE: "POS" | "FRONT" | "CHIPPER";
  /** The register it serves. */
  TARGET_DEVICE_ID: number;
  SERIAL_NUMBER: string;
  DATE_ARCHIVED: Time | null;
  SETTINGS?: { CART_ITEM_DISPLAY?: "ITEM_ONLY" | "ITEM_MODIFIER"; CODE_PUSH_TOKEN?: string | null };
  DEVICE_TYPE?: string;
  FRONT_FACING_DISPLAY?: { DEVICE_NAME: string } | null;
}

/** One ping of a register to its customer-facing reader, as the back office has logged it. */
export interface ReaderLogEntry {
  /** "dropped": it was given up. */
  status: string;
  created: Time;
  /** When the reader answered, and when the register had that answer. */
  responded: Time | null;
  confirmed: Time | null;
  /** In percent. */
  connectionInfo?: { strength?: number } | null;
  /** 0 to 1. */
  powerState?: { batteryLevel?: number } | null;
}

/** How well the link to a customer-facing reader works, best last. */
export const READER_DISCONNECTED = "DISCONNECTED";
const READER_VERY_SLOW_CONNECTION = "VERY_SLOW";
export const READER_SLOW_CONNECTION = "SLOW";
const READER_DECENT = "DECENT";
const READER_CONNECTED = "CONNECTED";

export const READER_CONNECTIONS = {
  [READER_DISCONNECTED]: "No Connection",
  [READER_VERY_SLOW_CONNECTION]: "Very Bad Connection",
  [READER_SLOW_CONNECTION]: "Bad Connection",
  [READER_DECENT]: "Slow Connection",
  [READER_CONNECTED]: "Good Connection",
} as const;

export type ReaderLink = keyof typeof READER_CONNECTIONS;

/** The grade of a link by the milliseconds that an answer takes, and those that each grade allows. */
export function gradeLink(time: number, allowed: { good: number; decent: number; slow: number }): ReaderLink {
  if (time > allowed.slow) return READER_VERY_SLOW_CONNECTION;
  if (time > allowed.decent) return READER_SLOW_CONNECTION;
  return time > allowed.good ? READER_DECENT : READER_CONNECTED;
}

/** What the card processor keeps of a charge: a share, and cents with the card at hand or without it. */
export const STRIPE_PERCENT_FEE = 0.029;
export const STRIPE_CP_FIXED_FEE = 5;
export const STRIPE_CNP_FIXED_FEE = 30;

/** The tips that a reader offers by itself, under the card processor's own keys. Three of each kind. */
export interface ReaderTipSettings {
  percentages: number[];
  fixed_amounts: Cents[];
  /** From this amount on it offers the percentages. */
  smart_tip_threshold: Cents;
}

/** What the customer reads until the reader asks for a card. */
export const READER_PREPARING = "One moment, please";

/** What the customer is to do, by the keys under which a Bluetooth reader says it. */
export const READER_DISPLAY_MESSAGES: Record<string, string> = {
  insertCard: "Insert or Tap with Card Reader",
  insertOrSwipeCard: "Insert, Tap, or Swipe with Card Reader",
  multipleContactlessCardsDetected: "Multiple Cards Detected. Please try to Insert or Tap again.",
  removeCard: "Remove Card from Reader",
  retryCard: "Issue Reading Card... Retry Insert or Tap.",
  swipeCard: "Issue Reading Card... Please Swipe Card.",
  tryAnotherCard: "Issue with Card. Please try another Card.",
  tryAnotherReadMethod: "Issue with Read Method. Please Insert or Tap again.",
  checkMobileDevice: "Check Mobile Device",
  cardRemovedTooEarly: "Card Removed too Early. Please Insert or Tap again.",
};

/** The internet reader as the card processor describes it. */
export interface WifiReader {
  status: string;
  action: WifiReaderAction | null;
}

/** What the reader is busy with, or has just failed to do. */
export interface WifiReaderAction {
  /** "set_reader_display" while it only shows the cart. Of anything else, not everybody says what it is. */
  type?: string;
  /** "failed", "succeeded", or still under way. */
  status?: string;
  /** While it collects a card to hold. */
  process_setup_intent?: { setup_intent: string };
  failure_code?: string | null;
  failure_message?: string | null;
}

/** The card processor's record of a card being taken. */
export interface SetupIntent {
  id: string;
  client_secret?: string;
  /** Also of a card that was refused, which has no `generated_card`. */
  latest_attempt?: { payment_method_details?: { card_present?: { generated_card?: string | null } } } | null;
}

import type { Time } from "./common";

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

import type { Flag, Time } from "./common";

/** A receipt design. */
export interface ReceiptTemplate {
  ID: number;
  NAME: string;
  TYPE: string;
  /** 1: one receipt for each unit of each line. */
  ITEM_SPECIFIC: Flag;
  /** The block tree, as JSON. */
  CONTENT: string;
  DATE_CREATED: Time;
  DATE_UPDATED: Time | null;
}

/** A printer that prints receipt templates. */
export interface ReceiptPrinter {
  ID: number;
  NAME: string;
  /** The register that drives it. */
  DEVICE_ID: number;
  DEVICE?: { NAME: string };
  IP_ADDRESS: string;
  CASH_DRAWER: Flag;
  ENABLED: Flag;
  DATE_ARCHIVED: Time | null;
}

/** One template on one printer, with what it prints for. */
export interface ReceiptAssignment {
  ID: number;
  RECEIPT_ID: number;
  RECEIPT?: ReceiptTemplate;
  RECEIPT_PRINTER_ID: number;
  RECEIPT_PRINTER?: { NAME: string };
  ENABLED: Flag;
  DATE_ARCHIVED: Time | null;
  PRINT_ON_TICKET: Flag;
  ONLY_PRINT_NEW: Flag;
  TOGGLE: {
    PLATFORMS: { POS_ENABLED: Flag; KIOSK_ENABLED: Flag; MOBILE_ENABLED: Flag; WEB_ENABLED: Flag };
    TICKET_TYPES: { TICKET_TYPE_ID: number }[];
    DEVICES: { DEVICE_ID: number }[];
    CATEGORIES: { CATEGORY_ID: number }[];
    PRODUCTS: { PRODUCT_ID: number }[];
  };
}

/** Which printer's drawer opens for which device. */
export interface DrawerRoute {
  ID: number;
  RECEIPT_PRINTER_ID: number;
  RECEIPT_PRINTER?: { NAME: string };
  DEVICE_ID: number;
  DEVICE?: { NAME: string };
  ENABLED: Flag;
  DATE_ARCHIVED: Time | null;
}

/** A network printer that prints kitchen tickets and receipts straight from the ticket. */
export interface LegacyPrinter {
  ID: number;
  NAME: string;
  /** The register that prints on it. */
  DEVICE_ID: number;
  IP_ADDRESS: string;
  /** Set: prints only this device's tickets. */
  TARGET_DEVICE_ID: number | null;
  /** 1: prints kitchen tickets. */
  MAKE_TICKET: Flag;
  /** Filters: "*", or a JSON list of ids as text. */
  PLATFORMS: string;
  TYPES: string;
  CATEGORIES: string;
  MODIFIERS: string;
  /** Prints what the ticket events bring. */
  PRINT_PLACED: Flag;
  ONLY_PRINT_NEW: Flag;
  /** One kitchen ticket for each unit. */
  PRINT_SEPARATE_ITEMS: Flag;
  PRINT_ALL_CATEGORIES: Flag;
  NEW_LINE_MODIFIERS: Flag;
  IGNORE_MODIFIER_NAME: Flag;
  GROUP_BY_CATEGORY: Flag;
  DISABLED: Flag;
  CASH_DRAWER: Flag;
  PRINT_PAYMENTS: Flag;
  /** Receipts to sign suggest tips. */
  PRINT_SUGGESTED_TIPS?: Flag;
  PRINT_SAVED_ORDERS?: Flag;
  SHOW_TIP?: Flag;
}

/** A label printer. */
export interface Labeler {
  ID: number;
  NAME: string;
  DEVICE_ID: number;
  IP_ADDRESS: string;
  MODEL: string;
  SERIAL_NUMBER: string;
  PRINT_PRODUCTS: Flag;
  TICKET_TYPES: string;
  CATEGORIES: string;
  LABEL_SIZE: number;
  ROTATE_LABEL: Flag;
  AUTO_CUT: Flag;
}

export interface LabelTemplate {
  ID: number;
  NAME: string;
  CATEGORY_NAME: string;
  LABELER_ID: number;
  LINES: {
    TYPE: "TEXT" | "DATE" | "EMPLOYEE" | "DEVICE" | "BARCODE" | "IMAGE";
    CONTENT: string;
    FONT_SIZE: number;
    FONT_STYLE: string;
    PADDING: string;
  }[];
}

// Two sets side by side, each name a meaning of its own: a name that stands in both is two different colours.

import { isBright } from "@/values/colors";

export const WHITE = "#FFFFFF";
export const BLACK = "#000000";
export const GRAY = "#767676";
export const DISABLED = "#999999";
export const PILL_WHITE = "#F1F1F5";
export const LINE_WHITE = "#E5E5EC";
export const DIVIDER_WHITE = "#F0F0F6";
export const BACKGROUND_WHITE = "#FAFAFA";
export const ERROR = "#DC0000";
export const TAVE_GREEN = "#048848";
export const TAVE_YELLOW = "#FFAA00";
export const TAVE_PURPLE = "#4724FF";
/** What is wrong with a form field. */
export const TAVE_RED = "#DC023F";
/** Behind a strip that tells of trouble, and one that tells of none. */
export const PALE_RED = "#FFEDEB";
export const PALE_GREEN = "#F4FFEB";
/** Behind pictures and badges, on the screens that customers see. */
export const PALE_ACCENT = "#F1F2FD";
export const DISABLED_ICON = "#F1F1F5";
export const LIGHT_PILLAR = "#F4F4F8";
export const DARK_GRAY = "#414445";
export const DEFAULT_GRAY = "#F0F0F6";
export const TEXT_GRAY = "#868686";
export const BRIGHT_GOLD = "#D38714";
export const TROPHY_WIFE = "#EEA22F";
export const LIGHTER_BACKGROUND = "#F7F7FB";
export const POINT_BLUE = "#0063FF";
export const DARK_PILL = "#F1F1F5";
export const PILLAR_BUTTON = "#E0E0E5";
export const DISABLED_ICON_V2 = "#DBDBDB";
export const DISABLED_TEXT = "#BBBBBB";
export const ACCENT_COLOR = "#5C36F4";
export const MEDIUM_LINE = "#D8DCEA";
export const BACKGROUND_GRAY = "#F5F5F9";
export const BLUE_GRAY = "#4A5862";
export const BLUE_GRAY_DARK = "#3C4256";
export const TABLE_GRAY = "#FAFAFC";
export const DASH_LIGHT = "#F8F8FA";

export const COLORS = {
  ACCENT: "#5660ED",
  NON_ACTIVE: "#F5F5F5",
  NEW_BACKGROUND: "#292C4B",
  TEXT_LIGHT_BLACK: "#212121",
  TAVE_GOLD: "#b99438",
  TAVE_MAIN: "#4ACE9C",
  MARL_BLUE: "#326489",
  SOON_ORANGE: "#FFAC5D",
  ORANGE: "#D56D44",
  BACKGROUND: "#F6F6F6",
  RED: "#AA3939",
  TAVE_GRAY: "#242426",
  TEXT_BLACK: "#171717",
  TEXT_GRAY: "#ADADAD",
  TEXT_DARK_GRAY: "#808080",
  TEXT_LIGHT_GRAY: "#868686",
  KDS_DARK_GRAY: "#4C4E52",
  MONEY_GREEN: "#1C9115",
  TAVE_GREEN: "#4ACE9C",
  GRAYED_OUT: "#F4F4F4",
  BUTTON_DISABLED: "#C6C6C6",
  BORDER: "#D7D6D7",
  SCHEDULE_RED: "#D96249",
  WARNING_ORANGE: "#FFAC7C",
  /** What takes something away. */
  TICKET_BACK: "#D24622",
  /** Of the side menu. */
  CURRENT_ENTRY: "#E5E6F9",
  UNREAD: "#FF3D00",
  /** Of a ticket in the kitchen. */
  CARD_HEADER: "#E9E9E9",
  CHIP_TEXT: "#6B7280",
  CHIP: "#E5E7EB",
  /** The marks of a product. */
  NOT_ONLINE: "#ec0505",
  NOT_AT_KIOSK: "#ec33e2",
  TAX_FREE: "#eae7e7",
  BUTTON_BLUE: "#3677DE",
  OUTLINE: "#CCCCCC",
  SWITCH_TRACK: "#E6E6E6",
  ZONE_OUTLINE: "#F00",
} as const;

/** What lies below shows through them. */
export const VEILS = {
  BEHIND_UPDATE: "rgba(128, 128, 128, 0.8)",
  SOLD_OUT_TILE: "rgba(90, 90, 90, 0.28)",
  DISABLED_CHOICE: "rgba(110, 110, 110, 0.35)",
  TILE_LABEL: "rgba(33, 33, 33, 0.85)",
  SOLD_OUT_AT_KIOSK: "rgba(50, 50, 56, 0.62)",
  LINE_ON_DARK: "rgba(255, 255, 255, 0.35)",
} as const;

/** For `boxShadow`, by what casts them. */
export const SHADOWS = {
  SHEET: "0 4px 32px rgba(0, 0, 0, 0.25)",
  MENU: "0 4px 24px rgba(0, 0, 0, 0.25)",
  SUGGESTIONS: "0 2px 12px rgba(0, 0, 0, 0.2)",
  FLOATING_BUTTON: "0 2px 12px rgba(0, 0, 0, 0.3)",
  CHIP: "0 1px 6px rgba(0, 0, 0, 0.3)",
  FIELD: "0 1px 8px rgba(0, 0, 0, 0.14)",
  BOTTOM_BAR: "0 -2px 12px rgba(0, 0, 0, 0.15)",
  BOX: "2px 2px 10px rgba(0, 0, 0, 0.25)",
  LIGHT_BOX: "2px 2px 10px rgba(0, 0, 0, 0.1)",
  ORANGE_BOX: "2px 2px 5px rgba(255, 128, 0, 0.5)",
  GLOW: "0 0 0 4px rgba(255, 128, 0, 0.75)",
  BANK_CARD: "0 16px 32px rgba(41, 44, 75, 0.28)",
} as const;

/** Of a label on a ground that a user may have chosen: white can't be read on a bright one. */
export const textOn = (ground: string): string => (isBright(ground) ? COLORS.TEXT_LIGHT_BLACK : WHITE);

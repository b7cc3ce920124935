// A believable café, as the back office sends it: the records that tests start from and the demo back office sells. Here
// stand the shop and its people; the other files of this folder hold a subject each. The app itself imports none of
// them. Records are shared: a test that changes one makes a copy.
import type { Cents } from "../common";
import { DEVICE_TYPES, type Device, type Employee, type Location } from "../shop";

/** The day on which the café opened: the age of every record that needs one. */
export const OPENED = Date.UTC(2024, 2, 5, 15);

export const exampleLocation: Location = {
  ID: 12,
  NAME: "Marigold Café",
  COMPANY_ID: 3,
  ADDRESS: "18 Harbor Lane",
  CITY: "Alder Bay",
  STATE: "WA",
  ZIPCODE: "98399",
  LATITUDE: 47.2711,
  LONGITUDE: -122.5532,
  TIMEZONE: "America/Los_Angeles",
  STRIPE_LOCATION_ID: "tml_example",
  ICON: "logo.png",
};

export const exampleSettings: Record<string, string> = {
  TIP_ENABLED: "1",
  TIP_MODE: "AFTER",
  TIP_OPTIONS: '["15%","18%","20%"]',
  SMALL_TICKET_TIPS: "1",
  MAXIMUM_SMALL_TICKET_AMOUNT: "1000",
  SMALL_TICKET_TIP_OPTIONS: '["1.00","2.00","3.00"]',
  ALLOW_TIP_ON_AUTO_GRATUITY: "0",
  REWARDS_ENABLED: "1",
  ADVANCED_LOYALTY_ENABLED: "1",
  LOYALTY_POINTS_VERBIAGE: "points",
  TEXT_MARKETING_OPT_IN: "1",
  PASS_PROCESSING_FEES_POS: "0",
  KIOSK_BANNER: "kiosk.png",
  KIOSK_LOGO: "logo.png",
  GIFT_CARD_DISCOUNTS: "0",
  GIFT_CARD_AMOUNT_PRESET: "[1000,2500,5000]",
  GIFT_CARD_POS_UPDATE: "1",
  ENABLE_CUSTOMER_BIRTHDAY_SIGNUP: "1",
  ORDER_ESTIMATE: "10",
  DELIVERY_ESTIMATE: "40",
  DELIVERY_ENABLED: "1",
  TICKET_SYSTEM_BETA: "1",
  DRIVER_BANK_DEFAULT: "2000",
  CONFIRM_COMPLETE_ORDER: "1",
  VIEW_TICKET_HIGHLIGHT: "1",
  SUPPLY_CHAIN_TRACKING_ENABLED: "1",
  SUPPLY_CHAIN_WHITELISTED: "1",
};

/** Those of a register. */
export const exampleDeviceSettings: Record<string, string> = {
  PIN_PROTECT_POS: "1",
  PIN_PROTECT_DURATION: "300",
  REGISTER_ASK_ORDER_TYPE: "1",
  DEFAULT_ORDER_TYPE: "null",
  DEFAULT_CATEGORY: "*",
  BARCODE_SCANNER: "1",
  TICKET_CATEGORIES: "*",
  TICKET_PRODUCTS: "*",
  TICKET_PLATFORMS: "*",
  TICKET_DEVICES: "*",
  TICKET_TYPES: "*",
  TICKET_EXPO_SCREEN: "0",
  HIDE_TICKET_NUMBERS: "0",
  SCHEDULED_VIEW: "30",
};

const device = (ID: number, NAME: string): Device => {
  return { ID, NAME, UNIQUE_ID: `device_example${ID}`, TYPE: DEVICE_TYPES.REGISTER, STATUS: 1, SETTINGS: {} };
};

export const exampleDevices = {
  front: device(1, "Front Register"),
  bar: device(2, "Bar Register"),
  kitchen: device(3, "Kitchen Screen"),
  retired: { ...device(4, "Old Register"), STATUS: 0 },
  grill: device(5, "Grill Screen"),
} satisfies Record<string, Device>;

const role = (ID: number, ROLE_ID: number, ROLE_NAME: string, RATE: Cents) => ({ ID, ROLE_ID, ROLE_NAME, RATE });

export const exampleEmployees = {
  /** May do everything. */
  manager: {
    ID: 31,
    FULL_NAME: "Mara Lindqvist",
    PIN: "1234",
    EMPLOYEE_ROLES: [role(1, 1, "Manager", 2900)],
    PERMISSIONS: ["ADMIN_FULL"],
  },
  barista: {
    ID: 32,
    FULL_NAME: "Theo Okafor Bell",
    PIN: "2468",
    EMPLOYEE_ROLES: [role(2, 2, "Barista", 1850), role(3, 3, "Shift Lead", 2100)],
    PERMISSIONS: ["DISCOUNTS_APPLY", "TICKET_FULL", "PRODUCTS_REPORT", "CATEGORY_REPORT", "INVENTORY_REPORT"],
  },
  /** May do nothing that is protected. */
  cook: {
    ID: 33,
    FULL_NAME: "Ines Duarte",
    PIN: "0357",
    EMPLOYEE_ROLES: [role(4, 4, "Cook", 2000), role(5, 5, "Baker", 2100)],
    PERMISSIONS: [],
  },
} satisfies Record<string, Employee>;

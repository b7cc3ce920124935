/*
 * Assembles the menu of the café from the example products and categories, adding order types,
 * discounts, fees and two dashboards. It all happens once, while the module loads. The product
 * list holds the very objects of `exampleProducts`, whereas each category is copied and given its
 * switches; the shop category is recognized by identity, before the copy, and is kept off the
 * kiosk. Rules, fees and dashboards refer to products, categories and order types by id alone.
 */
import {
  type Category,
  type Dashboard,
  type DashboardProduct,
  type MenuDiscount,
  type OrderType,
  type OtherPayment,
  type Product,
  RULE_DISCOUNT_TYPES,
  RULE_TRIGGER_SCOPES,
  type RuleDiscount,
  type ServiceFee,
} from "../menu";
import { exampleCategories, exampleProducts } from "./products";

/**
 * These calls run before the line that defines `orderType`. That works because a function
 * declaration is hoisted; a `const` arrow function in its place would throw here.
 */
export const exampleOrderTypes = {
  forHere: orderType(1, "For Here", "IN-STORE", "5660ED"),
  toGo: orderType(2, "To Go", "IN-STORE", "4ACE9C"),
  table: orderType(3, "Table", "TABLE", "B195CD"),
  /** Free of tax, but for products that override it. */
  wholesale: orderType(4, "Wholesale", "IN-STORE", "438ABE", { TAX_DISABLED: 1 }),
  pickup: orderType(5, "Mobile Pickup", "MOBILE", "EC9760"),
  delivery: orderType(6, "Delivery", "DELIVERY", "C25B7E"),
  /** Its card is only held, and charged once the tip is known. */
  tab: orderType(7, "Tab", "EXTENDED", "5CAABC"),
};

function orderType(ID: number, NAME: string, TYPE: string, COLOR: string, more: Partial<OrderType> = {}): OrderType {
  // `SEQ` follows the id, so the order types sort in the order of their numbers unless `more` says
  // otherwise.
  return { ID, NAME, TYPE, ENABLED: 1, ARCHIVED: 0, TAX_DISABLED: 0, SEQ: ID, COLOR, ...more };
}

/**
 * `CONTENT` is read by `TYPE`: 1 with 10 is ten percent, 0 with 100 is one dollar in cents.
 */
const discount = (ID: number, NAME: string, TYPE: number, CONTENT: number): MenuDiscount => {
  // Types 2 and 3 belong to products, 0 and 1 do not. "Day-Old" has type 3, so it gets `PRODUCT` 1
  // and no logo, while "Staff 50%" has type 1 and gets `discount2.png`.
  const isOfProduct = TYPE > 1;
  const LOGO = isOfProduct ? null : `discount${ID}.png`;
  return { ID, NAME, TYPE, CONTENT, PRODUCT: isOfProduct ? 1 : 0, ARCHIVED: 0, LOGO };
};

/**
 * The ids are written out by hand: category 5 is the bakery and product 1006 the mug. Renumbering
 * either in `products.ts` would leave its rule pointing elsewhere, with no type error.
 */
const ruleDiscounts: RuleDiscount[] = [
  {
    ID: 1,
    NAME: "Baker's Choice",
    TYPE: RULE_DISCOUNT_TYPES.PERCENTAGE,
    CONTENT: 50,
    TRIGGER: {
      ID: 1,
      ENABLED: 1,
      SCOPE: RULE_TRIGGER_SCOPES.CATEGORY,
      CATEGORIES: [5],
      TRIGGER_TYPE: 0,
      TRIGGER_AMOUNT: 4,
    },
  },
  {
    ID: 2,
    NAME: "Beans & Mug",
    TYPE: RULE_DISCOUNT_TYPES.FLAT,
    CONTENT: 300,
    TRIGGER: {
      ID: 2,
      ENABLED: 1,
      SCOPE: RULE_TRIGGER_SCOPES.PRODUCT,
      PRODUCTS: [1006],
      TRIGGER_TYPE: 0,
      TRIGGER_AMOUNT: 2,
    },
  },
];

/**
 * Each fee is tied to an order type by id: 3 is `table` and 6 is `delivery` above. `AMOUNT`
 * depends on `TYPE`: 5 is a percentage, 150 a sum in cents.
 */
const serviceFees: ServiceFee[] = [
  {
    ID: 1,
    UNIQUE_ID: "servfee_example1",
    NAME: "Table Service",
    TYPE: "PERCENT",
    AMOUNT: 5,
    RATE: 8.25,
    IS_PRE_TAX: 1,
    MIN_AMOUNT: 0,
    MAX_AMOUNT: 0,
    DATE_ARCHIVED: null,
    TICKET_TYPES: [{ TICKET_TYPE_ID: 3, ENABLED: 1, DATE_ARCHIVED: null }],
  },
  {
    ID: 2,
    UNIQUE_ID: "servfee_example2",
    NAME: "Delivery Packaging",
    TYPE: "FLAT",
    AMOUNT: 150,
    RATE: null,
    IS_PRE_TAX: 0,
    MIN_AMOUNT: 0,
    MAX_AMOUNT: 5000,
    DATE_ARCHIVED: null,
    TICKET_TYPES: [{ TICKET_TYPE_ID: 6, ENABLED: 1, DATE_ARCHIVED: null }],
  },
];

const favorites = [
  exampleProducts.latte,
  exampleProducts.drip,
  exampleProducts.coldBrew,
  exampleProducts.croissant,
  exampleProducts.avocadoToast,
];
const rush = [
  exampleProducts.drip,
  exampleProducts.latte,
  exampleProducts.espresso,
  exampleProducts.eggSandwich,
  exampleProducts.bagel,
  exampleProducts.cookie,
];
/**
 * `SEQ` is the position in the list, from zero, so reordering a list reorders its dashboard. A
 * product may stand on both: the drip coffee has `SEQ` 1 among the favorites and 0 in the rush.
 */
const place = (DASHBOARD_ID: number, list: Product[]): DashboardProduct[] =>
  list.map(({ ID }, SEQ) => ({ DASHBOARD_ID, PRODUCT_ID: ID, SEQ }));

/** What the location sells, and how: the lists that the `menu` slice holds. */
export const exampleMenu = {
  products: Object.values<Product>(exampleProducts),
  categories: Object.values(exampleCategories).map(
    (category): Category => ({
      ...category,
      SEQ: category.ID,
      POS_ENABLED: 1,
      KIOSK_ENABLED: category === exampleCategories.shop ? 0 : 1,
    }),
  ),
  orderTypes: Object.values(exampleOrderTypes),
  discounts: [
    discount(1, "Neighbor 10%", 1, 10),
    discount(2, "Staff 50%", 1, 50),
    discount(3, "Student $1", 0, 100),
    discount(4, "Sorry About the Wait", 0, 300),
    discount(5, "On the House", 1, 100),
    discount(6, "Bakery $1 Off", 2, 100),
    discount(7, "Day-Old", 3, 50),
  ],
  ruleDiscounts,
  serviceFees,
  otherPayments: [
    { ID: 1, NAME: "Meal Voucher" },
    { ID: 2, NAME: "Farmers' Market Token" },
  ] satisfies OtherPayment[],
  dashboard: {
    data: [
      { ID: 1, NAME: "Favorites", TYPE: 1, ICON: "star" },
      { ID: 2, NAME: "Morning Rush", TYPE: 0, ICON: null },
    ] satisfies Dashboard[],
    products: [...place(1, favorites), ...place(2, rush)],
  },
};

// A believable café, as the back office sends it: the records that tests start from and the menu of the demo back
// office. The app itself never imports this file. Records are shared: a test that changes one makes a copy.
import type { Cents } from "./common";
import type { BillingAccount, GiftCardRecord, Patron } from "./customers";
import {
  type AutoGratuityRule,
  type Category,
  CUSTOMIZATION_TYPES,
  type Customization,
  type CustomizationOption,
  type Dashboard,
  type DashboardProduct,
  type Fundraiser,
  type MenuDiscount,
  type OrderType,
  type OtherPayment,
  PROMOTION_TYPES,
  type Product,
  type Promotion,
  type Prompt,
  REDEEM_RULE_TYPES,
  type RedeemRule,
  RULE_DISCOUNT_TYPES,
  RULE_TRIGGER_SCOPES,
  type RuleDiscount,
  type ServiceFee,
  type TaxRate,
} from "./menu";
import type { LegacyPrinter } from "./printers";
import type { CardReader } from "./readers";
import { DEVICE_TYPES, type Device, type Employee, type Location, type SupportText } from "./shop";
import type { BreakOption, Shift, Timesheet } from "./staff";
import type { Ingredient, IngredientUnit, ProductRecipe } from "./stock";
import type { DiningTable } from "./tables";
import { type LineItem, type LineItemSelection, type PaymentIntent, TAX_STATUSES, type TicketRecord } from "./tickets";

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
/** The day on which the café opened: the age of every record that needs one. */
const OPENED = Date.UTC(2024, 2, 5, 15);

// ---------------------------------------------------------------------------------------------------------- the menu

const taxRate = (ID: number, NAME: string, RATE: number, more: Partial<TaxRate> = {}): TaxRate => ({
  ID,
  UNIQUE_ID: `tax_example${ID}`,
  LOCATION_ID: 12,
  NAME,
  TYPE: "SALES",
  RATE,
  IS_INCLUSIVE: 0,
  IS_DEFAULT: 0,
  NOTES: null,
  DATE_CREATED: OPENED,
  DATE_UPDATED: null,
  DATE_ARCHIVED: null,
  ...more,
});

export const exampleTaxes = {
  /** Added on top of the price. */
  sales: taxRate(1, "Sales Tax", 8.25, { IS_DEFAULT: 1 }),
  /** Contained in the price. */
  included: taxRate(2, "Sales Tax (included)", 7, { IS_INCLUSIVE: 1 }),
  /** A second one, beside the sales tax. */
  soda: taxRate(3, "Sweetened Drinks", 1.5),
};

export const exampleCategories = {
  coffee: { ID: 1, NAME: "Coffee" },
  iced: { ID: 2, NAME: "Iced Coffee" },
  tea: { ID: 3, NAME: "Tea & Chai" },
  breakfast: { ID: 4, NAME: "Breakfast" },
  bakery: { ID: 5, NAME: "Bakery" },
  sandwiches: { ID: 6, NAME: "Sandwiches" },
  salads: { ID: 7, NAME: "Soup & Salad" },
  juices: { ID: 8, NAME: "Smoothies" },
  kids: { ID: 9, NAME: "Little Ones" },
  shop: { ID: 10, NAME: "Beans & Gifts" },
};
type Options = [name: string, price: Cents][];

/** A modifier group. Its options are numbered from its own id: those of group 21 are 2101, 2102 ... */
function group(
  ID: number,
  NAME: string,
  type: keyof typeof CUSTOMIZATION_TYPES,
  options: Options,
  more: Partial<Customization> = {},
): Customization {
  return {
    ID,
    NAME,
    TYPE: CUSTOMIZATION_TYPES[type],
    SEQ: ID % 10,
    PRODUCT_ID: null,
    REQUIRED: 0,
    MIN_SELECTIONS: 0,
    MAX_SELECTIONS: 0,
    DEPENDENCIES: [],
    DEFAULT_OPTION: null,
    ENABLED: 1,
    OPTIONS: options.map(([name, PRICE], at) => ({ ID: ID * 100 + at + 1, NAME: name, PRICE, ENABLED: 1 })),
    ...more,
  };
}

const required = (option?: number): Partial<Customization> => ({
  REQUIRED: 1,
  MIN_SELECTIONS: 1,
  MAX_SELECTIONS: 1,
  DEFAULT_OPTION: option ?? null,
});

/** The groups that several products share. */
export const exampleGroups = {
  milk: group(
    22,
    "Milk",
    "SINGLE_SELECT",
    [
      ["Whole Milk", 0],
      ["Skim Milk", 0],
      ["Oat Milk", 80],
      ["Almond Milk", 80],
      ["Coconut Milk", 80],
    ],
    required(2201),
  ),
  syrups: group(23, "Syrups", "MULTI_SELECT_QUANTITY", [
    ["Vanilla", 60],
    ["Caramel", 60],
    ["Hazelnut", 60],
    ["Lavender", 75],
  ]),
  shots: group(24, "Extra Shots", "QUANTITY", [
    ["Espresso Shot", 100],
    ["Decaf Shot", 100],
  ]),
  toppings: group(
    25,
    "Toppings",
    "MULTI_SELECT",
    [
      ["Whipped Cream", 50],
      ["Cinnamon", 0],
      ["Cocoa Powder", 0],
      ["Marshmallows", 40],
    ],
    { MAX_SELECTIONS: 3 },
  ),
  ownCup: group(29, "Your Own Cup", "DISCOUNT", [["Brought a Cup", -25]], { MAX_SELECTIONS: 1 }),
  ice: group(
    32,
    "Ice",
    "SINGLE_SELECT",
    [
      ["Regular Ice", 0],
      ["Light Ice", 0],
      ["No Ice", 0],
    ],
    { DEFAULT_OPTION: 3201 },
  ),
  foam: group(33, "Cold Foam", "SINGLE_SELECT", [["Cold Foam", 90]]),
  foamFlavor: group(
    34,
    "Foam Flavor",
    "SINGLE_SELECT",
    [
      ["Plain", 0],
      ["Salted Caramel", 30],
      ["Pistachio", 50],
    ],
    { ...required(3401), DEPENDENCIES: [{ OPTION_ID: 3301 }] },
  ),
  warmed: group(41, "Warmed?", "SINGLE_SELECT", [
    ["Warmed", 0],
    ["As It Is", 0],
  ]),
  bread: group(
    51,
    "Bread",
    "SINGLE_SELECT",
    [
      ["Sourdough", 0],
      ["Multigrain", 0],
      ["Ciabatta", 0],
      ["Gluten-Free", 150],
    ],
    required(5101),
  ),
  additions: group(52, "Add", "MULTI_SELECT", [
    ["Avocado", 200],
    ["Bacon", 250],
    ["Fried Egg", 150],
    ["Extra Cheese", 100],
  ]),
  without: group(53, "Leave Out", "MULTI_SELECT", [
    ["No Onion", 0],
    ["No Tomato", 0],
    ["No Mayo", 0],
  ]),
  side: group(
    54,
    "Side",
    "SINGLE_SELECT",
    [
      ["Kettle Chips", 0],
      ["Side Salad", 250],
      ["Cup of Soup", 300],
    ],
    required(5401),
  ),
  sideSoup: group(
    55,
    "Which Soup?",
    "SINGLE_SELECT",
    [
      ["Roasted Tomato", 0],
      ["Chicken Noodle", 0],
    ],
    { ...required(), DEPENDENCIES: [{ OPTION_ID: 5403 }] },
  ),
  /** One price, however many are chosen. */
  fillings: group(
    56,
    "Fillings",
    "MULTI_SELECT_FIXED",
    [
      ["Cheddar", 250],
      ["Mushrooms", 250],
      ["Spinach", 250],
      ["Tomato", 250],
      ["Smoked Ham", 250],
    ],
    { MAX_SELECTIONS: 3 },
  ),
  dressing: group(
    57,
    "Dressing",
    "SINGLE_SELECT",
    [
      ["Lemon Vinaigrette", 0],
      ["Caesar", 0],
      ["Ranch", 0],
      ["On the Side", 0],
    ],
    required(5701),
  ),
};

/** The sizes of a drink: each sets its own price, and what the options beside it are multiplied by. */
function sizes(productID: number, prices: [Cents, Cents, Cents]): Customization {
  const ID = productID * 10;
  const names: [string, number][] = [
    ["Small", 1],
    ["Medium", 1.25],
    ["Large", 1.5],
  ];
  const OPTIONS = names.map(([NAME, MODIFIER], at): CustomizationOption => {
    return { ID: ID * 10 + at + 1, NAME, PRICE: prices[at]!, MODIFIER, ENABLED: 1 };
  });
  return { ...group(ID, "Size", "VARIANT", []), ...required(ID * 10 + 1), PRODUCT_ID: productID, SEQ: 1, OPTIONS };
}

/** The first digits of a product's id are its category, the last two its place there. */
function product(ID: number, NAME: string, PRICE: Cents, DESCRIPTION: string, more: Partial<Product> = {}): Product {
  const CATEGORY_ID = Math.floor(ID / 100);
  const picture = `product${ID}.png`;
  return {
    ID,
    NAME,
    DESCRIPTION,
    CATEGORY_ID,
    CATEGORY_NAME: Object.values(exampleCategories)[CATEGORY_ID - 1]?.NAME,
    SEQ: ID % 100,
    PRICE,
    VARIABLE: 0,
    WEIGHT_UNIT_COST: null,
    ONE_CLICK: 0,
    POS_ENABLED: 1,
    ENABLED: 1,
    KIOSK_ENABLED: 1,
    THIRD_PARTY_ENABLED: 1,
    TAX_RATES: [exampleTaxes.sales],
    TAX_DISABLED: 0,
    TAX_OVERRIDE: 0,
    CUSTOMIZATIONS: [],
    DEFAULTS: [],
    PRODUCT_DISCOUNTS: [],
    LOGO: picture,
    LOGO_LOW: picture,
    ICON_COLOR: null,
    ABBREVIATION: null,
    BARCODE: null,
    INSTRUCTIONS: null,
    INVENTORY: null,
    INVENTORY_ID: null,
    LIFETIME: null,
    RECIPES: [],
    INGREDIENTS: [],
    ...more,
  };
}

const groups = exampleGroups;
const warm = [groups.milk, groups.syrups, groups.shots, groups.toppings, groups.ownCup];
const cold = [groups.milk, groups.ice, groups.syrups, groups.foam, groups.foamFlavor];
const sandwich = [groups.bread, groups.additions, groups.without, groups.side, groups.sideSoup];

/** A drink in three sizes: the smallest is its price. */
const drink = (ID: number, NAME: string, prices: [Cents, Cents, Cents], DESCRIPTION: string, with_: Customization[]) =>
  product(ID, NAME, prices[0], DESCRIPTION, { CUSTOMIZATIONS: [sizes(ID, prices), ...with_] });

/** What one sale takes from the supplies. */
const recipe = (PRODUCT_ID: number, ID: number, NAME: string, RECIPE_COST: number): ProductRecipe => {
  return { ID, NAME, RECIPE_COST, PRODUCT_ID, OPTION_ID: null, VARIANT_OPTION_ID: null };
};

const oneClick: Partial<Product> = { ONE_CLICK: 1 };
/** Baked this morning: counted, and cheaper tomorrow. */
const baked = (INVENTORY: number | null, more: Partial<Product> = {}): Partial<Product> => ({
  CUSTOMIZATIONS: [groups.warmed],
  INVENTORY,
  PRODUCT_DISCOUNTS: [{ ID: 1, DISCOUNT_ID: 7, NAME: "Day-Old", TYPE: 1, CONTENT: 50, ENABLED: 1 }],
  ...more,
});
const taxFree: Partial<Product> = { TAX_RATES: [], TAX_DISABLED: 1 };
/** Taxed even where an order type is free of tax. */
const merchandise: Partial<Product> = { TAX_OVERRIDE: 1 };
const bottled: Partial<Product> = { ONE_CLICK: 1, TAX_RATES: [exampleTaxes.included] };

export const exampleProducts = {
  espresso: product(101, "Espresso", 325, "A double shot, short and sweet", oneClick),
  macchiato: product(102, "Macchiato", 375, "Espresso marked with a little foam", { CUSTOMIZATIONS: [groups.milk] }),
  cortado: product(103, "Cortado", 425, "Equal parts espresso and warm milk", { CUSTOMIZATIONS: [groups.milk] }),
  cappuccino: drink(104, "Cappuccino", [450, 500, 550], "Espresso under thick milk foam", warm),
  latte: drink(105, "Latte", [475, 525, 575], "Espresso with silky steamed milk", warm),
  flatWhite: product(106, "Flat White", 475, "Double ristretto with velvet milk", { CUSTOMIZATIONS: warm }),
  mocha: drink(107, "Mocha", [525, 575, 625], "Latte with dark chocolate", warm),
  americano: drink(108, "Americano", [375, 425, 475], "Espresso lengthened with hot water", [groups.shots]),
  drip: drink(109, "Drip Coffee", [300, 350, 400], "Today's roast from the big pot", [groups.ownCup]),
  pourOver: product(110, "Pour Over", 525, "One cup, brewed by hand in four minutes", {
    INSTRUCTIONS: "93 degrees, 22 g",
    CUSTOMIZATIONS: [
      group(
        1101,
        "Beans",
        "SINGLE_SELECT",
        [
          ["Ethiopia Guji", 0],
          ["Colombia Huila", 0],
          ["Panama Boquete", 200],
        ],
        { ...required(), PRODUCT_ID: 110 },
      ),
    ],
  }),

  icedLatte: drink(201, "Iced Latte", [500, 550, 600], "Espresso over milk and ice", cold),
  coldBrew: drink(202, "Cold Brew", [450, 500, 550], "Steeped for eighteen hours", cold),
  nitro: product(203, "Nitro Cold Brew", 550, "On tap, with a creamy head", oneClick),
  icedAmericano: product(204, "Iced Americano", 425, "Espresso, cold water, ice", { CUSTOMIZATIONS: [groups.ice] }),
  icedMocha: drink(205, "Iced Mocha", [550, 600, 650], "Chocolate, espresso, milk and ice", cold),
  sweetCream: drink(206, "Sweet Cream Brew", [500, 550, 600], "Cold brew with vanilla cream", cold),
  espressoTonic: product(207, "Espresso Tonic", 575, "Bright, bitter and fizzy", {
    TAX_RATES: [exampleTaxes.sales, exampleTaxes.soda],
    CUSTOMIZATIONS: [groups.ice],
  }),
  affogato: product(208, "Affogato", 595, "Espresso poured over vanilla ice cream", oneClick),

  earlGrey: product(301, "Earl Grey", 350, "Black tea with bergamot", { CUSTOMIZATIONS: [groups.ownCup] }),
  breakfastTea: product(302, "English Breakfast", 350, "Strong enough for milk", { CUSTOMIZATIONS: [groups.ownCup] }),
  greenTea: product(303, "Jasmine Green", 375, "Light and flowery", { CUSTOMIZATIONS: [groups.ownCup] }),
  mintTea: product(304, "Fresh Mint Tea", 375, "A handful of leaves in hot water", oneClick),
  chai: drink(305, "Chai Latte", [495, 545, 595], "Spiced black tea with steamed milk", warm),
  matcha: {
    ...drink(306, "Matcha Latte", [525, 575, 625], "Stone-ground green tea, whisked", warm),
    RECIPES: [recipe(306, 4, "Matcha", 4), recipe(306, 2, "Whole Milk", 240)],
  },
  londonFog: drink(307, "London Fog", [475, 525, 575], "Earl Grey, vanilla and steamed milk", warm),
  icedTea: product(308, "Iced Tea", 350, "Brewed daily, unsweetened", { CUSTOMIZATIONS: [groups.ice] }),

  eggSandwich: product(401, "Egg & Cheddar Roll", 795, "Soft egg, cheddar, brioche", {
    CUSTOMIZATIONS: [groups.additions, groups.without],
  }),
  avocadoToast: product(402, "Avocado Toast", 995, "Sourdough, lime, chili flakes", {
    RECIPES: [recipe(402, 6, "Avocados", 1)],
    CUSTOMIZATIONS: [groups.bread, groups.additions],
  }),
  omelette: product(403, "Three-Egg Omelette", 1095, "With your choice of fillings", {
    CUSTOMIZATIONS: [groups.fillings, groups.bread],
  }),
  granola: product(404, "Granola Bowl", 850, "Yogurt, honey and seasonal fruit", oneClick),
  oats: product(405, "Overnight Oats", 725, "With chia and berries", oneClick),
  pancakes: product(406, "Buttermilk Pancakes", 1150, "A stack of three with maple syrup", {
    CUSTOMIZATIONS: [groups.toppings],
  }),
  bagel: product(407, "Bagel & Cream Cheese", 575, "Toasted, plain or seeded", { CUSTOMIZATIONS: [groups.additions] }),
  salmonBagel: product(408, "Smoked Salmon Bagel", 1295, "Capers, dill and red onion", {
    CUSTOMIZATIONS: [groups.without],
  }),

  croissant: product(501, "Butter Croissant", 395, "Folded over three days", baked(24, { BARCODE: "50100001" })),
  almondCroissant: product(502, "Almond Croissant", 475, "Twice baked", baked(0)),
  painAuChocolat: product(503, "Pain au Chocolat", 450, "Two bars of dark chocolate", baked(12)),
  blueberryMuffin: product(504, "Blueberry Muffin", 395, "With a sugar crust", baked(null)),
  cinnamonRoll: product(505, "Cinnamon Roll", 495, "Best while warm", baked(9)),
  bananaBread: product(506, "Banana Bread", 375, "A thick slice with walnuts", baked(null)),
  cookie: product(507, "Chocolate Chip Cookie", 325, "Crisp edge, soft heart", { ...oneClick, BARCODE: 50700001 }),
  brownie: product(508, "Walnut Brownie", 395, "Dense and fudgy", oneClick),
  lemonTart: product(509, "Lemon Tart", 595, "With torched meringue", { ...oneClick, INVENTORY: 6 }),

  turkeyClub: product(601, "Turkey Club", 1295, "Bacon, tomato and lettuce", { CUSTOMIZATIONS: sandwich }),
  caprese: product(602, "Caprese Panini", 1150, "Mozzarella, tomato and basil", { CUSTOMIZATIONS: sandwich }),
  hamGruyere: product(603, "Ham & Gruyère", 1195, "With grain mustard, pressed", { CUSTOMIZATIONS: sandwich }),
  grilledCheese: product(604, "Grilled Cheese", 950, "Three cheeses on sourdough", { CUSTOMIZATIONS: sandwich }),
  chickenPesto: product(605, "Chicken Pesto", 1250, "Roast chicken, pesto, arugula", { CUSTOMIZATIONS: sandwich }),
  veggie: product(606, "Roast Veggie", 1095, "Peppers, zucchini and hummus", { CUSTOMIZATIONS: sandwich }),
  tunaMelt: product(607, "Tuna Melt", 1195, "With sharp cheddar", { CUSTOMIZATIONS: sandwich }),
  falafel: product(608, "Falafel Wrap", 1050, "Tahini, pickles and herbs", { CUSTOMIZATIONS: [groups.without] }),

  tomatoSoup: product(701, "Roasted Tomato Soup", 750, "With a slice of sourdough", oneClick),
  chickenSoup: product(702, "Chicken Noodle Soup", 825, "From the big pot", oneClick),
  caesar: product(703, "Caesar Salad", 1095, "Romaine, parmesan and croutons", {
    CUSTOMIZATIONS: [groups.dressing, groups.additions],
  }),
  greek: product(704, "Greek Salad", 1125, "Feta, olives and cucumber", { CUSTOMIZATIONS: [groups.dressing] }),
  quinoa: product(705, "Quinoa Bowl", 1195, "Sweet potato, kale and seeds", {
    CUSTOMIZATIONS: [groups.dressing, groups.additions],
  }),
  /** Sold by weight. */
  saladBar: product(706, "Salad Bar", 0, "Fill a box: weighed at the till, by the ounce", { WEIGHT_UNIT_COST: 79 }),
  sideSalad: product(707, "Side Salad", 495, "Leaves, radish and vinaigrette", { CUSTOMIZATIONS: [groups.dressing] }),

  berrySmoothie: drink(801, "Berry Smoothie", [650, 725, 800], "Strawberry, blueberry, banana", []),
  greenSmoothie: drink(802, "Green Smoothie", [675, 750, 825], "Spinach, apple and ginger", []),
  mangoSmoothie: drink(803, "Mango Smoothie", [650, 725, 800], "Mango, orange and turmeric", []),
  orangeJuice: product(804, "Fresh Orange Juice", 550, "Pressed to order", oneClick),
  lemonade: product(805, "Lemonade", 425, "Lemon, sugar, a sprig of mint", {
    TAX_RATES: [exampleTaxes.sales, exampleTaxes.soda],
    CUSTOMIZATIONS: [groups.ice],
  }),
  gingerShot: product(806, "Ginger Shot", 350, "Wakes the dead", oneClick),
  appleJuice: product(807, "Bottled Apple Juice", 400, "From the orchard up the road", bottled),
  sparklingWater: product(808, "Sparkling Water", 300, "A cold bottle", { ...bottled, BARCODE: "80800001" }),

  hotChocolate: product(901, "Hot Chocolate", 395, "Real chocolate, not too hot", {
    CUSTOMIZATIONS: [groups.milk, groups.toppings],
  }),
  steamer: product(902, "Vanilla Steamer", 325, "Warm milk with vanilla", { CUSTOMIZATIONS: [groups.milk] }),
  miniPancakes: product(903, "Mini Pancakes", 650, "Six little ones with maple syrup", oneClick),
  peanutButter: product(904, "Peanut Butter & Jam", 550, "Without crusts", oneClick),
  appleSlices: product(905, "Apple Slices", 250, "With a dip of caramel", oneClick),
  kidsCheese: product(906, "Kids' Grilled Cheese", 650, "Cut into soldiers", { CUSTOMIZATIONS: [groups.side] }),

  houseBlend: product(1001, "House Blend, 12 oz", 1795, "Chocolate, hazelnut, easy", { ...taxFree, ...oneClick }),
  espressoBlend: product(1002, "Espresso Blend, 12 oz", 1895, "For your machine at home", taxFree),
  decaf: product(1003, "Decaf, 12 oz", 1895, "Washed in spring water", taxFree),
  /** Sold by weight. */
  looseBeans: product(1004, "Beans by the Ounce", 0, "Scooped from the jar", { ...taxFree, WEIGHT_UNIT_COST: 155 }),
  teaTin: product(1005, "Tea Tin", 1450, "Fifty grams, any of our teas", taxFree),
  mug: product(1006, "Marigold Mug", 1600, "Stoneware, made in town", { ...merchandise, BARCODE: "10060001" }),
  tumbler: product(1007, "Travel Tumbler", 2800, "Keeps warm until noon", { ...merchandise, ENABLED: 0 }),
  /** Its price is typed at the sale. */
  catering: product(1008, "Catering Deposit", 0, "As agreed with the customer", { VARIABLE: 1, ENABLED: 0 }),
} satisfies Record<string, Product>;

const products = exampleProducts;

export const exampleOrderTypes = {
  forHere: orderType(1, "For Here", "IN-STORE", "5660ED"),
  toGo: orderType(2, "To Go", "IN-STORE", "4ACE9C"),
  table: orderType(3, "Table", "TABLE", "B195CD"),
  /** Free of tax, but for products that override it. */
  wholesale: orderType(4, "Wholesale", "IN-STORE", "438ABE", { TAX_DISABLED: 1 }),
  pickup: orderType(5, "Mobile Pickup", "MOBILE", "EC9760"),
  delivery: orderType(6, "Delivery", "DELIVERY", "C25B7E"),
};

function orderType(ID: number, NAME: string, TYPE: string, COLOR: string, more: Partial<OrderType> = {}): OrderType {
  return { ID, NAME, TYPE, ENABLED: 1, ARCHIVED: 0, TAX_DISABLED: 0, SEQ: ID, COLOR, ...more };
}

const discount = (ID: number, NAME: string, TYPE: number, CONTENT: number): MenuDiscount => {
  const isOfProduct = TYPE > 1;
  const LOGO = isOfProduct ? null : `discount${ID}.png`;
  return { ID, NAME, TYPE, CONTENT, PRODUCT: isOfProduct ? 1 : 0, ARCHIVED: 0, LOGO };
};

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

const favorites = [products.latte, products.drip, products.coldBrew, products.croissant, products.avocadoToast];
const rush = [products.drip, products.latte, products.espresso, products.eggSandwich, products.bagel, products.cookie];
const place = (DASHBOARD_ID: number, list: Product[]): DashboardProduct[] =>
  list.map(({ ID }, SEQ) => ({ DASHBOARD_ID, PRODUCT_ID: ID, SEQ }));

/** What the location sells, and how: the lists that the `menu` slice holds. */
export const exampleMenu = {
  products: Object.values<Product>(products),
  categories: Object.values(exampleCategories).map(
    (category): Category => ({ ...category, SEQ: category.ID, POS_ENABLED: 1, KIOSK_ENABLED: 1 }),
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

// ---------------------------------------------------------------------------------------- the location and its people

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
  STRIPE_LOCATION_ID: "tml_example",
};

/** The account's second café, with the same menu. */
export const exampleSecondLocation: Location = {
  ...exampleLocation,
  ID: 13,
  NAME: "Marigold at the Mill",
  ADDRESS: "4 Old Mill Road",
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
  GIFT_CARD_DISCOUNTS: "0",
  ORDER_ESTIMATE: "10",
  DELIVERY_ESTIMATE: "40",
  DELIVERY_ENABLED: "0",
  CONFIRM_COMPLETE_ORDER: "1",
  VIEW_TICKET_HIGHLIGHT: "1",
  SUPPLY_CHAIN_TRACKING_ENABLED: "1",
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
    PERMISSIONS: ["DISCOUNTS_APPLY", "TICKET_FULL"],
  },
  /** May do nothing that is protected. */
  cook: {
    ID: 33,
    FULL_NAME: "Ines Duarte",
    PIN: "0357",
    EMPLOYEE_ROLES: [role(4, 4, "Cook", 2000)],
    PERMISSIONS: [],
  },
} satisfies Record<string, Employee>;

export const exampleRedeemRules = {
  fiveOff: reward(1, "$5 Off", REDEEM_RULE_TYPES.TICKET, 0, 500, 100),
  tenPercent: reward(2, "10% Off Everything", REDEEM_RULE_TYPES.TICKET, 1, 10, 75, { MAX_VALUE: 1000 }),
  freeCoffee: reward(3, "Free Coffee", REDEEM_RULE_TYPES.CATEGORY, 1, 100, 60, { CATEGORIES: [{ CATEGORY_ID: 1 }] }),
  freeCookie: reward(4, "Free Cookie", REDEEM_RULE_TYPES.PRODUCT, 1, 100, 40, { PRODUCTS: [{ PRODUCT_ID: 507 }] }),
};

function reward(
  ID: number,
  NAME: string,
  TYPE: number,
  IS_PERCENT: 0 | 1,
  AMOUNT: number,
  POINT_AMOUNT: number,
  more: Partial<RedeemRule> = {},
): RedeemRule {
  return { ID, NAME, TYPE, IS_PERCENT, AMOUNT, MAX_VALUE: null, POINT_AMOUNT, PRODUCTS: [], CATEGORIES: [], ...more };
}

const promotion = (ID: number, NAME: string, TYPE: number, more: Partial<Promotion>): Promotion => ({
  ID,
  NAME,
  TYPE,
  PRODUCTS: [],
  CATEGORIES: [],
  ONCE_PER_ORDER: 0,
  DISCOUNT: { FLAT_FEE: 0, PERCENTAGE: 0 },
  RECURRING_ENTRIES: [],
  ...more,
});

export const examplePromotions = {
  harborWeek: promotion(1, "Harbor Week 15%", PROMOTION_TYPES.TICKET, { DISCOUNT: { FLAT_FEE: 0, PERCENTAGE: 15 } }),
  smoothieHour: promotion(2, "Smoothie Hour", PROMOTION_TYPES.CATEGORY, {
    CATEGORIES: [8],
    DISCOUNT: { FLAT_FEE: 100, PERCENTAGE: 0 },
    RECURRING_ENTRIES: ["MON", "TUE", "WED", "THU", "FRI"].map((DAY_OF_WEEK) => {
      return { DAY_OF_WEEK, START_TIME: 14 * HOUR, DURATION_TIME: 3 * HOUR };
    }),
  }),
  secondSandwich: promotion(3, "Sandwich of the Day", PROMOTION_TYPES.PRODUCT, {
    PRODUCTS: [602],
    ONCE_PER_ORDER: 1,
    DISCOUNT: { FLAT_FEE: 200, PERCENTAGE: 0 },
  }),
};

/** Off: switch it on in a test that needs it. */
export const exampleAutoGratuityRule: AutoGratuityRule = {
  TYPE: "ALL",
  PRODUCTS: [],
  CATEGORIES: [],
  IS_COUNT: 1,
  THRESHOLD: 6,
  IS_PERCENT: 1,
  GRATUITY_AMOUNT: 18,
  ENABLED: 0,
};

export const examplePrompt: Prompt = {
  PROMPT: {
    ID: 1,
    FULL_NAME: "Name on the Cup",
    SHORT_NAME: "Cup Name",
    TYPE: "TEXT",
    REQUIRED: 0,
    DATE_ARCHIVED: null,
  },
  PROMPT_OPTIONS: [{ OPTION_TEXT: "Which name shall we call?" }],
  PLATFORM_TOGGLE: { POS_ENABLED: 1 },
  TICKET_TYPE_TOGGLES: [{ TICKET_TYPE_ID: 2 }],
};

export const exampleFundraiser = (now = Date.now()): Fundraiser => ({
  UNIQUE_ID: "fund_example1",
  NAME: "Harbor Food Pantry",
  LOGO: null,
  DATE_START: now - 24 * HOUR,
  DATE_END: now + 30 * 24 * HOUR,
});

export const exampleSupportText = (now = Date.now()): SupportText => ({
  ID: 1,
  PHONE: "14155550161",
  NAME: "June Abara",
  CONTENT: "Hi! Do you have oat milk for a birthday order of twelve lattes?",
  DATE_CREATED: now - 20 * MINUTE,
  DATE_CLOSED: null,
  USER_TEXT: 1,
});

export const exampleTimesheet = (employee: Employee, now = Date.now(), more: Partial<Timesheet> = {}): Timesheet => ({
  ID: 200 + employee.ID,
  EMPLOYEE_ID: employee.ID,
  FULL_NAME: employee.FULL_NAME,
  ROLE_ID: employee.EMPLOYEE_ROLES[0]?.ROLE_ID ?? 0,
  ROLE_NAME: employee.EMPLOYEE_ROLES[0]?.ROLE_NAME ?? "",
  RATE: employee.EMPLOYEE_ROLES[0]?.RATE ?? 0,
  DATE_START: now - 2 * HOUR,
  DATE_END: null,
  AMOUNT_MINUTES: 120,
  AMOUNT_TIPS: 0,
  AMOUNT_TIPS_PAYED: 0,
  DATE_BLESSED: null,
  APPROVED: 0,
  BREAKS: [],
  DELIVERY: 0,
  ...more,
});

export const exampleShift = (employee: Employee, now = Date.now()): Shift => ({
  EMPLOYEE_ID: employee.ID,
  EMPLOYEE_ROLE_ID: employee.EMPLOYEE_ROLES[0]?.ID ?? 0,
  DATE_START: now - 2 * HOUR,
  DATE_END: now + 6 * HOUR,
});

export const exampleBreakOptions: BreakOption[] = [
  { ID: 1, NAME: "Rest", AMOUNT_MINUTES: 10, IS_PAID: 1 },
  { ID: 2, NAME: "Lunch", AMOUNT_MINUTES: 30, IS_PAID: 0 },
];

export const exampleTables: DiningTable[] = ["Window 1", "Window 2", "Bench", "Terrace 1", "Terrace 2"].map(
  (NAME, at) => ({ ID: at + 1, UNIQUE_ID: `table_example${at + 1}`, NAME }),
);

export const exampleUnits: IngredientUnit[] = [
  { ID: 1, NAME: "gram", CONVERSIONS: [] },
  { ID: 2, NAME: "milliliter", CONVERSIONS: [] },
  { ID: 3, NAME: "piece", CONVERSIONS: [] },
];

const ingredient = (ID: number, NAME: string, UNIT_ID: number, STOCK: number, COST_PER_UNIT: Cents): Ingredient => ({
  ID,
  NAME,
  CURRENT_STOCK: STOCK,
  CALCULATION_TYPE: "UNIT",
  UNIT_ID,
  UNIT: exampleUnits[UNIT_ID - 1],
  DISPLAY_STOCK: STOCK,
  DISPLAY_UNIT: { NAME: exampleUnits[UNIT_ID - 1]!.NAME },
  COST_PER_UNIT,
  VENDOR_ITEMS: [],
  STOCK,
  LAST_STOCKED: OPENED,
});

export const exampleIngredients: Ingredient[] = [
  ingredient(1, "Espresso Beans", 1, 18_000, 3),
  ingredient(2, "Whole Milk", 2, 60_000, 1),
  ingredient(3, "Oat Milk", 2, 24_000, 1),
  ingredient(4, "Matcha", 1, 900, 25),
  ingredient(5, "Eggs", 3, 180, 35),
  ingredient(6, "Avocados", 3, 40, 120),
];

// ------------------------------------------------------------------------------------------------ printers and readers

const printer = (ID: number, NAME: string, device_: Device, IP_ADDRESS: string, more: Partial<LegacyPrinter>) =>
  ({
    ID,
    NAME,
    DEVICE_ID: device_.ID,
    IP_ADDRESS,
    TARGET_DEVICE_ID: null,
    MAKE_TICKET: 0,
    PLATFORMS: "*",
    TYPES: "*",
    CATEGORIES: "*",
    MODIFIERS: "*",
    PRINT_PLACED: 0,
    ONLY_PRINT_NEW: 0,
    PRINT_SEPARATE_ITEMS: 0,
    PRINT_ALL_CATEGORIES: 0,
    NEW_LINE_MODIFIERS: 0,
    IGNORE_MODIFIER_NAME: 0,
    GROUP_BY_CATEGORY: 0,
    DISABLED: 0,
    CASH_DRAWER: 0,
    PRINT_PAYMENTS: 0,
    ...more,
  }) satisfies LegacyPrinter;

/** Prints receipts when asked, and has the cash drawer. */
export const exampleReceiptPrinter = (ID: number, device_: Device, IP_ADDRESS: string): LegacyPrinter =>
  printer(ID, "Receipts", device_, IP_ADDRESS, { CASH_DRAWER: 1, PRINT_PAYMENTS: 1 });

/** Prints in the kitchen what is ordered at one register. */
export const exampleKitchenPrinter = (ID: number, device_: Device, IP_ADDRESS: string): LegacyPrinter =>
  printer(ID, "Kitchen", device_, IP_ADDRESS, { MAKE_TICKET: 1, PRINT_PLACED: 1, TARGET_DEVICE_ID: device_.ID });

export const exampleReader: CardReader = {
  ID: 1,
  NAME: "Front Counter Reader",
  TYPE: "WIFI",
  MODE: "POS",
  TARGET_DEVICE_ID: exampleDevices.front.ID,
  SERIAL_NUMBER: "EX-0001",
  DATE_ARCHIVED: null,
  SETTINGS: { CART_ITEM_DISPLAY: "ITEM_ONLY" },
  DEVICE_TYPE: "Countertop reader",
};

// ------------------------------------------------------------------------------------------------------------ customers

const FIRST_NAMES = "Ada Ben Cleo Dov Elif Finn Gwen Hugo Ida Jonas Kaya Leo Mina Noor Otis Pia Quinn Rosa Sami Tess";
const LAST_NAMES =
  "Abara Berg Castillo Dumont Eriksen Farouk Garner Hale Ibarra Jansen Kimura Lowe Marsh Novak Osei Pereira Quist Rana Stone Tran Ueda Voss Weller Yilmaz Zeller";

/** The location's regulars: always the same ones, as many as asked for. The first is Ada Abara. */
export function examplePatrons(count: number): Patron[] {
  const first = FIRST_NAMES.split(" ");
  const last = LAST_NAMES.split(" ");
  return Array.from({ length: count }, (_, at) => {
    const name = [first[at % first.length]!, last[Math.floor(at / first.length) % last.length]!];
    const round = Math.floor(at / (first.length * last.length));
    if (round) name.splice(1, 0, `${String.fromCharCode(64 + round)}.`);
    return {
      ID: at + 1,
      ACCOUNT_ID: 100_000 + at + 1,
      FULL_NAME: name.join(" "),
      PHONE: `1206${5_550_000 + at}`,
      EMAIL: at % 3 ? `${name.join(".").replace("..", ".").toLowerCase()}@example.com` : null,
      NOTES: at % 40 === 7 ? "Allergic to hazelnuts" : null,
      POINTS: (at * 37) % 260,
      LIFETIME: ((at * 37) % 260) + (at % 9) * 100,
    };
  });
}

const giftCard = (ID: number, PAN_ID: string | null, BALANCE: Cents, patron: Patron | null): GiftCardRecord => ({
  ID,
  PAN_ID,
  LAST_EIGHT: PAN_ID?.slice(-8) ?? null,
  FULL_NAME: patron?.FULL_NAME ?? null,
  PHONE: patron?.PHONE ?? null,
  BALANCE,
  DATE_CREATED: OPENED + ID * 24 * HOUR,
  DATE_SCHEDULED: null,
  LOCATION_ID: exampleLocation.ID,
  PATRON_ID: patron?.ID ?? null,
  ACCOUNT_ID: patron?.ACCOUNT_ID ?? null,
  LOGO: null,
});

const [ada = null, ben = null, cleo = null] = examplePatrons(3);

/** Physical cards have a printed number, digital ones belong to a patron. */
export const exampleGiftCards: GiftCardRecord[] = [
  giftCard(1, "6006490012345671", 2500, null),
  giftCard(2, "6006490012345689", 500, null),
  giftCard(3, "6006490012345697", 0, null),
  giftCard(4, null, 5000, ada),
  giftCard(5, null, 1275, ben),
];

const account = (ID: number, NAME: string, PHONE: string, PIN: number, member: Patron | null): BillingAccount => ({
  ID,
  UNIQUE_ID: `bill_example${ID}`,
  NAME,
  PHONE,
  EMAIL: null,
  PIN,
  NOTES: null,
  TOTAL: 0,
  TICKETS: [],
  PAYMENTS: [],
  INVOICES: [],
  MEMBERS: member ? [{ ID: member.ID, FULL_NAME: member.FULL_NAME }] : [],
});

export const exampleBillingAccounts: BillingAccount[] = [
  account(1, "Harbor Books", "14155550171", 4021, ada),
  account(2, "Alder Bay Elementary", "14155550172", 5530, cleo),
];

// -------------------------------------------------------------------------------------------------- lines and tickets

let lastID = 9_000_000;
const nextID = () => ++lastID;

const sum = <Key extends string>(records: Partial<Record<Key, number>>[], key: Key) =>
  records.reduce((total, record) => total + (record[key] ?? 0), 0);

/** One priced selection of a line: an option of the product, or its plain price. */
function exampleSelection(of: Product, modifier: Customization | null, option: CustomizationOption | null) {
  const price = option?.PRICE ?? of.PRICE;
  const TAX_RATES = of.TAX_RATES.map((rate) => {
    const tax = rate.IS_INCLUSIVE
      ? price - Math.round(price / (rate.RATE / 100 + 1))
      : Math.round((rate.RATE / 100) * price);
    const AMOUNT_ADJUSTED = rate.IS_INCLUSIVE ? tax : null;
    return { TAX_ID: rate.ID, LINE_ITEM_SELECTION_ID: null, AMOUNT_ADJUSTED, AMOUNT_TAX: rate.RATE, AMOUNT: tax };
  });
  const AMOUNT = price - TAX_RATES.reduce((included, rate) => included + (rate.AMOUNT_ADJUSTED ?? 0), 0);
  const AMOUNT_TAX = sum(TAX_RATES, "AMOUNT");
  return {
    MODIFIER_ID: modifier?.ID ?? null,
    MODIFIER_NAME: modifier?.NAME ?? "Price",
    MODIFIER_TYPE: modifier?.TYPE ?? CUSTOMIZATION_TYPES.AUTOMATIC_VARIANT,
    OPTION_ID: option?.ID ?? null,
    OPTION_NAME: option?.NAME ?? "Price",
    MODIFIER: option?.MODIFIER ?? 1,
    QUANTITY: 1,
    SEQ: modifier?.SEQ ?? 127,
    AMOUNT,
    AMOUNT_TAX,
    AMOUNT_DISCOUNT: 0,
    TOTAL: AMOUNT + AMOUNT_TAX,
    TAX_RATES,
    DISCOUNTS: [],
  } satisfies LineItemSelection;
}

/** A priced line of a cart: the product in its default size, without extras. `QUANTITY` counts in its amounts. */
export function exampleLine(of: Product = products.latte, more: Partial<LineItem> = {}): LineItem {
  const size = of.CUSTOMIZATIONS.find(({ TYPE }) => TYPE === CUSTOMIZATION_TYPES.VARIANT) ?? null;
  const option = size?.OPTIONS.find(({ ID }) => ID === size.DEFAULT_OPTION) ?? null;
  const selection = exampleSelection(of, option && size, option);
  const QUANTITY = more.QUANTITY ?? 1;
  return {
    ID: nextID(),
    NAME: of.NAME,
    TYPE: "PRODUCT",
    OBJECT_ID: of.ID,
    LOGO: of.LOGO_LOW || of.LOGO || null,
    QUANTITY,
    NOTES: null,
    AMOUNT: selection.AMOUNT * QUANTITY,
    AMOUNT_TAX: selection.AMOUNT_TAX * QUANTITY,
    AMOUNT_DISCOUNT: 0,
    AMOUNT_REFUNDED: 0,
    TOTAL: selection.TOTAL * QUANTITY,
    TAX_RATES: selection.TAX_RATES.map(({ TAX_ID, AMOUNT_ADJUSTED, AMOUNT_TAX, AMOUNT }) => {
      return { TAX_ID, AMOUNT_ADJUSTED: AMOUNT_ADJUSTED ?? 0, AMOUNT_TAX, AMOUNT };
    }),
    DISCOUNTS: [],
    SELECTIONS: [selection],
    product: of,
    ...more,
  };
}

/** The line as the back office gives it back: without its product, its details numbered, its tax rates whole. */
export function exampleStoredLine({ product: _, ...line }: LineItem): LineItem {
  const rates = Object.values(exampleTaxes);
  return {
    ...line,
    OBJECT_ID: line.OBJECT_ID == null ? null : String(line.OBJECT_ID),
    SELECTIONS: (line.SELECTIONS ?? []).map((selection, at) => {
      return { ...selection, ID: line.ID * 100 + at, LINE_ITEM_ID: line.ID };
    }),
    TAX_RATES: (line.TAX_RATES ?? []).map(({ TAX_ID, AMOUNT }, at) => ({
      ID: line.ID * 100 + at,
      LOCATION_ID: exampleLocation.ID,
      LINE_ITEM_ID: line.ID,
      PRODUCT_TAX_ID: null,
      TAX_ID,
      UNIQUE_ID: `linet_${line.ID}_${TAX_ID}`,
      AMOUNT,
      DATE_CREATED: line.DATE_CREATED ?? Date.now(),
      TAX_RATE: rates.find(({ ID }) => ID === TAX_ID),
    })),
  };
}

/** The payment record of a ticket with these lines, nothing paid yet. */
export function examplePaymentIntent(items: LineItem[], more: Partial<PaymentIntent> = {}): PaymentIntent {
  const ID = nextID();
  return {
    ID,
    UNIQUE_ID: `pi_example${ID}`,
    LOCATION_ID: exampleLocation.ID,
    AMOUNT: sum(items, "AMOUNT"),
    AMOUNT_TAX: sum(items, "AMOUNT_TAX"),
    TOTAL: sum(items, "TOTAL"),
    AMOUNT_TIP: 0,
    AMOUNT_FEES: 0,
    AMOUNT_DISCOUNT: sum(items, "AMOUNT_DISCOUNT"),
    AMOUNT_PAYED: 0,
    AMOUNT_REFUNDED: 0,
    AMOUNT_PROCESSING: 0,
    TAX_STATUS: TAX_STATUSES.USE_ORDER_TYPE,
    PRE_AUTHORIZATION_ID: null,
    DATE_CREATED: Date.now(),
    DATE_PAYED: null,
    DATE_CAPTURED: null,
    DATE_REFUNDED: null,
    DATE_VOIDED: null,
    PAYMENTS: [],
    REFUNDS: [],
    TRANSACTIONS: [],
    ...more,
  };
}

/**
 * An order as the back office holds it: one latte for here, sent to the kitchen a minute ago, untouched and unpaid.
 * Its lines, batch and payment record agree with each other, also with other `ITEMS`.
 */
export function exampleTicket(more: Partial<TicketRecord> = {}): TicketRecord {
  const ID = nextID();
  const now = Date.now();
  const sent = more.DATE_SENT === undefined ? now - MINUTE : more.DATE_SENT;
  const batch = { ID: nextID(), DATE_CREATED: sent ?? now, DATE_SENT: sent };
  const ITEMS = (more.ITEMS ?? [exampleLine()]).map(
    (line, at): LineItem => ({
      TICKET_ID: ID,
      BATCH_ID: sent ? batch.ID : null,
      SEQ: at + 1,
      PAYMENT_ACTION_ID: null,
      DATE_CREATED: sent ?? now,
      DATE_PAYED: null,
      DATE_STARTED: null,
      DATE_COMPLETED: null,
      DATE_REFUNDED: null,
      AUTO_COMPLETED: 0,
      ...exampleStoredLine(line),
    }),
  );
  const PAYMENT_INTENT = more.PAYMENT_INTENT ?? examplePaymentIntent(ITEMS);
  const type = exampleOrderTypes.forHere;
  return {
    ID,
    UNIQUE_ID: `tick_example${ID}`,
    TICKET_NUMBER: ID % 1000,
    NAME: "Register Order",
    PHONE: null,
    EMAIL: null,
    ACCOUNT_ID: null,
    PATRON: null,
    COMPANY_ID: exampleLocation.COMPANY_ID,
    LOCATION_ID: exampleLocation.ID,
    PAYMENT_INTENT_ID: PAYMENT_INTENT.ID,
    TYPE: "TAVERO",
    PLATFORM: "POS",
    DEVICE_ID: exampleDevices.front.ID,
    DEVICE_NAME: exampleDevices.front.NAME,
    EMPLOYEE_ID: exampleEmployees.barista.ID,
    EMPLOYEE_NAME: exampleEmployees.barista.FULL_NAME,
    TICKET_TYPE_ID: type.ID,
    TICKET_TYPE_NAME: type.NAME,
    TICKET_TYPE_TYPE: type.TYPE,
    TICKET_TYPE_COLOR: type.COLOR,
    NOTES: null,
    INTERNAL_NOTES: null,
    STATUS: "CREATED",
    DATE_CREATED: sent ?? now,
    DATE_SENT: sent,
    DATE_SCHEDULED: null,
    DATE_VIEWED: null,
    DATE_STARTED: null,
    DATE_COMPLETED: null,
    DATE_CLOSED: null,
    DATE_VOIDED: null,
    FROM_CHECKOUT: 0,
    THIRD_PARTY_ID: null,
    DISCOUNTS: [],
    BATCHES: sent ? [batch] : [],
    PROMPT_RESPONSES: [],
    DELIVERY: null,
    ...more,
    ITEMS,
    PAYMENT_INTENT,
  };
}

/** The same, paid in cash to the cent. */
export function examplePaidTicket(more: Partial<TicketRecord> = {}): TicketRecord {
  const ticket = exampleTicket(more);
  const now = Date.now();
  const { ID, TOTAL } = ticket.PAYMENT_INTENT;
  const payment = {
    ID: nextID(),
    UNIQUE_ID: `pay_example${ID}`,
    PAYMENT_INTENT_ID: ID,
    TYPE: "CASH",
    AMOUNT: TOTAL,
    AMOUNT_TIP: 0,
    AMOUNT_REFUNDED: 0,
    CONTENT: TOTAL,
    DATE_CREATED: now,
    DATE_CAPTURED: now,
    CARD: null,
  };
  return {
    ...ticket,
    STATUS: "PROCESSED",
    ITEMS: ticket.ITEMS.map((line) => ({ ...line, DATE_PAYED: now })),
    PAYMENT_INTENT: {
      ...ticket.PAYMENT_INTENT,
      AMOUNT_PAYED: TOTAL,
      DATE_PAYED: now,
      DATE_CAPTURED: now,
      PAYMENTS: [payment],
    },
  };
}

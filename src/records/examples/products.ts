/*
 * Builds the café's products together with the taxes, categories and modifier groups they are made
 * of. Small builders fill in complete records from a few arguments, and partial records such as
 * `oneClick` are spread over the defaults to mark a kind of product. Nearly everything is linked
 * by numbers derived from other numbers: a product's id yields its category, its place, its size
 * group and its picture. The constants are evaluated from top to bottom while the module loads, so
 * taxes, categories and groups have to stand above the products that use them.
 */
import type { Cents } from "../common";
import { CUSTOMIZATION_TYPES, type Customization, type CustomizationOption, type Product, type TaxRate } from "../menu";
import type { ProductRecipe } from "../stock";
import { OPENED } from ".";

/**
 * `OPENED` is read as soon as the first rate is built, so `index.ts` must have been evaluated by
 * then; importing this module from there would make a cycle that breaks it. `LOCATION_ID` repeats
 * the id of `exampleLocation`.
 */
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

/**
 * Rates are percentages: 8.25 means 8.25 %. Products hold these very objects, not copies, so
 * changing a rate here at run time would change it for each product that carries it.
 */
export const exampleTaxes = {
  /** Added on top of the price. */
  sales: taxRate(1, "Sales Tax", 8.25, { IS_DEFAULT: 1 }),
  /** Contained in the price. */
  included: taxRate(2, "Sales Tax (included)", 7, { IS_INCLUSIVE: 1 }),
  /** A second one, beside the sales tax. */
  soda: taxRate(3, "Sweetened Drinks", 1.5),
};

/**
 * The order of the entries matters: `product` finds a category's name by position, taking entry
 * `ID - 1`. The entry with id 9 must therefore be the ninth. A new category goes at the end with
 * the next id; one put in the middle would give the products of later categories the wrong name.
 */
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
/**
 * Prices are in cents and may be negative: a cup brought along is -25. The position of an option
 * decides its id, so new options belong at the end. `DEFAULT_OPTION` and `DEPENDENCIES` name
 * options by number: 5403 is the third of group 54, "Cup of Soup", and would mean another option
 * if that list were reordered.
 */
type Options = [name: string, price: Cents][];

/** A modifier group. Its options are numbered from its own id: those of group 21 are 2101, 2102 ... */
function group(
  ID: number,
  NAME: string,
  type: keyof typeof CUSTOMIZATION_TYPES,
  options: Options,
  more: Partial<Customization> = {},
): Customization {
  // `SEQ` is the last digit of the id: groups 22 to 25 get 2 to 5. It is not unique across tens,
  // since milk (22) and ice (32) both get 2. Multiplying the id by 100 leaves room for 99 options
  // before the numbers would run into the next group. `more` comes last and may replace any of
  // this.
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

/**
 * Exactly one choice, since minimum and maximum are both 1. With an option id, that option is the
 * default: `required(2201)` starts with whole milk. Without one the default is null, so nothing is
 * chosen beforehand, as with the beans of the pour over. The id has to belong to the same group;
 * nothing here checks it.
 */
const required = (option?: number): Partial<Customization> => ({
  REQUIRED: 1,
  MIN_SELECTIONS: 1,
  MAX_SELECTIONS: 1,
  DEFAULT_OPTION: option ?? null,
});

/**
 * Used by two groups, 53 and 58. `group` makes new option objects each time, so "Onion" is 5301 in
 * one and 5801 in the other, and a change to one group's options leaves the other alone.
 */
const trimmings: Options = [
  ["Onion", 0],
  ["Tomato", 0],
  ["Mayo", 0],
];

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
  without: group(53, "No", "MULTI_SELECT", trimmings),
  /** The same options as those to leave out: only the group tells them apart. */
  lightOn: group(58, "Light", "MULTI_SELECT", trimmings),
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
  // Each drink gets a size group of its own, because the prices differ. Product 105 has group
  // 1050, far from the two-digit ids of the shared groups.
  const ID = productID * 10;
  // The second number becomes `MODIFIER`. Oat milk at 80 comes to 80 in a small drink, 100 in a
  // medium one and 120 in a large one.
  const names: [string, number][] = [
    ["Small", 1],
    ["Medium", 1.25],
    ["Large", 1.5],
  ];
  // Names and prices are matched by position, and the tuple type guarantees three prices for the
  // three names. A fourth name would need a fourth price in that type, or its `PRICE` would be
  // undefined despite the `!`. The latte's sizes are 10501 at 475, 10502 at 525 and 10503 at 575.
  const OPTIONS = names.map(([NAME, MODIFIER], at): CustomizationOption => {
    return { ID: ID * 10 + at + 1, NAME, PRICE: prices[at]!, MODIFIER, ENABLED: 1 };
  });
  // `group` is called with no options because it knows no `MODIFIER` and numbers by hundreds; the
  // list built above replaces the empty one, so `OPTIONS` must come after the spread. `SEQ` is set
  // to 1 because the id ends in 0 and would otherwise give 0. The default is the first size, the
  // small one, whose price is also the product's own.
  return { ...group(ID, "Size", "VARIANT", []), ...required(ID * 10 + 1), PRODUCT_ID: productID, SEQ: 1, OPTIONS };
}

/** The first digits of a product's id are its category, the last two its place there. */
function product(ID: number, NAME: string, PRICE: Cents, DESCRIPTION: string, more: Partial<Product> = {}): Product {
  // Dividing by 100 and rounding down works for three and four digits alike: 105 gives 1, and 1006
  // gives 10. An id below 100 or from 1100 on would find no category, and its `CATEGORY_NAME`
  // would be undefined.
  const CATEGORY_ID = Math.floor(ID / 100);
  // The full and the low picture share this one name.
  const picture = `product${ID}.png`;
  // `more` is spread last and replaces whole fields, not parts of them: a product with the soda
  // tax has to list the sales tax again. `INVENTORY_ID` is worked out from `more.INVENTORY`
  // beforehand. The loose `== null` covers both null and a field left out, but not zero: the
  // almond croissant, with 0 in stock, is still counted and gets 1502, while the blueberry muffin,
  // with null, gets no id.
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
    INVENTORY_ID: more.INVENTORY == null ? null : 1000 + ID,
    LIFETIME: null,
    RECIPES: [],
    INGREDIENTS: [],
    ...more,
  };
}

/**
 * Products share these group objects, and some share a whole list: `flatWhite` holds `warm`
 * itself, while `drink` copies the list but keeps the same groups. A test that alters a group in
 * place alters it for the other products too.
 */
const groups = exampleGroups;
const warm = [groups.milk, groups.syrups, groups.shots, groups.toppings, groups.ownCup];
/**
 * The foam flavor depends on option 3301, the one option of `foam`, so the two groups belong
 * together in a list.
 */
const cold = [groups.milk, groups.ice, groups.syrups, groups.foam, groups.foamFlavor];
/**
 * `sideSoup` depends on option 5403 of `side`, so it has no use in a list without that group.
 * `without` and `lightOn` offer the same names, and their differing option ids keep "no onion"
 * apart from "light onion".
 */
const sandwich = [groups.bread, groups.additions, groups.without, groups.lightOn, groups.side, groups.sideSoup];

/** A drink in three sizes: the smallest is its price. */
const drink = (ID: number, NAME: string, prices: [Cents, Cents, Cents], DESCRIPTION: string, with_: Customization[]) =>
  product(ID, NAME, prices[0], DESCRIPTION, { CUSTOMIZATIONS: [sizes(ID, prices), ...with_] });

/** What one sale takes from the supplies. */
const recipe = (PRODUCT_ID: number, ID: number, NAME: string, RECIPE_COST: number): ProductRecipe => {
  // `PRODUCT_ID` is not derived from the product that holds the recipe, so the caller must repeat
  // it: the matcha latte passes 306 to `drink` and again to both of its recipes. Both option ids
  // are null, which ties the recipe to no option or size.
  return { ID, NAME, RECIPE_COST, PRODUCT_ID, OPTION_ID: null, VARIANT_OPTION_ID: null };
};

/**
 * Given here just to products without modifier groups, so none of them has a required choice that
 * one click would leave open. It can be spread beside other fields, as the lemon tart does to add
 * its stock.
 */
const oneClick: Partial<Product> = { ONE_CLICK: 1 };
/** Baked this morning: counted, and cheaper tomorrow. */
const baked = (INVENTORY: number | null, more: Partial<Product> = {}): Partial<Product> => ({
  CUSTOMIZATIONS: [groups.warmed],
  INVENTORY,
  PRODUCT_DISCOUNTS: [{ ID: 1, DISCOUNT_ID: 7, NAME: "Day-Old", TYPE: 1, CONTENT: 50, ENABLED: 1 }],
  ...more,
});
/**
 * Both fields are needed to state it fully: the empty list takes away the sales tax that `product`
 * would put in, and the flag marks the product itself as untaxed.
 */
const taxFree: Partial<Product> = { TAX_RATES: [], TAX_DISABLED: 1 };
/** Taxed even where an order type is free of tax. */
const merchandise: Partial<Product> = { TAX_OVERRIDE: 1 };
/**
 * The included tax takes the place of the sales tax instead of joining it. At 7 % contained in the
 * price, about 26 of the 400 cents for apple juice are tax: 400 less 400 / 1.07.
 */
const bottled: Partial<Product> = { ONE_CLICK: 1, TAX_RATES: [exampleTaxes.included] };

/**
 * A new product needs an unused id that begins with its category, and its place follows from the
 * last two digits. Other files name some ids by number: the free cookie is 507 and the mug in a
 * discount rule is 1006. The baked goods likewise point to discount 7, "Day-Old" in `menu.ts`.
 * Products priced 0 get their price at the sale: ten ounces from the salad bar, at 79 each, come
 * to 790. `matcha` is spread from a drink because `drink` takes no further fields.
 */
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
    CUSTOMIZATIONS: [groups.additions, groups.without, groups.lightOn],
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
    CUSTOMIZATIONS: [groups.without, groups.lightOn],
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
  falafel: product(608, "Falafel Wrap", 1050, "Tahini, pickles and herbs", {
    CUSTOMIZATIONS: [groups.without, groups.lightOn],
  }),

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
  saladBar: product(706, "Salad Bar", 0, "Fill a box: weighed at the till, by the ounce", {
    WEIGHT_UNIT_COST: 79,
    KIOSK_ENABLED: 0,
  }),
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
  looseBeans: product(1004, "Beans by the Ounce", 0, "Scooped from the jar", {
    ...taxFree,
    WEIGHT_UNIT_COST: 155,
    KIOSK_ENABLED: 0,
  }),
  teaTin: product(1005, "Tea Tin", 1450, "Fifty grams, any of our teas", taxFree),
  mug: product(1006, "Marigold Mug", 1600, "Stoneware, made in town", { ...merchandise, BARCODE: "10060001" }),
  tumbler: product(1007, "Travel Tumbler", 2800, "Keeps warm until noon", { ...merchandise, ENABLED: 0 }),
  /** Its price is typed at the sale. */
  catering: product(1008, "Catering Deposit", 0, "As agreed with the customer", {
    VARIABLE: 1,
    ENABLED: 0,
    KIOSK_ENABLED: 0,
  }),
} satisfies Record<string, Product>;

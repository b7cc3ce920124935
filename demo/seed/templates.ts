// The café's own designs for what it prints.
import type { Block, TextSettings } from "@/devices/templates/blocks";
import { OPENED } from "@/records/examples";
import type { ReceiptTemplate } from "@/records/printers";

/**
 * `look` shapes the text and `more` the block around it. `more` is spread last, so it could even
 * replace TYPE or TEXT.
 */
const text = (CONTENT: string, look: TextSettings = {}, more: Block = {}): Block => ({
  TYPE: "TEXT",
  TEXT: { CONTENT, ...look },
  ...more,
});
/**
 * Centring is a default that `look` can override.
 */
const centred = (CONTENT: string, look: TextSettings = {}, more: Block = {}) =>
  text(CONTENT, { TEXT_ALIGN: "CENTER", ...look }, more);
/**
 * The size is a number, but the weight is a string.
 */
const bold = (FONT_SIZE = 12) => ({ FONT_SIZE, FONT_WEIGHT: "700" });
/**
 * Goes into a text's look. KEY has to name the placeholder that the text contains, and CONTENT is
 * the pattern the date is printed in.
 */
const date = (CONTENT: string, KEY = "DATE_CREATED") => ({ FORMAT: [{ KEY, TYPE: "DATE", CONTENT }] });
/**
 * Goes into a block's `more`, and ties the block to a field that has a value. VALUE plays no part
 * in a SET condition.
 */
const ifSet = (KEY: string): Block => ({ CONDITIONS: [{ KEY, OPERATOR: "SET", VALUE: "" }] });
/**
 * Strictly above: the default leaves out a fee or tip of 0, and a limit of 1 leaves out the "1 ×"
 * before a single option.
 */
const ifAbove = (KEY: string, VALUE = 0): Block => ({ CONDITIONS: [{ KEY, OPERATOR: ">", VALUE }] });

/** A label, and an amount at the right edge. */
const amount = (label: string, KEY: string, look: TextSettings = {}, more: Block = {}): Block => ({
  TYPE: "ROW",
  CHILDREN: [
    text(label, look, { FLEX: 1, PADDING: "0 8 0 0" }),
    text(`{{${KEY}}}`, { ...look, FORMAT: [{ KEY, TYPE: "DOLLARS" }] }),
  ],
  ...more,
});

/**
 * Sets its blocks apart from those before it by a line and some space. The group has no TYPE of
 * its own.
 */
const ruled = (...CHILDREN: Block[]): Block => ({ BORDER: "1 0 0 0", MARGIN: "8 0 0 0", PADDING: "8 0 0 0", CHILDREN });

/** A line's options, one below the other. */
const options = (FONT_SIZE: number): Block => ({
  TYPE: "SELECTIONS",
  JOIN: { TYPE: "NEW_LINE" },
  PADDING: "0 0 0 18",
  CHILDREN: [
    {
      TYPE: "OPTIONS",
      DIRECTION: "ROW",
      CHILDREN: [
        text("{{QUANTITY}} × ", { FONT_SIZE }, ifAbove("QUANTITY", 1)),
        text("{{OPTION_NAME}}", { FONT_SIZE }),
      ],
    },
  ],
});

/**
 * The frame belongs to the same block as the condition, so no empty box is printed without a note.
 * If the text uses a field other than NOTES, KEY has to be passed to match.
 */
const note = (content: string, KEY = "NOTES") =>
  text(content, bold(14), { ...ifSet(KEY), BORDER: "1 1 1 1", RADIUS: "4", PADDING: "2 6 2 6", MARGIN: "4 0 0 0" });

/**
 * The same key means different things by its place: AMOUNT is the line's inside LINE_ITEMS, the
 * payment's inside PAYMENTS and the ticket's in the totals. Fees and the tip appear when above
 * zero, while the tax row is printed even at 0.
 */
const receipt: Block[] = [
  { TYPE: "IMAGE", HORIZONTAL_ALIGN: "CENTER", IMAGE: { SOURCE: "receiptLogo.png", WIDTH: 120, HEIGHT: "80" } },
  centred("{{LOCATION_NAME}}", bold(22)),
  centred("{{LOCATION_ADDRESS}}\n{{LOCATION_CITY}}, {{LOCATION_STATE}} {{LOCATION_ZIPCODE}}"),
  { TYPE: "NEW_LINE" },
  {
    TYPE: "ROW",
    CHILDREN: [
      text("#{{TICKET_NUMBER}} {{NAME}}", bold(14), { FLEX: 1, PADDING: "0 8 0 0" }),
      text("{{TICKET_TYPE_NAME}}", bold(14)),
    ],
  },
  text("{{DATE_CREATED}}", date("dddd, MMMM Do YYYY h:mma")),
  text("Served by {{EMPLOYEE_NAME}}", {}, ifSet("EMPLOYEE_NAME")),
  ruled({
    TYPE: "LINE_ITEMS",
    PADDING: "0 0 4 0",
    CHILDREN: [amount("{{QUANTITY}}  {{NAME}}", "AMOUNT", { FONT_SIZE: 13, FONT_WEIGHT: "600" }), options(11)],
  }),
  ruled(
    amount("Subtotal", "AMOUNT"),
    amount("Tax", "AMOUNT_TAX"),
    amount("Fees", "AMOUNT_FEES", {}, ifAbove("AMOUNT_FEES")),
    amount("Tip", "AMOUNT_TIP", {}, ifAbove("AMOUNT_TIP")),
    amount("Total", "TOTAL", bold(16), { MARGIN: "2 0 4 0" }),
    { TYPE: "PAYMENTS", CHILDREN: [amount("{{TYPE}}", "AMOUNT")] },
  ),
  centred("Thank you, see you tomorrow!", bold(13), { MARGIN: "16 0 0 0" }),
];

/**
 * For those who prepare the order, so it has large type and no prices. NOTES occurs twice: inside
 * LINE_ITEMS it is the item's note, at the end the order's. The "Ready at" row is for orders with
 * a scheduled time.
 */
const kitchen: Block[] = [
  centred("{{TICKET_TYPE_NAME}}", bold(20), { BORDER: "2 2 2 2", RADIUS: "8", PADDING: "4", MARGIN: "0 0 8 0" }),
  {
    TYPE: "ROW",
    VERTICAL_ALIGN: "CENTER",
    CHILDREN: [
      { TYPE: "CONTAINER", CHILDREN: [text("#{{TICKET_NUMBER}} {{NAME}}", bold(22))] },
      text("{{DATE_CREATED}}", { FONT_SIZE: 14, ...date("h:mma") }),
    ],
  },
  text("Ready at {{DATE_SCHEDULED}}", { ...bold(16), ...date("ddd h:mma", "DATE_SCHEDULED") }, ifSet("DATE_SCHEDULED")),
  ruled({
    TYPE: "LINE_ITEMS",
    PADDING: "0 0 10 0",
    CHILDREN: [
      text("{{QUANTITY}} {{NAME}}", bold(18)),
      options(15),
      text("{{INSTRUCTIONS}}", {}, { ...ifSet("INSTRUCTIONS"), PADDING: "0 0 0 18" }),
      note("{{NOTES}}"),
    ],
  }),
  note("Order: {{NOTES}}"),
];

/**
 * The ticket's name stands large at the top, with the count of this item among all. NAME inside
 * LINE_ITEMS is the product's.
 */
const cup: Block[] = [
  {
    TYPE: "ROW",
    VERTICAL_ALIGN: "CENTER",
    CHILDREN: [
      text("{{NAME}}", bold(24), { FLEX: 1 }),
      text("{{ITEM_NUMBER}} of {{ITEM_TOTAL}}", bold(14), {
        BACKGROUND: "#E4E4E4",
        RADIUS: "10",
        PADDING: "2 10 2 10",
      }),
    ],
  },
  ruled({ TYPE: "LINE_ITEMS", CHILDREN: [text("{{NAME}}", bold(20)), options(15), note("{{NOTES}}")] }),
  ruled(text("#{{TICKET_NUMBER}} · {{TICKET_TYPE_NAME}} · {{DATE_CREATED}}", date("h:mma"))),
];

/**
 * The design is stored as a JSON string, so blocks must be plain data: a function or an undefined
 * value would be dropped. TYPE is written both into the record and into the outermost block.
 */
const template = (ID: number, NAME: string, TYPE: string, CHILDREN: Block[], ITEM_SPECIFIC: 0 | 1 = 0) => {
  const CONTENT = JSON.stringify({ TYPE, PADDING: "8 4 8 4", CHILDREN });
  return { ID, NAME, TYPE, ITEM_SPECIFIC, CONTENT, DATE_CREATED: OPENED, DATE_UPDATED: null };
};

/**
 * Both slips are of type MAKE, and ITEM_SPECIFIC tells them apart: 1 for the cup, 0 for the
 * kitchen. `satisfies` checks the records while keeping the three names known to the type checker.
 */
export const exampleTemplates = {
  receipt: template(1, "Café Receipt", "RECEIPT", receipt),
  kitchen: template(2, "Kitchen Slip", "MAKE", kitchen),
  cup: template(3, "Cup Slip", "MAKE", cup, 1),
} satisfies Record<string, ReceiptTemplate>;

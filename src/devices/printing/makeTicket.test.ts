/*
 * Checks the kitchen's tickets: what is on them, how modifiers are listed, and which lines a
 * printer gets at all. Nearly all tests start from one order, two lattes with choices and notes
 * and one pour over, and change the ticket or the printer's choices. `print` gives the text of
 * each piece of paper, or null when nothing is to be printed. Where bold type or the exact number
 * of blank lines matters, the tests look at `strips` instead, as `read` shortens the gaps.
 */
import { fetchCustomLineItem, fetchLineItemSelection } from "@/pricing/lines";
import { exampleDevices } from "@/records/examples";
import { exampleKitchenPrinter } from "@/records/examples/devices";
import { exampleMenu } from "@/records/examples/menu";
import { exampleGroups, exampleProducts } from "@/records/examples/products";
import { exampleLine, exampleTicket } from "@/records/examples/tickets";
import { ITEM_WEIGHT_MODIFIER_TYPE } from "@/records/menu";
import type { LegacyPrinter } from "@/records/printers";
import type { TicketRecord } from "@/records/tickets";
import { read, strips } from "../../../tests/paper";
import { composeMakeTicket } from "./makeTicket";
import type { Slip } from "./Slip";

const { milk, syrups } = exampleGroups;
/**
 * The option is given by its place in the group, counted from 0.
 */
const choose = (modifier: typeof milk, option: number, quantity = 1) =>
  fetchLineItemSelection({ modifier, option: modifier.OPTIONS[option], quantity });

const latte = exampleLine(exampleProducts.latte, { QUANTITY: 2, NOTES: "no nuts" });
// The two syrups are put apart on purpose, around the size and the milk, to show that choices of
// one group are brought together on paper.
latte.SELECTIONS = [choose(syrups, 0, 2), ...latte.SELECTIONS, choose(milk, 2), choose(syrups, 1)];
const pourOver = exampleLine(exampleProducts.pourOver);

const printer = exampleKitchenPrinter(1, exampleDevices.front, "192.168.50.31");
const order = (more: Partial<TicketRecord> = {}) =>
  exampleTicket({
    TICKET_NUMBER: 42,
    NAME: "Ada",
    DATE_CREATED: +new Date(2024, 2, 5, 14, 5),
    ITEMS: [latte, pourOver],
    ...more,
  });
const print = (ticket: TicketRecord, more: Partial<LegacyPrinter> = {}, isReprint = false) => {
  // `isReprint` is passed on as the last argument; with it, a ticket is printed although it has
  // nothing new.
  const slip = composeMakeTicket(ticket, { ...printer, ...more }, exampleMenu.products, isReprint);
  return slip && read(slip);
};

test("tells the kitchen all it has to know", () => {
  const soon = +new Date(2024, 2, 5, 15, 30);
  const ADDRESS = {
    LINE_ONE: "3 Pier Rd",
    LINE_TWO: null,
    CITY: "Alder Bay",
    STATE: "WA",
    ZIPCODE: "98399",
    NOTES: null,
  };
  const DELIVERY = { DATE_ESTIMATE: soon, ADDRESS } as TicketRecord["DELIVERY"];
  const PHONE = "12065550100";
  // Kitchen text is mostly wide, so fewer letters fit on a line: that is why the scheduled time
  // and the modifiers wrap. The phone number loses its leading 1, and the empty second address
  // line leaves no gap.
  expect(print(order({ DATE_SCHEDULED: soon, NOTES: "Ring twice", PHONE, DELIVERY, PLATFORM: "WEB" }))).toEqual([
    `SCHEDULED TICKET

#42 Ada
Web
For Here
Scheduled - 3:30pm
03/05/24

------------------------------------------------
2x Latte - Small
 - Milk: Oat Milk,
   Syrups: Vanilla
   (2),Caramel, Notes:
   no nuts

1x Pour Over
93 degrees, 22 g
Notes: Ring twice

------------------------------------------------
#42 - 3:30pm 03/05/24

Contact: 206-555-0100

Delivery Estimate
3:30pm 03/05/24

Delivery Address
3 Pier Rd
Alder Bay WA, 98399

------------------------------------------------`,
  ]);
});

test("what is cooked, and for whom, stands out in bold", () => {
  const bold = (slip: Slip | null) =>
    strips(slip!).map(({ HTML }) =>
      [...HTML.matchAll(/class="[^"]*bold[^"]*"[^>]*>(?:<i>)?([^<]+)/g)].map(([, text]) => text),
    );
  const compose = (more: Partial<LegacyPrinter>) =>
    composeMakeTicket(order(), { ...printer, ...more }, exampleMenu.products);
  expect(bold(compose({}))).toEqual([["#42 Ada", "For Here", "2x Latte - Small", "1x Pour Over"]]);
  expect(bold(compose({ PRINT_SEPARATE_ITEMS: 1 }))[0]).toEqual(["#42 Ada", "For Here", "1x Latte - Small (1/3)"]);
});

test("prints a small ticket for each unit, counted over the whole order", () => {
  // The modifier filter lets only the milk through. The size still shows because it is part of the
  // title, and the notes because no filter applies to them. Details aren't wide here, so they fit
  // on one line.
  const units = print(order(), { PRINT_SEPARATE_ITEMS: 1, CATEGORIES: "[1]", MODIFIERS: "[22]" });
  expect(units).toHaveLength(3);
  // The second latte is unit 2 of 3: two lattes and one pour over.
  expect(units?.[1]).toBe(`#42 Ada
no phone provided
For Here

1x Latte - Small (2/3)
 - Milk: Oat Milk, Notes: no nuts
------------------------------------------------
#42 - 2:05pm 03/05/24`);
});

test("lists modifiers as the location wants them", () => {
  // With a line for each modifier, the size moves out of the title and has to pass the filter like
  // the rest. The second case therefore names its group, 1050, next to the syrups' 23, and the
  // milk drops out.
  const cases: [Partial<LegacyPrinter>, lines: string[]][] = [
    [{ IGNORE_MODIFIER_NAME: 1 }, ["2x Latte - Small", " - Oat Milk, Vanilla", "   (2),Caramel, no nuts"]],
    [
      { NEW_LINE_MODIFIERS: 1, MODIFIERS: "[1050,23]" },
      ["2x Latte", " - Size: Small", " - Syrups: Vanilla (2)", " - Syrups: Caramel", " - Notes: no nuts"],
    ],
    [
      { NEW_LINE_MODIFIERS: 1, IGNORE_MODIFIER_NAME: 1 },
      ["2x Latte", " - Small", " - Oat Milk", " - Vanilla (2)", " - Caramel", " - no nuts"],
    ],
  ];
  // The text has to go on with a blank line and the next item, so a modifier too many at the end
  // would fail as well.
  for (const [choices, lines] of cases)
    expect(print(order(), choices)?.[0]).toContain(`${lines.join("\n")}\n\n1x Pour`);
});

test("a weight, which belongs to no group, stands alone", () => {
  // The group has neither ID nor name, so the weight has to print without the "name: " in front
  // that other choices get.
  const modifier = { ID: null, NAME: "", TYPE: ITEM_WEIGHT_MODIFIER_TYPE, SEQ: Number.MAX_VALUE } as never;
  const weight = fetchLineItemSelection({ modifier, option: { ID: null, NAME: "3.4 units", PRICE: 269 } as never });
  const salad = exampleLine(exampleProducts.saladBar, { SELECTIONS: [weight] });
  expect(print(order({ ITEMS: [salad] }))?.[0]).toContain("1x Salad Bar\n - 3.4 units\n");
});

test("sets lines apart, and prints modifiers by their place, with those that have none behind", () => {
  // The selections are copied one by one, since the loop below changes them and `latte` is shared
  // by the other tests.
  const placed = { ...latte, NOTES: null, SELECTIONS: latte.SELECTIONS.map((each) => ({ ...each })) };
  for (const selection of placed.SELECTIONS) {
    // 0 stands for having no place. Sorted as a plain number it would put the milk first; on paper
    // it has to come after the syrups with their 1200.
    if (selection.MODIFIER_ID === milk.ID) selection.SEQ = 0;
    if (selection.MODIFIER_ID === syrups.ID) selection.SEQ = 1200;
  }
  const ITEMS = [pourOver, placed, pourOver].map((line, SEQ) => ({ ...line, SEQ }));
  const slip = composeMakeTicket(order({ ITEMS }), printer, exampleMenu.products);
  // `TEXT` keeps all blank lines: two after an item without modifiers, one after an item that has
  // some.
  expect(strips(slip!)[0]!.TEXT).toContain(`1x Pour Over
93 degrees, 22 g


2x Latte - Small
 - Syrups: Vanilla
   (2),Caramel, Milk:
   Oat Milk

1x Pour Over
`);
});

test("leaves out what isn't this printer's or was printed before, and never what nobody knows", () => {
  // Batch 2 is the later one by its dates, though it is put first in the list below.
  const [first, second] = [1, 2].map((ID) => ({ ID, DATE_CREATED: ID, DATE_SENT: ID }));
  const croissant = exampleLine(exampleProducts.croissant);
  const giftCard = fetchCustomLineItem(2500, "Gift Card", "GIFT_CARD");
  const custom = fetchCustomLineItem(500, "Off the Menu", "CUSTOM_PRODUCT");
  // No product of the menu has this ID, so no category can be found for it. Such a line has to
  // reach the kitchen whatever the printer's filter.
  const unknown = { ...croissant, NAME: "Brand New", OBJECT_ID: 99_999 };
  const batches = {
    BATCHES: [second!, first!],
    ITEMS: [
      { ...latte, BATCH_ID: 1 },
      { ...croissant, BATCH_ID: 2 },
    ],
  };
  const all = order({ ITEMS: [latte, croissant, giftCard, custom, unknown] });
  // Each case gives a ticket, the printer's choices, the names expected in their order, and
  // whether it is a reprint. With the two batches, the latte is old and the croissant new. A
  // printer for category 1 then has nothing new of its own and prints nothing, even if it would
  // list all categories; a printer for category 5 is due and may list both. A table's ticket shows
  // only the croissant until a reprint is asked for.
  const cases: [ticket: TicketRecord, choices: Partial<LegacyPrinter>, names: string[], isReprint?: boolean][] = [
    [all, { CATEGORIES: "[5]" }, ["Butter Croissant", "Off the Menu", "Brand New"]],
    [all, { CATEGORIES: "[5]", PRINT_ALL_CATEGORIES: 1 }, ["Latte", "Butter Croissant", "Off the Menu", "Brand New"]],
    [all, { GROUP_BY_CATEGORY: 1 }, ["Off the Menu", "Brand New", "Latte", "Butter Croissant"]],
    [order({ ITEMS: [giftCard] }), {}, []],
    [order(batches), {}, ["Latte", "Butter Croissant"]],
    [order(batches), { ONLY_PRINT_NEW: 1 }, ["Butter Croissant"]],
    [order(batches), { CATEGORIES: "[1]" }, []], // only food was added
    [order(batches), { CATEGORIES: "[1]", PRINT_ALL_CATEGORIES: 1 }, []],
    [order(batches), { CATEGORIES: "[5]", PRINT_ALL_CATEGORIES: 1 }, ["Latte", "Butter Croissant"]],
    [order(batches), { CATEGORIES: "[1]" }, ["Latte"], true],
    [order({ ...batches, TICKET_TYPE_TYPE: "TABLE" }), {}, ["Butter Croissant"]],
    [order({ ...batches, TICKET_TYPE_TYPE: "TABLE" }), { CATEGORIES: "[1]", PRINT_ALL_CATEGORIES: 1 }, []],
    [order({ ...batches, TICKET_TYPE_TYPE: "TABLE" }), {}, ["Latte", "Butter Croissant"], true],
  ];
  for (const [ticket, choices, names, isReprint] of cases) {
    // Takes the name from each title and leaves out the size behind the dash. When nothing is
    // printed the list is empty, which is what the cases with no names expect.
    const titles = [...(print(ticket, choices, isReprint)?.[0]?.matchAll(/^\dx (.+?)(?: - .*)?$/gm) ?? [])];
    expect(titles.map(([, name]) => name)).toEqual(names);
  }
});

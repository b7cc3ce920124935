/*
 * Checks `fillGaps` on small records written by hand, then against the types that the demo back
 * office declares for its requests. The last test walks those types and collects the list fields
 * that a null would leave unfilled, so a new list that `LISTS` lacks shows up there by name.
 */
import { alternatives, type Type } from "../../demo/records";
import { findTold } from "../../demo/requests";
import { fillGaps } from "./fillGaps";

test("gaps become empty lists and names to read, but not where they say something", () => {
  const latte = { SEQ: 1, NAME: null, TAX_RATES: null, CUSTOMIZATIONS: [{ ID: 2, OPTIONS: null }], AVAILABILITY: null };
  const discount = { DISCOUNT_ID: 3, NAME: null };
  const card = { EMPLOYEE_ID: 4, ROLE_ID: 5, FULL_NAME: "", ROLE_NAME: null };
  const cards = [card, { ...card, ROLE_ID: null }]; // who has no role doesn't have one without a name
  // The latte needs a name because it has a `SEQ`. The discount has none of the marks that `NAMES`
  // asks for, so its null stays.
  expect(fillGaps({ products: [latte], ticket: { ITEMS: null, DISCOUNTS: [discount] }, cards })).toEqual({
    products: [{ ...latte, NAME: "Unnamed", TAX_RATES: [], CUSTOMIZATIONS: [{ ID: 2, OPTIONS: [] }] }],
    ticket: { ITEMS: null, DISCOUNTS: [discount] },
    cards: [
      { ...card, FULL_NAME: "Unnamed", ROLE_NAME: "Unnamed" },
      { ...card, ROLE_ID: null, FULL_NAME: "Unnamed", ROLE_NAME: "" },
    ],
  });
});

test("an unpaid order has no payments, and a plain line no options, though neither list came", () => {
  const order = { ITEMS: [{ OBJECT_ID: "5" }], PAYMENT_INTENT: { AMOUNT_PAYED: 0 } };
  // The second payment intent has no `AMOUNT_PAYED`, so it counts as news of a part and gets no
  // empty `PAYMENTS`, which would read as if nothing had been paid.
  expect(fillGaps([order, { PAYMENT_INTENT: { TOTAL: 5 } }])).toEqual([
    { ITEMS: [{ OBJECT_ID: "5", SELECTIONS: [] }], PAYMENT_INTENT: { AMOUNT_PAYED: 0, PAYMENTS: [] } },
    { PAYMENT_INTENT: { TOTAL: 5 } },
  ]);
});

test("each list that a back office may send as null is known, but for those of a ticket's lines", () => {
  const unknown = new Set<string>();
  // Keeps the walk finite where a record leads back to its own type.
  const seen = new Set<Type>();
  const look = (type: Type): void => {
    for (const each of alternatives(type)) {
      if (seen.has(each)) continue;
      seen.add(each);
      if (each.is === "list") look(each.of);
      if (each.is !== "record") continue;
      // All fields are present as null at once, since `SOME_LISTS` goes by the fields beside a
      // list, and null counts as present.
      const filled = fillGaps(Object.fromEntries([...each.fields.keys()].map((name) => [name, null])));
      for (const [name, field] of each.fields) {
        const kinds = alternatives(field.type).map(({ is }) => is);
        if (kinds.includes("list") && !kinds.includes("null") && !filled[name]) unknown.add(name);
        look(field.type);
      }
    }
  };
  findTold().forEach(look);
  expect([...unknown]).toEqual(["ITEMS", "savedItems", "savedDiscounts"]);
});

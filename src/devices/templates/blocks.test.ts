/*
 * Covers the two decisions made for every block: whether it is drawn, and what its text says. Both
 * functions are pure, so small contexts made by hand are enough. Most cases are about values that
 * are missing, null or of the wrong type, because templates and tickets bring those along.
 */
import type { Condition, Context } from "./blocks";
import { blockText } from "./blockText";
import { passesConditions } from "./conditions";

// An operator names what removes a block, which explains the odd rows. With "=" and a list, 1
// differs from 2, so the block goes. With SET and an empty list there is nothing to fail against,
// so it stays. "constructor" is no known operator and must not be found as something that an
// object inherits.
test.each<[OPERATOR: string, VALUE: unknown, own: unknown, stays: boolean]>([
  [">", 0, 0, false],
  [">", 0, 50, true],
  [">", 0, null, false],
  [">", 0, undefined, true], // what is missing is neither greater nor less
  ["<", 5, undefined, true],
  ["<", 5, "tall", true],
  ["<=", 10, "9", true],
  [">=", "10", "9", true], // two texts go by their characters
  ["=", 1, "1", false],
  ["=", 1, undefined, false],
  ["=", [1, 2], 1, false],
  ["!=", [1, 2], 2, false],
  ["NULL", "", null, true],
  ["NULL", "", undefined, false],
  ["SET", "", "", false],
  ["SET", "", [], false],
  ["SET", "", 0, true],
  ["SET", [], null, true],
  ["constructor", 1, 2, true],
])("a block with the condition %s %j and a value of %j stays: %s", (OPERATOR, VALUE, own, stays) => {
  expect(passesConditions({ CONDITIONS: [{ KEY: "OWN", OPERATOR, VALUE }] }, { OWN: own })).toBe(stays);
});

// For "=", the key "DELIVERY.ID" is looked up as it stands; that gives undefined, which is not 1.
test("only SET follows a path", () => {
  const passes = (OPERATOR: Condition["OPERATOR"], context: Context) =>
    passesConditions({ CONDITIONS: [{ KEY: "DELIVERY.ID", OPERATOR, VALUE: 1 }] }, context);
  const delivery = { DELIVERY: { ID: 1 } };
  expect([passes("SET", delivery), passes("SET", { DELIVERY: null }), passes("=", delivery)]).toEqual([
    true,
    false,
    false,
  ]);
});

// The name holds a placeholder and a "$&", and both have to come out as typed. A zero prints as
// nothing unless its format is "DOLLARS". Lists and missing keys leave their placeholders
// standing.
test("placeholders are filled in once, and only with what can be printed", () => {
  const context = { NAME: "{{PHONE}}\n$&", PHONE: "555", TIP: 0, FEE: 0, BACK: -500, ITEMS: [], DONE: null };
  const FORMAT = [
    { KEY: "FEE", TYPE: "DOLLARS" },
    { KEY: "BACK", TYPE: "DOLLARS" },
    { KEY: "DONE", TYPE: "DATE", CONTENT: "h:mma" },
    { KEY: "MADE", TYPE: "DATE", CONTENT: "MMM Do h:mma" },
  ];
  const CONTENT = "{{NAME}}|{{TIP}}|{{FEE}}|{{BACK}}|{{DONE}}|{{MADE}}|{{ITEMS}}|{{NONE}}";
  expect(blockText({ TEXT: { CONTENT, FORMAT } }, { ...context, MADE: new Date(2024, 2, 5, 14, 5).getTime() })).toBe(
    "{{PHONE}} $&||$0.00|$-5.00||Mar 5th 2:05pm|{{ITEMS}}|{{NONE}}",
  );
  // Without TEXT the content is printed as it is, placeholders included.
  expect(blockText({ CONTENT }, context)).toBe(CONTENT);
});

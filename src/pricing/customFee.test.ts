import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import { changeCustomFee, fetchCustomFee } from "./customFee";

const line = (AMOUNT: number) => exampleLine(exampleProducts.latte, { AMOUNT });

test.each([
  { what: "rounded up", text: "10", lines: [line(1000), line(5)], fee: 101, notes: "10%" },
  { what: "exact, though 7 % of 1100 is 77.00000000000001", text: "7", lines: [line(1100)], fee: 77, notes: "7%" },
  { what: "without its decimals", text: "12.5", lines: [line(1000)], fee: 120, notes: "12.5%" },
])("a percentage is $what", ({ text, lines, fee, notes }) => {
  const made = fetchCustomFee({ text, isPercent: true }, lines);
  expect(made).toMatchObject({ TYPE: "TICKET_FEE", AMOUNT: fee, TOTAL: fee, AMOUNT_TAX: 0, NOTES: notes });
  // It is no share of itself.
  expect(changeCustomFee(made, { text, isPercent: true }, [...lines, made])).toEqual(made);
});

test("a typed amount takes the place of another, on the same line", () => {
  const fee = fetchCustomFee({ text: "$1,250.00", isPercent: false }, []);
  const changed = changeCustomFee(fee, { text: "$2.00", isPercent: false }, [fee]);
  expect([fee.TOTAL, changed]).toEqual([125000, { ...fee, AMOUNT: 200, AMOUNT_FEES: 200, TOTAL: 200 }]);
});

import { Unconfirmed } from "@/backoffice/sendOnce";
import type { PurchaseOrderItem } from "@/records/stock";
import { readNumber } from "@/values/readNumber";
import { seedStock } from "../../../demo/seed/stock";
import { startDemo } from "../../../demo/server";
import { openRegister } from "../../../tests/openRegister";
import { readCount } from "../common/numbers";
import { cutFigure } from "./figures";
import { asReceived, fetchSentOrders, receiveOrder } from "./purchaseOrders";

test.each([
  [200 / 3, "66.66"],
  [-10_400, "-10400"],
  [1234.5, "1234"],
  [0.897 - 0.9, "-0.003"],
  [0.3 - (0.1 + 0.2), "0"],
  [4.35 * 100, "435"],
])("the figure %d reads %s", (figure, text) => expect(cutFigure(figure)).toBe(text));

test.each([
  [{}, {}],
  [{ QUANTITY: "" }, {}],
  [{ QUANTITY: "0" }, { QUANTITY: 0 }],
  [{ AMOUNT: "12.5" }, { AMOUNT: 1250, TOTAL: 1300 }],
  [{ AMOUNT_TAX: "" }, { AMOUNT_TAX: 0, TOTAL: 1000 }],
])("an item with %j typed goes back whole, with %j", (typed, changed) => {
  const item = { ID: 1, QUANTITY: 4, AMOUNT: 1000, AMOUNT_TAX: 50, TOTAL: 4200, LOT: "7a" };
  expect(asReceived(item as unknown as PurchaseOrderItem, typed)).toEqual({ ...item, ...changed });
});

test.each([
  ["1234567", 1234567, 1234567],
  ["01234565", null, null], // the shortest barcode
  ["4006381333931", null, null],
  [" 12 ", 12, 12],
  ["2.5", 2.5, null],
  [".5", 0.5, null],
  ["", null, null],
])("%j is the amount %j and the count %j", (text, amount, count) =>
  expect([readNumber(text), readCount(text)]).toEqual([amount, count]),
);

test("a receipt without an answer is looked up, and never sent a second time", async () => {
  const demo = await startDemo();
  try {
    seedStock(demo.office);
    openRegister(demo);
    const [order] = await fetchSentOrders();
    const doubt = {};
    const receive = () => receiveOrder(order!.ID, order!.ITEMS, doubt);
    const path = "purchase/orders/receive/*";

    const mend = demo.faults.add({ kind: "unreachable", path });
    await expect(receive()).rejects.toThrow("Network request failed"); // looked up: not received
    mend();

    demo.faults.add({ kind: "lose", path, count: 1 });
    // The look-up before this try is answered, the one after it isn't.
    demo.faults.add({ kind: "hold", method: "GET", path: "purchase/orders/", count: 1, delay: 1 });
    demo.faults.add({ kind: "refuse", method: "GET", path: "purchase/orders/", count: 1 });
    await expect(receive()).rejects.toThrow(Unconfirmed);
    await receive();
    // The refusal that a second device gets is no receipt of its own.
    await expect(receiveOrder(order!.ID, order!.ITEMS, {})).rejects.toMatchObject({ success: false });
    expect(demo.office.ingredients.get(2)!.DISPLAY_STOCK).toBe(60 + 6 * 12);
  } finally {
    await demo.close();
  }
});

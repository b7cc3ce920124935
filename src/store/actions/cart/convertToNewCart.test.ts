import type { TicketRecord } from "@/records/tickets";
import { setRunning } from "@/running";
import { type SavedState, setupStore } from "@/store/setupStore";
import { convertToNewCart } from "./convertToNewCart";

test("a ticket of the older form is priced anew, with its discount lines as ticket discounts", () => {
  setRunning({ store: null });
  const products = [{ ID: 1, NAME: "Latte", PRICE: 1000, TAX_RATES: [], CUSTOMIZATIONS: [] }];
  const discounts = [{ ID: 5, NAME: "Staff", TYPE: 0, CONTENT: 250 }];
  const { dispatch } = setupStore({ menu: { products, discounts } } as unknown as SavedState);
  const line = { QUANTITY: 1, AMOUNT_TAX: 0, SELECTIONS: [] };
  const discount = { TYPE: "TICKET_DISCOUNT", AMOUNT: -300 };
  const ticket = {
    ITEMS: [
      { ...line, ID: 1, TYPE: "PRODUCT", OBJECT_ID: "1", AMOUNT: 1000 },
      { ...line, ID: 2, TYPE: "PRODUCT", OBJECT_ID: "2" }, // no longer on the menu
      { ...line, ID: 3, TYPE: "CUSTOM_PRODUCT", AMOUNT: 500, NAME: "" },
      { ...line, ID: 4, TYPE: "PRODUCT", OBJECT_ID: "1", SELECTIONS: null },
      { ...discount, NAME: "% Custom Discount", NOTES: "15% regular" },
      { ...discount, NAME: "% Custom Discount", NOTES: "regular" },
      { ...discount, NAME: "Staff", NOTES: "" },
      { ...discount, NAME: "Gone", NOTES: "" },
    ],
  } as unknown as TicketRecord;

  const { ITEMS, DISCOUNTS } = dispatch(convertToNewCart(ticket));
  expect(ITEMS.map(({ ID, NAME }) => [ID, NAME])).toEqual([
    [1, "Latte"],
    [3, "Custom Priced Item"],
  ]);
  expect(DISCOUNTS.map(({ NAME, NOTES, AMOUNT_ADJUSTED }) => [NAME, NOTES, AMOUNT_ADJUSTED])).toEqual([
    ["% Custom Discount", "regular", 300],
    ["Staff", "$2.50", 250],
    ["% Custom Discount", "15% regular", 143], // of the 950 that are left
  ]);
});

import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { Provider } from "react-redux";
import { request } from "@/backoffice/request";
import { openCashDrawer } from "@/devices/printing/print";
import { systemAlert } from "@/platform/alert";
import { fetchCustomLineItem, fetchTipLineItem } from "@/pricing/lines";
import { MINUTE } from "@/records/common";
import { exampleDevices } from "@/records/examples";
import { examplePatrons } from "@/records/examples/customers";
import { exampleReceiptPrinter } from "@/records/examples/devices";
import { exampleMenu } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, exampleTicket } from "@/records/examples/tickets";
import type { LineItem } from "@/records/tickets";
import { addCartLine, removeCartLine, updateCart } from "@/store/actions/cart/cart";
import { freeCart, openTicket } from "@/store/actions/cart/cartTicket";
import { processSource } from "@/store/actions/checkout/payment";
import { prepareTicket } from "@/store/actions/checkout/prepareTicket";
import { splitByAmount } from "@/store/actions/checkout/split";
import { setupStore } from "@/store/setupStore";
import { noteSignOfLife } from "@/store/signsOfLife";
import { updateCartTax } from "@/store/slices/cart";
import { updateCheckout, updateCheckoutStep, updateSourceContent, updateSourceType } from "@/store/slices/checkout";
import { updatePrinters } from "@/store/slices/hardware";
import { updateMenu } from "@/store/slices/menu";
import { updateShop } from "@/store/slices/shop";
import { updateTicketData } from "@/store/slices/tickets";
import { SheetLayer } from "@/ui/dialogs/SheetLayer";
import DiscountTiles from "../discounts/DiscountTiles";
import CartPanel from "./CartPanel";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/devices/printing/print", () => ({ openCashDrawer: jest.fn(async () => {}) }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

const { espresso, croissant } = exampleProducts;
const { dispatch, getState } = setupStore();
const { ruleDiscounts: _, ...menu } = exampleMenu;

const wait = (ms = 500) => act(() => jest.advanceTimersByTimeAsync(ms));
const press = async (name: string | RegExp) => {
  fireEvent.press(screen.getAllByRole("button", { name }).at(-1)!);
  await wait();
};
const type = (label: string, text: string) => fireEvent.changeText(screen.getByLabelText(label), text);
const change = (action: Parameters<typeof dispatch>[0]) => act(() => void dispatch(action));
const add = (line: LineItem) => act(() => void dispatch(addCartLine(line)));
const items = () => getState().cart.items.map(({ NAME, QUANTITY, TOTAL }) => `${QUANTITY} ${NAME} ${TOTAL}`);

beforeEach(() => {
  jest.useFakeTimers();
  dispatch(freeCart());
  dispatch(updateMenu(menu));
  dispatch(updateShop({ settings: {} }));
  render(
    <Provider store={setupStore()}>
      <SheetLayer>
        <DiscountTiles />
        <CartPanel navigation={{ navigate: jest.fn() }} />
      </SheetLayer>
    </Provider>,
  );
});
afterEach(() => jest.useRealTimers());

test("who orders nothing, or takes it all back, leaves neither a name nor a tax switched off to the next guest", async () => {
  const [patron] = examplePatrons(1);
  const left = () => [getState().checkout.patron, getState().cart.tax];
  change(updateCheckout({ patron }));
  change(updateCartTax(false));
  add(exampleLine(espresso));
  await wait(10 * MINUTE);
  act(() => void dispatch(removeCartLine(getState().cart.items[0]!)));
  act(() => noteSignOfLife());
  await wait(110_000); // they read the menu again
  expect(left()).toEqual([patron, false]);
  await wait(10_000);
  expect(left()).toEqual([null, true]);
});

test("nobody makes an approved discount larger without a PIN of their own", async () => {
  change(updateShop({ settings: { PIN_PROTECT_DISCOUNTS: "1" } }));
  add(exampleLine(croissant));
  const typePin = async (employee: number) => {
    jest.mocked(request).mockResolvedValueOnce(employee as never);
    type("Enter employee pin", "1234");
    await press("Submit");
  };
  const given = () => getState().cart.discounts.map(({ NOTES, EMPLOYEE_ID }) => [NOTES, EMPLOYEE_ID]);
  fireEvent.press(screen.getAllByRole("button", { name: "Custom %" })[0]!);
  await wait();
  await typePin(31);
  for (const [text, error] of [
    ["", "Price is required."],
    ["five", "Price must be a number."],
    ["1e2", "Price must be a number."],
    ["50100001", "That is too much. Was it a barcode?"],
    ["0", "Price must be a positive number."],
    ["5.5", "Enter a whole percentage, such as 25."],
  ] as const) {
    type("Percentage Discount", text);
    await press("Add");
    screen.getByText(error);
  }
  type("Percentage Discount", "5");
  await press("Add");
  await press(/^% Custom Discount/);
  type("Percentage Discount", "100");
  await press("Update");
  expect(given()).toEqual([["5%", 31]]);
  await typePin(32);
  expect(given()).toEqual([["100%", 32]]);
  await press(/^% Custom Discount/);
  await press("Remove Discount");
  expect(given()).toEqual([]);
});

test("where each opening of the drawer is signed for, it stays shut until somebody has", async () => {
  const printer = exampleReceiptPrinter(11, exampleDevices.front, "10.0.0.9");
  change(updateShop({ device: exampleDevices.front, settings: { REQUIRE_EMPLOYEE_PIN_CASH_DRAWER_EVENT: "1" } }));
  change(updatePrinters([{ ...printer, CASH_DRAWER: 1 }]));
  // The back office is slow, and the cashier taps again.
  jest.mocked(request).mockImplementation(() => new Promise((resolve) => setTimeout(resolve, 2000, { ID: 7 })));
  await press("Open Drawer");
  await wait(1000);
  await press("Open Drawer");
  await wait(1500);
  expect(openCashDrawer).not.toHaveBeenCalled();
  type("Enter employee pin", "2468");
  await press("Submit");
  await wait(5000);
  expect(screen.queryByLabelText("Enter employee pin")).toBeNull();
  expect(request).toHaveBeenLastCalledWith("cashbox/v2/7", "POST", expect.objectContaining({ EMPLOYEE_PIN: "2468" }));
  expect(openCashDrawer).toHaveBeenCalledTimes(1);

  await press("Open Drawer");
  add(exampleLine(espresso)); // the next guest didn't wait for it
  await wait(2000);
  expect(getState().layout.modals).toEqual([]); // it says nothing, and asks for no PIN
});

test.each([
  ["a discount", "DISCOUNTS_APPLY", () => press(menu.discounts![0]!.NAME)],
  ["the tax switch", "TAX_TOGGLE_FULL", async () => fireEvent.press(screen.getByRole("switch", { name: "Tax" }))],
])("a PIN for %s that is accepted too late does nothing to the next sale", async (_what, permission, ask) => {
  change(updateShop({ settings: { PIN_PROTECT_DISCOUNTS: "1", PIN_PROTECT_TAX_TOGGLE: "1" } }));
  add(exampleLine(croissant));
  await ask();
  await wait();
  jest.mocked(request).mockReturnValueOnce(new Promise((resolve) => setTimeout(resolve, 5000, 31)));
  type("Enter employee pin", "1234");
  await press("Submit");
  expect(jest.mocked(request).mock.lastCall![2]).toMatchObject({ PERMISSIONS: expect.arrayContaining([permission]) });
  act(() => dispatch(freeCart()));
  add(exampleLine(espresso));
  await wait(5000);
  expect(getState().cart).toMatchObject({ tax: true, discounts: [] });
});

test.each([
  ["a product that left the menu", { ...exampleLine(espresso), OBJECT_ID: 1 }, "Product Not Found"],
  ["a custom fee", fetchCustomLineItem(100, "$ Custom Fee", "TICKET_FEE"), "Custom Price Fee"],
  ["a custom product", { ...exampleLine(espresso), TYPE: "CUSTOM_PRODUCT" }, "Custom Product"],
  ["a tip, only to remove it", fetchTipLineItem(100, "Pre-Authorized Tip"), "Remove Pre-Authorized Tip"],
])("a tap opens %s", async (_what, line, title) => {
  add(line);
  await press(new RegExp(`^${line.NAME.replace("$", "\\$")}`));
  screen.getByText(title);
});

test("an item is sold at a typed price, and changed", async () => {
  change(updateShop({ taxRates: [{ ID: 1, NAME: "Tax", RATE: 10, IS_DEFAULT: 1, IS_INCLUSIVE: 0 }] }));
  add({ ...exampleLine(espresso), TYPE: "CUSTOM_PRODUCT" });
  await press(/^Espresso/);
  type("Product Price", "");
  await press("Update");
  screen.getByText("Price is required.");
  type("Product Price", "400");
  type("Quantity", "3");
  expect(screen.getByLabelText("Subtotal").props.value).toBe("$12.00");
  expect(screen.getByLabelText("Tax Amount").props.value).toBe("$1.20");
  await press("Update");
  expect(items()).toEqual(["3 Espresso 1320"]);
});

test("a ticket that another device deletes leaves its lines here, and says so; one deleted here is no news", async () => {
  const open = () => {
    const ticket = exampleTicket({ NAME: "Ada", ITEMS: [exampleLine(croissant)] });
    change(updateTicketData([ticket]));
    act(() => dispatch(openTicket(ticket)));
  };
  open();
  add(exampleLine(espresso));
  change(updateTicketData([]));
  await wait();
  screen.getByText("Ada Was Closed");
  expect(getState().cart.ticket).toBeNull();
  expect(items()).toHaveLength(2);
  await press("Continue");

  open();
  jest.mocked(request).mockImplementationOnce(async () => void dispatch(updateTicketData([]))); // the event comes first
  await press("Delete order");
  await press("Yes");
  expect(screen.queryByText("Ada Was Closed")).toBeNull();
  expect(items()).toEqual([]);
});

test("a ticket that another device merges into a second one goes on as that, and no question about it deletes both", async () => {
  const ada = exampleTicket({ NAME: "Ada", ITEMS: [exampleLine(croissant)] });
  const ben = { ...exampleTicket({ NAME: "Ben" }), ID: 2, UNIQUE_ID: "tick_2", ITEMS: [exampleLine(espresso)] };
  change(updateTicketData([ada, ben]));
  act(() => dispatch(openTicket(ada)));
  await press("Delete order");
  change(updateTicketData([{ ...ben, ITEMS: [...ben.ITEMS, ...ada.ITEMS] }]));
  await wait();
  screen.getByText("Ada Was Merged");
  await press("Continue");
  await press("Yes");
  expect(getState().cart).toMatchObject({ ticket: ben.UNIQUE_ID, items: [] });
});

test("a ticket that another device deletes while it is being paid leads back to the cart, with the cash", async () => {
  const ticket = exampleTicket({ NAME: "Ada", ITEMS: [exampleLine(croissant)] });
  change(updateTicketData([ticket]));
  await act(async () => {
    dispatch(openTicket(ticket));
    dispatch(updateCart(ticket.ITEMS));
    dispatch(prepareTicket(ticket));
    dispatch(splitByAmount(100));
    dispatch(updateSourceType("CASH"));
    dispatch(updateSourceContent(500));
    await dispatch(processSource());
  });
  change(updateTicketData([]));
  await wait();
  expect(systemAlert).toHaveBeenCalledWith(
    "Ada Was Closed",
    expect.stringContaining("give back what the customer has paid: $1.00 in cash"),
  );
  expect(getState()).toMatchObject({ ticket: { id: null, sources: [] }, cart: { ticket: null } });
  expect(items()).toHaveLength(1);
});

test("a merge on another device speaks of changes only where there are some, and not into a payment on its way", async () => {
  const [ada, ben] = ["Ada", "Ben"].map((NAME) => exampleTicket({ NAME, ITEMS: [exampleLine(croissant)] }));
  const merge = async () => {
    change(updateTicketData([{ ...ben!, ITEMS: [...ben!.ITEMS, ...ada!.ITEMS] }]));
    await wait();
  };
  const open = () => {
    change(updateTicketData([ada!, ben!]));
    act(() => dispatch(openTicket(ada!)));
  };
  open();
  await merge();
  screen.getByText("Another device has merged it into Ben.");
  await press("Continue");

  open();
  add(exampleLine(espresso));
  await merge();
  screen.getByText("Another device has merged it into Ben. What you have changed is there, too.");
  await press("Continue");

  open();
  act(() => {
    dispatch(prepareTicket(ada!));
    dispatch(updateCheckoutStep("PROCESSING"));
  });
  await merge();
  expect(screen.queryByText("Ada Was Merged")).toBeNull();
});

test("edit mode that is allowed late doesn't take the next guest's cart out of sight", async () => {
  change(updateShop({ settings: { PIN_PROTECT_EDIT_MODE: "1" } }));
  for (const orders of [true, false]) {
    let allow = (_isAllowed: boolean) => {};
    jest
      .mocked(request)
      .mockImplementation(async (path) =>
        path.startsWith("permissions") ? new Promise((resolve) => (allow = resolve as typeof allow)) : undefined,
      );
    await press("Edit Mode");
    type("Enter employee pin", "1234");
    await press("Submit");
    if (orders) add(exampleLine(espresso));
    allow(true);
    await wait();
    expect(getState().cart.edit).toBe(!orders);
    act(() => void dispatch(freeCart()));
  }
});

/*
 * Drives both layouts of the product dialog through the screen, as a cashier would, and checks the
 * cart in the store afterwards. Only the backend request and the system alert are mocked; pricing,
 * drafts and cart are the real ones. The shared cases run once for each layout, and those that
 * depend on one layout, or need just one, follow after them. Time is faked, so each step has to
 * let the timers run before the next looks at the screen.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { type ComponentRef, createRef } from "react";
import { Provider } from "react-redux";
import { request } from "@/backoffice/request";
import { systemAlert } from "@/platform/alert";
import { exampleEmployees } from "@/records/examples";
import { exampleMenu } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import type { Product } from "@/records/menu";
import type { Employee } from "@/records/shop";
import type { LineItem } from "@/records/tickets";
import { setupStore } from "@/store/setupStore";
import { resetCart } from "@/store/slices/cart";
import { updateMenu } from "@/store/slices/menu";
import { updateEmployee, updateShop } from "@/store/slices/shop";
import { SheetLayer } from "@/ui/dialogs/SheetLayer";
import EnhancedProductModal from "./EnhancedProductModal";
import ProductModal from "./ProductModal";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

const { espresso, pourOver, icedLatte, croissant, saladBar, omelette } = exampleProducts;
/**
 * The helpers read the cart from here while `renderDialog` passes its own `setupStore()` to the
 * provider, so the tests rely on both calls giving the same store.
 */
const { dispatch, getState } = setupStore();
const { ruleDiscounts: _, ...menu } = exampleMenu;

/**
 * The async variant also lets promises settle between timers, which the sale needs: it awaits the
 * answer to a confirmation before the line is added.
 */
const wait = (ms = 500) => act(() => jest.advanceTimersByTimeAsync(ms));
const press = async (name: string | RegExp, role: "button" | "checkbox" | "tab" = "button") => {
  // `getByRole` throws unless exactly one element matches, so each press also checks the label,
  // including the price in names such as "Add $3.25".
  fireEvent.press(screen.getByRole(role, { name }));
  await wait();
};
const choose = (name: string) => press(name, "checkbox");
/**
 * The dollar sign matters: the weight and discount sheets have a plain "Add" button, which must
 * not count as the product dialog.
 */
const isOpen = () => screen.queryByRole("button", { name: /^(Add|Update) \$/ }) !== null;
/**
 * Amounts are in cents, so one espresso at $3.25 reads "1 Espresso 325".
 */
const sold = () => getState().cart.items.map(({ NAME, QUANTITY, AMOUNT }) => `${QUANTITY} ${NAME} ${AMOUNT}`);

/**
 * Set anew by `renderDialog`, which therefore has to run before a test calls it.
 */
let open: (...args: Parameters<ComponentRef<typeof ProductModal>["open"]>) => Promise<void>;

const renderDialog = (Dialog: typeof ProductModal | typeof EnhancedProductModal) => {
  const dialog = createRef<ComponentRef<typeof ProductModal>>();
  render(
    <Provider store={setupStore()}>
      <SheetLayer>
        <Dialog ref={dialog as never} />
      </SheetLayer>
    </Provider>,
  );
  open = async (...args) => {
    act(() => dialog.current!.open(...args));
    await wait();
  };
};

// The store outlives a single test, so the cart and the settings are put back here; otherwise PIN
// protection switched on by one test would still hold in the next.
beforeEach(() => {
  jest.useFakeTimers();
  dispatch(resetCart());
  dispatch(updateMenu(menu));
  dispatch(updateShop({ settings: {} }));
});
afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
});

describe.each([
  ["below each other", ProductModal],
  ["in tabs", EnhancedProductModal],
])("the dialog with its groups %s", (_layout, Dialog) => {
  beforeEach(() => renderDialog(Dialog as typeof ProductModal));

  test("sells a product at one tap, unless the dialog is asked for or has to ask for something", async () => {
    await open(espresso);
    expect(isOpen()).toBe(false);
    await open(espresso, null, true);
    const add = screen.getByRole("button", { name: "Add $3.25" });
    fireEvent.press(add);
    // The second press is dropped because `isAdding` stays true until the next `open`. The two
    // espressos expected below are the one-tap sale and this one; a third would mean the guard had
    // failed.
    fireEvent.press(add); // while it slides out
    await wait();
    expect(sold()).toEqual(["1 Espresso 325", "1 Espresso 325"]);
    const oneTap: Product = { ...pourOver, ONE_CLICK: 1 };
    // One tap goes straight to `addToCart`, which finds a group without a choice and shows the
    // dialog instead. Pressing Add at $5.25 is then refused as well, until the beans bring it to
    // $7.25.
    await open(oneTap);
    await press("Add $5.25");
    expect(isOpen()).toBe(true);
    await choose("Panama Boquete");
    await press("Add $7.25");
    expect(isOpen()).toBe(false);
    expect(sold()).toEqual(["1 Espresso 325", "1 Espresso 325", "1 Pour Over 725"]);
  });

  test("sells nothing for $0.00 because a barcode was scanned into its price", async () => {
    const variable: Product = { ...espresso, VARIABLE: 1 };
    await open(variable, null, true);
    // Such a number makes the price field refuse, and `isComplete` then focuses it and stops the
    // sale. "450" is read as $4.50.
    fireEvent.changeText(screen.getByLabelText("Variable Price"), "036000291452");
    await press(/^Add \$/);
    expect([isOpen(), sold()]).toEqual([true, []]);
    fireEvent.changeText(screen.getByLabelText("Variable Price"), "450");
    await press("Add $4.50");
    expect(sold()).toEqual(["1 Espresso 450"]);
  });

  test("takes four digits as a quantity: none of a line removes it", async () => {
    await open(espresso, null, true);
    const type = (text: string) => fireEvent.changeText(screen.getByLabelText("Quantity"), text);
    // The first four digits stay, so 4006381333931 becomes 4006. In "2e" the letter is ignored,
    // which gives two at $3.25.
    type("4006381333931");
    expect(screen.getByLabelText("Quantity").props.value).toBe("4006");
    type("2e");
    await press("Add $6.50");
    const [line] = getState().cart.items;
    await open(espresso, line);
    // An empty field counts as 0, and `updateCart` takes a quantity of 0 as removal.
    type("");
    await press(/^Update/);
    expect(sold()).toEqual([]);
  });

  test("asks before it sells more than there is", async () => {
    await open({ ...croissant, INVENTORY: 0 });
    await press("Add $3.95");
    screen.getByText("Product Out of Stock");
    await press("No");
    expect(sold()).toEqual([]);
    // Works only because a "No" sets `isAdding` back to false; otherwise this press would do
    // nothing.
    await press("Add $3.95");
    await press("Yes");
    expect(sold()).toEqual(["1 Butter Croissant 395"]);
  });

  test("sells nothing by weight without its weight, new or changed", async () => {
    await open(saladBar);
    await press("Add $0.00");
    await choose("Price per Unit");
    fireEvent.changeText(screen.getByLabelText("Weight"), "2,5kg");
    await press("Add");
    screen.getByText("Enter a weight, such as 2.5.");
    fireEvent.changeText(screen.getByLabelText("Weight"), "2.5");
    await press("Add");
    // 2.5 units at $0.79 are $1.975, sold as $1.98.
    await press("Add $1.98");
    const [line] = getState().cart.items;
    expect(line!.SELECTIONS.map(({ OPTION_NAME }) => OPTION_NAME)).toContain("Item Weight 2.5 units @$0.79");
    await open(saladBar, line);
    // Tapping the chosen weight takes it off, and cancelling the question leaves the line without
    // one. The update is refused, so the cart keeps the old 198.
    await choose("Price per Unit (2.5 Units)");
    await press("Cancel");
    await press("Update $0.00");
    expect(isOpen()).toBe(true);
    expect(sold()).toEqual(["1 Salad Bar 198"]);
  });

  test("gives discounts with the PIN of somebody who may", async () => {
    dispatch(updateShop({ settings: { PIN_PROTECT_DISCOUNTS: "1" } }));
    await open(croissant);
    // The answer is queued before Submit is pressed, one for each PIN: a number is the employee
    // who may give discounts, null means nobody who may.
    const typePin = async (employee: number | null) => {
      jest.mocked(request).mockResolvedValueOnce(employee as never);
      fireEvent.changeText(screen.getByLabelText("Enter employee pin"), "1234");
      await press("Submit");
    };
    // The whole block runs once per layout, so calls from the earlier run are cleared before
    // `calls[0]` is read.
    const alert = jest.mocked(systemAlert).mockReset();
    await choose("Day-Old");
    await typePin(null);
    expect(alert.mock.calls[0]![0]).toBe("You do not have permission to give discounts.");
    await choose("Day-Old");
    await typePin(31);
    await press("Add Percent Discount");
    await typePin(32);
    fireEvent.changeText(screen.getByLabelText("Discount Amount"), "5.5");
    await press("Add");
    screen.getByText("Enter a whole percentage, such as 25.");
    await press("Cancel");
    await press("Add Dollar Discount");
    await typePin(32);
    // Digits fill up from the cents: "50" is $0.50, as the note below confirms.
    fireEvent.changeText(screen.getByLabelText("Discount Amount"), "50");
    await press("Add");
    await press("Add $1.72");
    const discounts = getState().cart.items[0]!.DISCOUNTS!;
    // The custom discount stands first although it was added last, and each keeps the employee
    // whose PIN allowed it.
    expect(discounts.map(({ NAME, NOTES, EMPLOYEE_ID }) => [NAME, NOTES, EMPLOYEE_ID])).toEqual([
      ["$ Custom Product Discount", "$0.50", 32],
      ["Day-Old", "", 31],
    ]);
  });

  test("gives no discount to whoever unlocks the register after the one whose PIN allowed it", async () => {
    const unlock = (employee: Employee | null) => act(() => void dispatch(updateEmployee(employee)));
    dispatch(updateShop({ settings: { PIN_PROTECT_DISCOUNTS: "1" } }));
    jest.mocked(request).mockResolvedValue(31 as never);
    const typePin = async () => {
      fireEvent.changeText(screen.getByLabelText("Enter employee pin"), "1234");
      await press("Submit");
    };
    unlock(exampleEmployees.barista);
    await open(croissant);
    await choose("Day-Old");
    await typePin();
    await press("Add Percent Discount");
    await typePin();
    screen.getByLabelText("Discount Amount");
    // Locking has to do two things: close the amount sheet that was opened with the first PIN, and
    // drop the Day-Old discount that carries employee 31. The price is then back at the full $3.95
    // for the cook.
    unlock(null);
    await wait();
    unlock(exampleEmployees.cook);
    expect(screen.queryByLabelText("Discount Amount")).toBeNull();
    await press("Add $3.95");
    expect(getState().cart.items[0]!.DISCOUNTS).toEqual([]);
    // Leaves no employee behind in the shared store for the tests that follow.
    unlock(null);
  });
});

test("a group that waits for an option shows with it; one below its minimum stops the sale", async () => {
  renderDialog(ProductModal);
  await open(icedLatte);
  expect(screen.queryByText("Foam Flavor")).toBeNull();
  await choose("Cold Foam");
  screen.getByText("Foam Flavor");
  await choose("Cold Foam");
  expect(screen.queryByText("Foam Flavor")).toBeNull();

  const [fillings] = omelette.CUSTOMIZATIONS;
  // With a minimum of 2, Cheddar alone isn't enough. The price is $13.45 both times, so only the
  // cart tells the refused press from the accepted one.
  const product: Product = { ...omelette, CUSTOMIZATIONS: [{ ...fillings!, MIN_SELECTIONS: 2 }] };
  await open(product);
  await choose("Cheddar");
  await press("Add $13.45");
  expect(sold()).toEqual([]);
  await choose("Spinach");
  await press("Add $13.45");
  expect(sold()).toEqual(["1 Three-Egg Omelette 1345"]);
});

test("tabs lead on to the next group that nobody has seen, also to one that the choice reveals", async () => {
  renderDialog(EnhancedProductModal as typeof ProductModal);
  await open(icedLatte);
  const current = () => screen.getByRole("tab", { selected: true });
  await choose("Large");
  expect(current()).toHaveTextContent("Milk");
  await press("Cold Foam", "tab");
  await choose("Cold Foam");
  expect(current()).toHaveTextContent("Foam Flavor");
  await press("Size", "tab");
  await choose("Small");
  // Milk, Cold Foam and Foam Flavor have all been shown by now, so this choice doesn't lead away
  // from Size.
  expect(current()).toHaveTextContent("Size");
});

test("a line whose product has left the menu keeps what it sold", async () => {
  renderDialog(ProductModal);
  await open(croissant);
  await press("Add $3.95");
  const [line] = getState().cart.items as [LineItem];
  // Stands in for a product that can't be found: it has no price and no groups, so whatever the
  // line sold has to come from the line itself.
  await open({ NAME: "Product Not Found", CUSTOMIZATIONS: [] }, line);
  screen.getByText("Product Not Found");
  fireEvent.changeText(screen.getByLabelText("Custom Notes"), "for Ada");
  await press("Update $3.95");
  expect(getState().cart.items).toEqual([{ ...line, NOTES: "for Ada" }]);
});

test("a line that another device has removed meanwhile stays away", async () => {
  renderDialog(ProductModal);
  await open(espresso);
  await open(espresso, getState().cart.items[0]);
  // Empties the cart behind the open dialog. The update must then neither bring the line back nor
  // keep the dialog open.
  act(() => void dispatch(resetCart()));
  await press(/^Update/);
  expect(sold()).toEqual([]);
  expect(isOpen()).toBe(false);
});

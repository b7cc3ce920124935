/*
 * Draws one category with four products, taps every tile and checks that only the orderable one is
 * reported.
 */
import { fireEvent, screen } from "@testing-library/react-native";
import { exampleProducts } from "@/records/examples/products";
import { draw } from "../../../tests/staffScreens";
import { KioskProducts } from "./KioskProducts";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

test("customers order neither what is kept off the kiosk, nor what is sold out, nor what its hours hide", async () => {
  const { latte, cortado, espresso, mocha } = exampleProducts;
  // The remainder wraps the week, so a Saturday, 6, is followed by 0. The product is thus never
  // available on the day the test runs.
  const tomorrow = { DAY: (new Date().getDay() + 1) % 7, START: 0, END: 1440 };
  const products = [
    { ...latte, KIOSK_ENABLED: 1 as const },
    { ...cortado, KIOSK_ENABLED: 1 as const, INVENTORY: 0 },
    { ...espresso, KIOSK_ENABLED: 0 as const },
    { ...mocha, KIOSK_ENABLED: 1 as const, AVAILABILITY: [tomorrow] },
  ];
  const choose = jest.fn();
  draw(<KioskProducts products={products} category={latte.CATEGORY_ID} search="" onPress={choose} />);
  for (const tile of screen.getAllByRole("button")) fireEvent.press(tile);
  // The sold-out tile may be tapped as well, but must not report its product.
  expect(choose.mock.calls.map(([{ NAME }]) => NAME)).toEqual([latte.NAME]);
  screen.getByText("Out of Stock");
  // Sold out is still shown, with a label; the other two are not drawn at all.
  for (const { NAME } of [espresso, mocha]) expect(screen.queryByText(NAME)).toBeNull();
});

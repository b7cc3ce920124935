import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { Provider } from "react-redux";
import { request } from "@/backoffice/request";
import { exampleMenu } from "@/records/examples/menu";
import { RESET_STORE } from "@/store/reducer";
import { setupStore } from "@/store/setupStore";
import { updateMenu } from "@/store/slices/menu";
import { updateShop } from "@/store/slices/shop";
import DiscountTiles from "./DiscountTiles";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));

const [first, second] = ["Neighbor 10%", "Staff 50%"];
const wait = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
const tap = (name: string) => fireEvent.press(screen.getByRole("button", { name }));

function draw(PIN_PROTECT_DISCOUNTS: string) {
  jest.useFakeTimers();
  const store = setupStore();
  store.dispatch({ type: RESET_STORE });
  store.dispatch(updateMenu(exampleMenu));
  store.dispatch(updateShop({ settings: { PIN_PROTECT_DISCOUNTS } }));
  render(
    <Provider store={store}>
      <DiscountTiles />
    </Provider>,
  );
  return () =>
    store
      .getState()
      .cart.discounts.map(({ NAME }) => NAME)
      .sort();
}

test("a discount that is tapped twice is given once, and later once more", async () => {
  const given = draw("0");
  await wait(500);
  tap(second);
  await wait(200);
  tap(second);
  expect(given()).toEqual([second]);
  await wait(1500);
  tap(second);
  expect(given()).toEqual([second, second]);
});

test("each accepted PIN gives the discount that it was typed for, also when the answers come late", async () => {
  const answers: ((employeeId: number) => void)[] = [];
  jest.mocked(request).mockImplementation(() => new Promise((resolve) => answers.push(resolve as never)));
  const given = draw("1");
  await wait(500);
  for (const name of [first, second]) {
    tap(name);
    await wait(300);
    fireEvent.changeText(screen.getByLabelText("Enter employee pin"), "1234");
    fireEvent.press(screen.getByRole("button", { name: "Submit" }));
    await wait(500);
  }
  for (const answer of answers) await act(async () => answer(7));
  expect(given()).toEqual([first, second]);
});

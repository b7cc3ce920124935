import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { Provider } from "react-redux";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, exampleTicket } from "@/records/examples/tickets";
import { addCartLine } from "@/store/actions/cart/cart";
import { freeCart, openTicket } from "@/store/actions/cart/cartTicket";
import { setupStore } from "@/store/setupStore";
import { updateTicketData } from "@/store/slices/tickets";
import ModalContainer from "@/ui/dialogs/ModalContainer";
import { SheetLayer } from "@/ui/dialogs/SheetLayer";
import RegisterActions from "./RegisterActions";
import RegisterTax from "./RegisterTax";

const ticket = exampleTicket({ NAME: "Ada" });
const store = setupStore();
const wait = () => act(() => jest.advanceTimersByTimeAsync(500));

beforeEach(() => {
  jest.useFakeTimers();
  globalThis.fetch = jest.fn(() => Promise.reject(new TypeError("Network request failed")));
  store.dispatch(updateTicketData([ticket]));
  store.dispatch(openTicket(ticket));
  render(
    <Provider store={store}>
      <SheetLayer>
        <RegisterActions />
        <RegisterTax amount={0} />
        <ModalContainer />
      </SheetLayer>
    </Provider>,
  );
});
afterEach(() => jest.useRealTimers());

test("without a line, a new order takes the place of a changed one, of which the cashier reads", async () => {
  act(() => void store.dispatch(addCartLine(exampleLine(exampleProducts.cookie))));
  fireEvent.press(screen.getByRole("button", { name: "Saved tickets" }));
  await wait();
  fireEvent.press(screen.getByRole("button", { name: "+ New Order" }));
  await wait();
  screen.getByText("Ada Isn't Saved Yet");
  const { cart, tickets } = store.getState();
  expect([cart.ticket, cart.items, tickets.data[0]!.ITEMS.length]).toEqual([null, [], ticket.ITEMS.length + 1]);
});

test("tax that could not be switched is that of the order which has left the cart", async () => {
  fireEvent.press(screen.getByRole("switch", { name: "Tax" }));
  act(() => store.dispatch(freeCart()));
  await wait();
  screen.getByText("Tax of Ada Not Changed");
});

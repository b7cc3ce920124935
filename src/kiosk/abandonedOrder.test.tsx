/*
 * Plays a kiosk order from the first tap and lets time go by to see when an idle one is ended.
 * Before each test an order is started through the screens, with a phone number and a Yes, and
 * gets one line in its cart. The tests then move the clock with pass and look at what is on the
 * screen, and at the store or the ticket request where the screen does not tell enough.
 */
import { NavigationContainer } from "@react-navigation/native";
import { act, fireEvent, screen } from "@testing-library/react-native";
import { generateTicket } from "@/backoffice/generateTicket";
import { examplePatrons } from "@/records/examples/customers";
import { exampleLine, exampleTicket } from "@/records/examples/tickets";
import { getContentContainer, setRunning } from "@/running";
import type { Store } from "@/store/setupStore";
import { updateKiosk } from "@/store/slices/kiosk";
import { Questions } from "@/ui/dialogs/Questions";
import { answer, draw, pass, press, submit } from "../../tests/staffScreens";
import KioskLayout from "./KioskLayout";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/backoffice/generateTicket", () => ({ generateTicket: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));
jest.mock("@/platform/launchScreen", () => ({ launchScreen: { hide() {} } }));

const regular = examplePatrons(1)[0]!;
let store: Store;

beforeEach(async () => {
  answer({ "terminal/patron": { ...regular, PATRON: regular } });
  store = draw(
    <>
      <NavigationContainer ref={(contentContainer) => setRunning({ contentContainer })}>
        <KioskLayout />
      </NavigationContainer>
      <Questions />
    </>,
  );
  await press("Start Order");
  await submit("We’ll text you when your order is ready", "2065550004");
  await press("Yes");
  // The line goes straight into the store, so no product dialog has to be walked through.
  act(() => void store.dispatch(updateKiosk({ cart: [exampleLine()] })));
});

test("an order whose customer has gone ends, but not that of one who still chooses", async () => {
  await pass(60_000);
  await press("Yes, Go On");
  // The answer starts the count anew: 59 s after it the order still stands, and 21 s more make 80
  // without a sign of life.
  await pass(59_000);
  screen.getByText(/^View Cart/);
  await pass(21_000);
  screen.getByText("Start Order");
  expect(store.getState().kiosk).toMatchObject({ name: null, phone: null, patron: null, cart: [] });
});

test("who types is there, though the screen feels no touch", async () => {
  await pass(50_000);
  // By the end 100 s have passed without a touch, but just 50 since this change of text.
  fireEvent.changeText(screen.getByPlaceholderText("Search"), "lat");
  await pass(50_000);
  screen.getByDisplayValue("lat");
  expect(screen.queryByText("Are you still there?")).toBeNull();
});

test("an order that is paid is made without a tip, and who has got theirs is thanked for a moment", async () => {
  // Jumps to a screen without the steps that lead there.
  const show = (name: string) => act(() => getContentContainer()!.reset({ index: 0, routes: [{ name }] } as never));
  jest.mocked(generateTicket).mockResolvedValue(exampleTicket());
  answer({ "stripe/payment/pi_1": { id: "pi_1", status: "requires_capture" } });
  act(() => void store.dispatch(updateKiosk({ payment: { id: "pi_1", amount: 514 } })));
  show("Tip");
  await press("Custom Tip Amount");
  // A tip of 6000 on a bill of 514 brings up the refusal, which is left open: it has to vanish
  // along with the order.
  await submit("Enter Amount", "6000");
  screen.getByText("Tip Larger Than the Bill");
  await pass(80_000);
  screen.getByText("Start Order");
  expect(screen.queryByText("Tip Larger Than the Bill")).toBeNull();
  // The payment of 514 still becomes a ticket, and the refused tip counts as 0.
  expect(jest.mocked(generateTicket).mock.lastCall![0]).toMatchObject({ SOURCES: [{ AMOUNT: 514, AMOUNT_TIP: 0 }] });

  show("Confirm");
  // The thanks still stand after 19 s and are gone after 20.
  await pass(19_000);
  screen.getByText("Order Confirmed!");
  await pass(1000);
  screen.getByText("Start Order");
});

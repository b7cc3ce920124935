/*
 * Tests the dialogs and the lifetime box through what is on the screen and what is sent. The
 * larger modals are drawn with a store and scripted answers from `answer`, and the requests are
 * read back with `sentTo`; the lifetime box and the rule dialog get mocked actions instead. Much
 * of it is about timing: a count that changes while it is being edited, a tap during a save, or a
 * reply that doesn't come. Dispatching to the store plays the part of another device.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { type ComponentRef, createRef, type Ref } from "react";
import { useSelector } from "react-redux";
import { systemAlert } from "@/platform/alert";
import { HOUR } from "@/records/common";
import type { Product } from "@/records/menu";
import { type InventoryExpiry, STOCK_LOG_TYPES } from "@/records/stock";
import type { RootState } from "@/store/reducer";
import type { WithActions } from "@/store/setupReduxConnection";
import { addConsumption, updateExpires } from "@/store/slices/inventory";
import { updateProductStock, updateProducts } from "@/store/slices/menu";
import { showAlert } from "@/ui/dialogs/alerts";
import { dayjs } from "@/values/dates";
import { answer, draw, noAnswer, pass, press, refuse, sentTo, submit } from "../../../tests/staffScreens";
import BulkModal from "./BulkModal";
import { ExpirationModal } from "./ExpirationModal";
import InventoryCard from "./InventoryCard";
import { LifetimeBox } from "./LifetimeBox";
import ProductsModal from "./ProductsModal";
import { RuleModal } from "./RuleModal";
import { offsetOfTime, timeOfOffset } from "./rules";

jest.mock("@/backoffice/request");
jest.mock("@/platform/alert");
jest.mock("@/ui/dialogs/alerts");

afterEach(() => {
  // The alert mock is shared by the tests in this file, so its calls are cleared for the next one.
  jest.mocked(showAlert).mockClear();
  // Takes back the spy that `liveAt` puts on `Date`; without it, a faked time zone would reach the
  // tests that follow.
  jest.restoreAllMocks();
});

/**
 * Counted by default, with a stock of 3; tests of uncounted products override `INVENTORY` with
 * null.
 */
const product = (ID: number, more: Partial<Product> = {}) => ({ ID, NAME: `P${ID}`, INVENTORY: 3, ...more }) as Product;
const type = (label: string, text: string) => fireEvent.changeText(screen.getByLabelText(label), text);
/**
 * Lets a test pass just the actions that it expects to be called; another one would fail as not
 * being a function.
 */
const withActions = (actions: object) => actions as WithActions["actions"];

test("a bulk edit sends neither an emptied row nor an unreadable one, and keeps its entries after a failure", async () => {
  const modal = createRef<ComponentRef<typeof BulkModal>>();
  const store = draw(<BulkModal ref={modal} />);
  answer({ "inventory/toggle": noAnswer });
  // The stock of -2 is what shows as "Sold out", and the single match proves that the two products
  // with 3 don't.
  act(() => void store.dispatch(updateProducts([product(31, { INVENTORY: -2 }), product(7), product(8)])));
  act(() => modal.current!.open());
  await pass();
  expect(screen.getAllByText("Sold out")).toHaveLength(1);
  type("P31", "12");
  type("P8", "");
  // Unreadable as a count, and it holds back the whole save: P31's 12 is valid and still isn't
  // sent.
  type("P7", "-1");
  await press("Save Changes");
  expect(sentTo("inventory/toggle")).toEqual([]);

  // With this row readable the save goes out. 0 is a real count and is sent, unlike P8's emptied
  // field, which is left out.
  type("P7", "0");
  // Pressed without waiting, so the request is still under way when 13 is typed.
  fireEvent.press(screen.getByText("Save Changes"));
  type("P31", "13"); // too late for this request, so it isn't taken
  await pass();
  const PRODUCTS = [
    { ID: "7", INVENTORY: 0 },
    { ID: "31", INVENTORY: 12 },
  ];
  expect(sentTo("inventory/toggle")).toEqual([{ PRODUCTS }]);
  expect(showAlert).toHaveBeenLastCalledWith("Changes Not Saved", expect.any(String));
  // After the failure the field holds what was sent, neither the late 13 nor the stored -2.
  expect(screen.getByLabelText("P31")).toHaveDisplayValue("12");
});

/**
 * Reads its product from the store, so a dispatched sale reaches the card as new props, as it
 * would on a screen. It draws nothing until there is a product.
 */
const Card = () => {
  const product = useSelector(({ menu }: RootState) => menu.products[0]);
  return product ? <InventoryCard product={product} /> : null;
};

test("a count stays as typed while the product is sold elsewhere, and is saved without what was sold since", async () => {
  const store = draw(<Card />);
  answer({});
  // A sale changes two things, the product's count and the log. The card needs the log entry to
  // tell a sale from a recount.
  const sell = (ID: number, QUANTITY: number, STOCK: number) => {
    const entry = { ID, INVENTORY_ID: 70, NAME: "P7", CATEGORY_NAME: "", DATE_EXPIRED: null, QUANTITY, STOCK };
    store.dispatch(updateProductStock(7, STOCK));
    store.dispatch(addConsumption({ ...entry, TYPE: STOCK_LOG_TYPES.SALE, DATE_CREATED: Date.now() }));
  };
  act(() => void store.dispatch(updateProducts([product(7, { INVENTORY: 30, INVENTORY_ID: 70 })])));
  // Sold before the typing, so these 4 must not be taken off the typed count.
  act(() => sell(1, -4, 26));
  await pass();
  const field = () => screen.getAllByLabelText("Current stock").at(-1)!;
  // Typed while the stock is 26; just what is sold from here on is subtracted.
  fireEvent.changeText(field(), "20");
  await pass();
  act(() => sell(2, -3, 23));
  expect(field()).toHaveDisplayValue("20");
  await press("Save Changes");
  // 20 typed less the 3 sold since gives 17. Sending 20 would put those 3 back into stock.
  expect(sentTo("inventory/product/7")).toEqual([expect.objectContaining({ QUANTITY: 17 })]);
  // Once the stored count equals what was saved, the field follows the store again.
  act(() => void store.dispatch(updateProductStock(7, 17)));
  expect(field()).toHaveDisplayValue("17");
});

test("a bulk edit goes on where it was left, but asks after an hour whether it is still meant", async () => {
  const modal = createRef<ComponentRef<typeof BulkModal>>();
  const store = draw(<BulkModal ref={modal} />);
  act(() => void store.dispatch(updateProducts([product(7)])));
  const reopen = async () => {
    act(() => modal.current!.open());
    await pass();
  };
  await reopen();
  type("P7", "12");
  // Closes the modal without saving, and the entry has to outlive that.
  await press("Back");
  await reopen();
  expect(screen.getByLabelText("P7")).toHaveDisplayValue("12");
  await press("Back");

  // Exactly one hour is already enough for the question.
  jest.setSystemTime(Date.now() + HOUR);
  await reopen();
  // The rows stay hidden until the question is answered, so old entries can't be saved unnoticed.
  expect(screen.queryByLabelText("P7")).toBeNull();
  // The buttons are the third argument of the mocked alert. Calling `onPress` by hand stands for
  // the user's tap.
  const [, , buttons] = jest.mocked(systemAlert).mock.lastCall!;
  act(() => buttons!.find(({ text }) => text === "Start Over")!.onPress!());
  await pass();
  // Starting over drops the 12 and shows the stored count.
  expect(screen.getByLabelText("P7")).toHaveDisplayValue("3");
});

test("switching counting on doesn't wipe the count that another device has given the product meanwhile", async () => {
  const modal = createRef<ComponentRef<typeof ProductsModal>>();
  const store = draw(<ProductsModal ref={modal} />);
  answer({});
  const uncounted = [12, 5].map((ID) => product(ID, { INVENTORY: null }));
  act(() => void store.dispatch(updateProducts([...uncounted, product(3)])));
  act(() => modal.current!.open());
  await pass();
  // P3 is tapped twice, off and on again, which leaves it switched on but still changed.
  for (const name of ["P12", "P5", "P3", "P3"]) await press(name, "switch");
  // Another device starts counting P5 at 20, after its tap here and before the save.
  act(() => void store.dispatch(updateProductStock(5, 20)));
  await press("Save Changes");
  // P5 is missing, as 0 would overwrite its 20. P12 starts at 0, and so does P3, because switching
  // it off and on restarts its count.
  expect(sentTo("inventory/toggle")).toEqual([{ PRODUCTS: [3, 12].map((ID) => ({ ID, INVENTORY: 0 })) }]);
});

test("a confirmed expiry is never sent again, and a failure ends the run", async () => {
  const modal = createRef<ExpirationModal>();
  // The index is the `ID` and the numbers are the quantities, so P1 has nothing left to expire.
  const expires = [2, 0, 1, 4, 5].map((QUANTITY, ID) => ({ ID, NAME: `P${ID}`, DATE_EXPIRED: null, QUANTITY }));
  const sent = () => expires.map(({ ID }) => sentTo(`inventory/expiry/${ID}`).length);
  draw(<ExpirationModal ref={modal} expires={expires} />);
  answer({ "inventory/expiry/3": noAnswer });
  // P2 is confirmed by itself first, so that the run has one to pass over.
  act(() => void modal.current!.confirm(expires[2]!));
  await act(async () => void modal.current!.confirmAll());
  await pass();
  // P0 is sent, P1 is skipped for its quantity of 0, P2 isn't repeated, and P3 gets no answer,
  // which ends the run before P4.
  expect(sent()).toEqual([1, 0, 1, 1, 0]);
  expect(showAlert).toHaveBeenCalledWith("No Answer", expect.stringContaining("may have been booked"));

  // The answers are replaced, so P3 goes through this time and the run reaches P4.
  answer({ "inventory/expiry/4": refuse("RECORD_NOT_FOUND") });
  await act(async () => void modal.current!.confirmAll());
  await pass();
  // Just P3 and P4 went up by one: the second run picks up at the one that failed and doesn't
  // repeat those confirmed before.
  expect(sent()).toEqual([1, 0, 1, 2, 1]);
  expect(showAlert).toHaveBeenLastCalledWith("Expiration Not Confirmed", "The back office refused it for P4.");
});

/**
 * Takes its list from the store, so that an expiry can vanish while the modal is open.
 */
const Expirations = ({ ref }: { ref: Ref<ExpirationModal> }) => (
  <ExpirationModal ref={ref} expires={useSelector(({ inventory }: RootState) => inventory.expires)} />
);

test("a second tap on an expiry doesn't confirm the next one, which has just taken its place", async () => {
  const modal = createRef<ExpirationModal>();
  const store = draw(<Expirations ref={modal} />);
  const expiry = (ID: number) => ({ ID, NAME: `P${ID}`, DATE_EXPIRED: 1, QUANTITY: 2 }) as InventoryExpiry;
  const tell = (...expires: InventoryExpiry[]) => act(() => void store.dispatch(updateExpires(expires)));
  tell(expiry(11), expiry(12));
  act(() => modal.current!.open());
  await pass();
  // P11 is gone, and P12 moves up to where its button was.
  tell(expiry(12));
  const tap = async () => {
    // Both taps land on the same point, as a finger tapping twice would.
    fireEvent.press(screen.getByRole("button", { name: "Confirm" }), { nativeEvent: { pageX: 900, pageY: 200 } });
    // Half a second passes after each tap, enough for the second one to be taken as meant.
    await pass(500);
  };
  await tap();
  // The first tap comes right after the list has moved and is swallowed; the next one, at the same
  // place, counts.
  expect(sentTo("inventory/expiry/12")).toHaveLength(0);
  await tap();
  expect(sentTo("inventory/expiry/12")).toHaveLength(1);
});

// One case for each unit: 4320 is 3 whole days, 3600 is 2.5 days and so falls to 60 hours, and 90
// is 1.5 hours and so stays in minutes.
test.each([
  [4320, "(days)", "3"],
  [3600, "(hours)", "60"],
  [90, "(minutes):", "90"],
])(
  "a lifetime of %i minutes stands in the field %s; emptied it is 0, unreadable it isn't sent",
  async (LIFETIME, unit, text) => {
    const saveLifetime = jest.fn(async () => {});
    draw(<LifetimeBox product={product(1, { LIFETIME })} actions={withActions({ saveLifetime })} />);
    const label = `Mark new quantity as expired after ${unit}`;
    expect(screen.getByLabelText(label)).toHaveDisplayValue(text);
    const unsaved = () => screen.queryByText(/^Not saved yet/) !== null;
    expect(unsaved()).toBe(false);
    // Three submissions but two calls: "soon" can't be read and is held back, the empty text sends
    // 0, and the original text sends the original minutes.
    for (const typed of ["soon", "", text]) await submit(label, typed);
    expect(saveLifetime.mock.calls).toEqual([
      [1, 0],
      [1, LIFETIME],
    ]);
    // Adding a digit makes another number, such as 31 days instead of 3, and typing alone doesn't
    // save it.
    fireEvent.changeText(screen.getByLabelText(label), `${text}1`);
    expect(unsaved()).toBe(true);
  },
);

// The lifetime passes through 0, 60, null and 300 as props, with no saving involved, to test which
// of these changes may replace the text.
test("a lifetime that is being typed stays when an earlier one is stored meanwhile, and goes when it is turned off", () => {
  const box = (LIFETIME: number | null) => <LifetimeBox product={product(1, { LIFETIME })} actions={withActions({})} />;
  render(box(0));
  const hours = "Mark new quantity as expired after (hours)";
  type(hours, "12");
  // 12 hours are 720 minutes, which differs from the former 0, so the text counts as typed and 60
  // doesn't replace it.
  screen.rerender(box(60));
  expect(screen.getByLabelText(hours)).toHaveDisplayValue("12");
  screen.rerender(box(null));
  expect(screen.getByLabelText(hours)).toHaveDisplayValue("");
  // The emptied field reads as 0, the same as the former null, so nothing counts as typed and 300
  // appears as 5 hours.
  screen.rerender(box(300));
  expect(screen.getByLabelText(hours)).toHaveDisplayValue("5");
});

/**
 * Follows the sign of `getTimezoneOffset`: minutes west of UTC are positive, those east of it
 * negative.
 */
const liveAt = (minutesWest: number) => jest.spyOn(Date.prototype, "getTimezoneOffset").mockReturnValue(minutesWest);

// The offset is the local hour moved to UTC and isn't wrapped into one day: 22 and 5 hours make 27
// hours, past the day's end, and 1 less 2 makes -1 hour, before its start.
test.each([
  [300, 6, 39_600_000],
  [300, 22, 97_200_000],
  [-120, 1, -3_600_000],
])("%i minutes west of UTC, a rule at %i o'clock has the time %i", (minutesWest, hour, offset) => {
  liveAt(minutesWest);
  const time = dayjs().startOf("day").valueOf() + hour * HOUR;
  // Checks both directions, since a rule's time has to come back unchanged after being stored and
  // read.
  expect([offsetOfTime(time), timeOfOffset(offset)]).toEqual([offset, time]);
});

test("a rule of 23:30 in winter keeps its day when it is saved in summer, and what was changed of it elsewhere", async () => {
  // Summer time, 4 hours west, while the rule below was stored at 5 hours west.
  liveAt(240);
  const modal = createRef<RuleModal>();
  const saveStockRule = jest.fn(async () => {});
  // 28.5 hours. Read at 4 hours west this is 0:30 on the next day, so working it out anew from the
  // clock time would lose the day.
  const OFFSET = (23.5 + 5) * HOUR;
  const rows = (QUANTITY: number) => [2, 4].map((DAY) => ({ ID: 9, INVENTORY_ID: 1, DAY, OFFSET, TYPE: 1, QUANTITY }));
  // Changes just the quantity, from 5 to 8, so the result shows which version each value came
  // from.
  const renewStockRule = async () => rows(8); // another manager has changed it since
  draw(<RuleModal ref={modal} product={product(1)} actions={withActions({ saveStockRule, renewStockRule })} />);
  act(() => modal.current!.open(rows(5)));
  await pass();
  // Takes Wednesday, 2, out of the days 2 and 4; the next tap appends Monday, 0.
  await press("Wed", "checkbox");
  await press("Mon", "checkbox");
  await press("Save Rule");
  // The days are the user's, the 8 is the other manager's, and the untouched time goes back as the
  // very offset that was stored.
  expect(saveStockRule).toHaveBeenCalledWith(1, 9, { DAYS: [4, 0], RESET: false, TIME: OFFSET, QUANTITY: 8 });
});

test("a rule takes no other day once it is being saved", async () => {
  const modal = createRef<RuleModal>();
  const rule = { ID: 9, INVENTORY_ID: 1, DAY: 2, OFFSET: 0, TYPE: 1, QUANTITY: 8 };
  // Stays unanswered, so the dialog is held in the first step of its save.
  const renewStockRule = () => new Promise(() => {});
  draw(<RuleModal ref={modal} product={product(1)} actions={withActions({ renewStockRule })} />);
  act(() => modal.current!.open([rule]));
  await pass();
  await press("Save Rule");
  await press("Mon", "checkbox");
  // Monday wasn't among the rule's days, so a checked box would mean that the late tap was taken,
  // though the save already has its values.
  expect(screen.getByRole("checkbox", { name: "Mon" })).not.toBeChecked();
});

/*
 * Tests a bank's card against a faked back office: which buttons wait for the checklists, how the
 * expected and missing deposit come out, and that a stale card overwrites no figures. Each test
 * sets the answers, draws the card, lets the loading pass and then looks at the screen or at what
 * was sent. The amounts are in cents, and the fixtures build on each other by spreading.
 */
import { fireEvent, screen } from "@testing-library/react-native";
import { Component } from "react";
import type { StoreBank } from "@/records/staff";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { alerts, answer, draw, noAnswer, pass, press, sentTo } from "../../../tests/staffScreens";
import { BankCard } from "./BankCard";

// Jest moves these mocks ahead of the imports, so the card's own modules get the fakes too.
jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

/**
 * Gives the bank a checklist to depend on, without which the card wouldn't load any runs.
 */
const DEPENDENCIES = [{ DEPENDEE: { ID: 2, UNIQUE_ID: "check_2" } }];
/**
 * An open bank with no drawers and no deposit. The cast is needed because only some of the fields
 * are filled in.
 */
const bank = {
  ...{ ID: 1, DATE_OPEN: 1, DATE_CLOSE: null, AMOUNT_DEPOSIT: null },
  ...{ TEMPLATE: { ID: 1, NAME: "", DEPENDENCIES }, cashDrawers: [], payins: [] },
} as StoreBank;

/**
 * The connection supplies the actions that the card loads and saves with. The visit stays 0, so
 * reloads come from the card's own buttons and dialogs.
 */
const Card = setupReduxConnection([])(
  class extends Component<WithActions> {
    override render = () => (
      <BankCard
        {...this.props}
        {...{ item: bank, runs: [], settings: {}, visit: 0 }}
        onBack={() => {}}
        onShowDrawer={() => {}}
        onShowChecklists={() => {}}
      />
    );
  },
);

test("a bank opens without its checklists; only its closing waits for them", async () => {
  const CHECKLISTS = "checklists/instances/recent";
  // The bank answers and the checklists don't, which has to leave the card usable.
  answer({ "storebanks/1": bank, [CHECKLISTS]: noAnswer });
  draw(<Card />);
  await pass();
  expect(screen.getByText("Cash Flow")).toBeTruthy();
  expect(screen.getByRole("button", { name: "Close Bank" })).toBeDisabled();
  // An answer without runs is still an answer: nothing is left to complete, so the bank may be
  // closed.
  answer({ "storebanks/1": bank, [CHECKLISTS]: [] });
  await press("Try Again");
  expect(screen.getByRole("button", { name: "Close Bank" })).toBeEnabled();
});

const drawer = { ID: 5, DEVICE_NAME: "Front", DATE_OPEN: null, DATE_CLOSE: null };
const closed = { ...bank, DATE_CLOSE: 2 };

/**
 * Still open: 260.00 is expected in it, of which 200.00 is the starting cash.
 */
const till = { ...drawer, DATE_OPEN: 1, AMOUNT_OPEN: 20_000, AMOUNT_EXPECTED: 26_000, AMOUNT_CLOSE: null };
/**
 * Counted at 260.00, with 150.00 left in the drawer, so 110.00 goes to the bank.
 */
const counted = { ...till, ID: 6, DATE_CLOSE: 3, AMOUNT_CLOSE: 26_000, CASH_REMAINING: 15_000 };

// The open drawer adds 260.00 - 200.00 = 60.00 and the counted one 260.00 - 150.00 = 110.00,
// together 170.00.
test("while the drawers of a closed bank are counted, those still open keep their starting cash", async () => {
  answer({ "storebanks/1": { ...closed, cashDrawers: [{ ...till, CASH_REMAINING: null }, counted] } });
  draw(<Card />);
  await pass();
  fireEvent.press(screen.getByText("Expected Deposit Amount"));
  expect(screen.getByText("$170.00")).toBeTruthy();
});

// The counted drawer brings 110.00 and the bank paid out 7.00, so 103.00 is due. A deposit of
// 100.00 is 3.00 short.
test("a deposit that lacks what the bank itself has paid out is short by nothing more", async () => {
  const payins = [{ ID: 1, AMOUNT: -700, DATE_SENT: 2 }];
  answer({ "storebanks/1": { ...closed, AMOUNT_DEPOSIT: 10_000, payins, cashDrawers: [counted] } });
  draw(<Card />);
  await pass();
  expect(screen.getByText("-$3.00")).toBeTruthy();
});

// A case gives the button, its field, the bank as drawn, the answers that differ by the time of
// submitting, and the path that must not be sent to.
test.each([
  [
    "Open Front",
    "Enter Amount",
    { ...bank, cashDrawers: [drawer] },
    { "cashboxManagement/cash_drawers/5": { CASHBOX: { ...drawer, DATE_OPEN: 3 } } },
    "cashbox/v2/open/5",
  ],
  [
    "Enter Deposit",
    "Enter Deposit Amount",
    closed,
    { "storebanks/1": { ...closed, AMOUNT_DEPOSIT: 900 } },
    "storebanks/v2/deposit/1",
  ],
])("%s replaces no count that another register has made meanwhile", async (button, field, shown, now, path) => {
  answer({ "storebanks/1": shown });
  draw(<Card />);
  await pass();
  await press(button);
  fireEvent.changeText(screen.getByLabelText(field), "500");
  // Spread last, so that the newer answers win over the bank that the card was drawn from.
  answer({ "storebanks/1": shown, ...now });
  await press("Submit");
  expect([sentTo(path), alerts()]).toEqual([[], [expect.stringMatching(/already/)]]);
});

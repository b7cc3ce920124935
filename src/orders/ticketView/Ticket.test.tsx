/*
 * Draws the whole ticket view over mocked back office calls and works it as staff would, by
 * pressing buttons and typing PINs. Dispatches to the store stand for what happens meanwhile, such
 * as another register's change or another employee at this one. Most tests turn on timing: a
 * ticket changes, or a reply gets lost, between two presses. What counts is then read from the
 * screen, the alerts and the requests that were sent.
 */
import { act, screen } from "@testing-library/react-native";
import { askTickets, fetchTicket, sendTicket } from "@/backoffice/tickets";
import { exampleEmployees } from "@/records/examples";
import { exampleLine, examplePaidTicket, exampleTicket } from "@/records/examples/tickets";
import { updateEmployee, updateShop } from "@/store/slices/shop";
import { changeLists, putTicket, updateTicketData } from "@/store/slices/tickets";
import { alerts, answer, draw, noAnswer, press, sentTo, submit } from "../../../tests/staffScreens";
import { Ticket } from "./Ticket";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
// By default fetchTicket finds nothing, so a look-up brings no newer record. A test that needs one
// sets its own answer.
jest.mock("@/backoffice/tickets", () => ({
  askTickets: jest.fn(),
  fetchTicket: jest.fn(async () => null),
  sendTicket: jest.fn(),
}));
jest.mock("@/backoffice/cash", () => ({ fetchOpenDrawers: async () => [] }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

test.each([
  ["Refund", "Custom Refund"],
  ["Void", "Void Ticket"],
])("%s takes the PIN of who may give money back, and ends when the register changes hands", async (name, opened) => {
  const { dispatch } = draw(<Ticket ticket={examplePaidTicket()} />);
  const unlock = (employee: keyof typeof exampleEmployees) =>
    act(() => void dispatch(updateEmployee({ ...exampleEmployees[employee] })));
  act(() => void dispatch(updateShop({ settings: { PIN_PROTECT_REFUNDS: "1" } })));
  unlock("manager");
  // First a refusal, then a permission. Number(false) is 0 and Number(true) is 1, so what the
  // button opens must be missing after the first PIN and there after the second.
  for (const isPermitted of [false, true]) {
    answer({ "permissions/employee/checkadmin": isPermitted });
    await press(name);
    await submit("Enter employee pin", "1234");
    expect(screen.queryAllByText(opened)).toHaveLength(Number(isPermitted));
  }
  // Exactly one alert: the refused try gives it, and the permitted one must add none.
  expect(alerts()).toEqual(["You do not have permission to give refunds."]);
  expect(sentTo("permissions/employee/checkadmin")[1]).toEqual({
    PIN: "1234",
    PERMISSIONS: ["REFUNDS_FULL", "SALES_FULL"],
  });
  // For a refund this rests on UntilLock, which Ticket draws only while it holds a PIN. That is
  // why the setting that asks for one is switched on above.
  unlock("cook");
  expect(screen.queryByText(opened)).toBeNull();
});

test("an open order shows, with its total, what is added to it meanwhile: by another register, or in the cart here", () => {
  const ticket = exampleTicket();
  const { dispatch } = draw(<Ticket ticket={ticket} />);
  const ITEMS = [...ticket.ITEMS, exampleLine()];
  act(() => void dispatch(putTicket(exampleTicket({ ...ticket, ITEMS, PAYMENT_INTENT: undefined }))));
  // Lines of $5.14 each: two make $10.28, and the third, added in the cart below, makes $15.42.
  // The total stands in two places on the page, and both have to follow.
  expect(screen.getAllByText("$10.28")).toHaveLength(2);
  act(() => void dispatch(changeLists(ticket.UNIQUE_ID, { ITEMS: [...ITEMS, exampleLine()], DISCOUNTS: [] })));
  expect(screen.getAllByText("$15.42")).toHaveLength(2);
  expect(screen.getAllByText("Latte")).toHaveLength(3);
});

test("an order that is paid and made elsewhere stays paid on its page", () => {
  const ticket = exampleTicket();
  const { dispatch } = draw(<Ticket ticket={ticket} />);
  act(() => void dispatch(putTicket(examplePaidTicket({ ...ticket }))));
  // Empties the open tickets. The view has to remember the paid record it last saw among them;
  // otherwise it would fall back to the unpaid one it was given and offer "Pay off" again.
  act(() => void dispatch(updateTicketData([])));
  expect(screen.queryByRole("button", { name: /^Pay off/ })).toBeNull();
});

test("what is added while somebody completes an order isn't completed with it", async () => {
  // With DATE_STARTED set, the step that is due is "Complete" and not "Start".
  const ticket = exampleTicket({ DATE_STARTED: 1 });
  const { dispatch } = draw(<Ticket ticket={ticket} />);
  await press("Complete");
  // Comes in while the question is open, when StatusSection has already settled which ticket it
  // will send.
  act(() => void dispatch(putTicket({ ...ticket, ITEMS: [...ticket.ITEMS, exampleLine()] })));
  await press("Yes");
  // The third argument holds the lines to complete: the one that was there at the press, without
  // the late one.
  expect(jest.mocked(askTickets).mock.lastCall?.[2]).toEqual({ ITEMS: [ticket.ITEMS[0]!.ID] });
});

test("nobody is to collect at the door what has been paid", () => {
  for (const [ticket, shown] of [
    [exampleTicket(), 1],
    [examplePaidTicket(), 0],
  ] as const) {
    // PAY_AT_DOOR stays 1 in both rounds, so the payment alone makes the difference.
    draw(<Ticket ticket={{ ...ticket, PAY_AT_DOOR: 1 }} />);
    expect(screen.queryAllByText("Pay at door")).toHaveLength(shown);
    screen.unmount();
  }
});

test("a payment is cancelled in the name of who allowed it", async () => {
  const paid = examplePaidTicket();
  // Paid but not captured, which turns the button from "Refund" into "Cancel Payment".
  const ticket = { ...paid, PAYMENT_INTENT: { ...paid.PAYMENT_INTENT, DATE_CAPTURED: null } };
  const { dispatch } = draw(<Ticket ticket={ticket} />);
  act(() => void dispatch(updateShop({ settings: { PIN_PROTECT_REFUNDS: "1" }, employee: exampleEmployees.barista })));
  answer({ "permissions/employee/checkadmin": true });
  await press("Cancel Payment");
  await submit("Enter employee pin", exampleEmployees.manager.PIN);
  await press("Yes");
  // The barista is at the register, but the manager's PIN was typed, and that is the one the
  // request must carry.
  expect(sentTo(`tickets/${ticket.ID}/refund/custom`)).toMatchObject([{ EMPLOYEE_PIN: exampleEmployees.manager.PIN }]);
});

test("a refund that nobody can confirm tells its cash on the next try, also after a way back", async () => {
  const ticket = examplePaidTicket();
  const [line, payment] = [ticket.ITEMS[0]!, ticket.PAYMENT_INTENT.PAYMENTS[0]!];
  const read = jest.mocked(fetchTicket).mockResolvedValue(ticket);
  answer({
    [`tickets/${ticket.ID}/refund`]: () => {
      // From the refund on, the look-up gets no answer either, so nothing can tell whether the
      // money went back.
      read.mockImplementation(noAnswer);
      return noAnswer();
    },
  });
  draw(<Ticket ticket={ticket} />);
  const refund = async () => {
    await press("Refund");
    await press(/Latte/, "checkbox");
    await press("Refund $5.14");
    await press("Done");
  };
  await refund();
  screen.getByText("Refund Not Confirmed");
  await press("Continue");
  // This takes RefundCard off the screen, so what is known of the first try must outlive it.
  await press("Back");
  const AMOUNT_REFUNDED = line.TOTAL;
  // Now the look-up shows that the first try did go through: the line and its payment both carry
  // the $5.14. Nothing is left to refund on this record, so the second try has to run on the
  // ticket as it was, and still name the cash to hand out.
  read.mockResolvedValue({
    ...ticket,
    ITEMS: [{ ...line, AMOUNT_REFUNDED, DATE_REFUNDED: 1 }],
    PAYMENT_INTENT: {
      ...ticket.PAYMENT_INTENT,
      AMOUNT_REFUNDED,
      PAYMENTS: [{ ...payment, AMOUNT_REFUNDED }],
      REFUNDS: [{ ID: 1, AMOUNT: AMOUNT_REFUNDED, EMPLOYEE_NAME: null, DATE_CREATED: 1, NOTES: null }],
    },
  });
  await refund();
  screen.getByText("$5.14 Cash Refund");
  screen.getByText(new RegExp(`Their order was #${ticket.TICKET_NUMBER}\\.$`)); // another customer may be served by now
});

test("a saved order for later goes to the kitchen before anybody starts it", async () => {
  draw(<Ticket ticket={exampleTicket({ UNIQUE_ID: "tick_1", DATE_SENT: null, DATE_SCHEDULED: Date.now() })} />);
  expect(screen.queryByRole("button", { name: /^Start/ })).toBeNull();
  await press("Send");
  await press("Yes");
  expect(sendTicket).toHaveBeenCalledWith("tick_1");
  // The sent ticket moves on to its next step without being loaded again, since the view marks
  // DATE_SENT itself.
  screen.getByRole("button", { name: /^Start/ });
});

import { act, fireEvent, screen } from "@testing-library/react-native";
import { type ComponentRef, createRef } from "react";
import { fetchTicketDiscount } from "@/pricing/lines";
import { exampleTicket } from "@/records/examples/tickets";
import type { TicketRecord } from "@/records/tickets";
import { updateSocketConnected } from "@/store/slices/hardware";
import { updateTicketData } from "@/store/slices/tickets";
import { answer, draw, pass, press, sentTo } from "../../../tests/staffScreens";
import MergeTicketModal from "./MergeTicketModal";
import { SplitTicket } from "./SplitTicket";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

const named = (NAME: string, more: Partial<TicketRecord> = {}) => {
  const ticket = exampleTicket({ NAME, UNIQUE_ID: `tick_${NAME}`, FROM_CHECKOUT: 0, ...more });
  return { ...ticket, PAYMENT_INTENT: { ...ticket.PAYMENT_INTENT, DATE_PAYED: null, ...more.PAYMENT_INTENT } };
};
const discount = {
  ...fetchTicketDiscount({ discount: { ID: 5, TYPE: 0, CONTENT: 200 } }),
  ID: 1,
  AMOUNT_ADJUSTED: 200,
};
const { PAYMENT_INTENT } = exampleTicket();

test("a line's discount says how often it was given", () => {
  const [line] = exampleTicket().ITEMS;
  const DISCOUNTS = [{ ...discount, NAME: "Staff", QUANTITY: 2, IS_TICKET_DISCOUNT: 0 as const }];
  draw(<SplitTicket title="Ticket 1" ticket={named("Ada", { ITEMS: [{ ...line!, DISCOUNTS }] })} />);
  screen.getByText("Staff x2");
});

test.each<[string, Partial<TicketRecord>, RegExp | null]>([
  ["nothing", {}, null],
  ["discounts", { DISCOUNTS: [discount] }, /discounts of \$2\.00/],
  ["a held card", { PAYMENT_INTENT: { ...PAYMENT_INTENT, PRE_AUTHORIZATION_ID: "pm_1" } }, /held card/],
])("a merge that drops %s of the joined order says so before", async (_, more, warning) => {
  const modal = createRef<ComponentRef<typeof MergeTicketModal>>();
  answer({});
  const { dispatch } = draw(<MergeTicketModal ref={modal} source="tick_Ada" onClose={() => {}} />);
  act(() => void dispatch(updateSocketConnected(true)));
  act(() => void dispatch(updateTicketData([named("Ada", { ID: 1, ...more }), named("Ben", { ID: 2 })])));
  act(() => modal.current?.open());
  await pass();
  fireEvent.press(screen.getByText(/Ben/));
  await pass();
  await press("Merge Ticket");
  if (warning) {
    screen.getByText(warning);
    expect(sentTo("tickets/tick_Ben/merge")).toEqual([]);
    await press("Yes");
  }
  expect(sentTo("tickets/tick_Ben/merge")).toHaveLength(1);
});

test.each([
  ["goes on with the joined order", false, "tick_Ben"],
  ["is left alone by an answer that comes once the dialog is closed", true, null],
])("the cart %s", async (_, isLeft, edited) => {
  const modal = createRef<ComponentRef<typeof MergeTicketModal>>();
  let release = () => {};
  const reply = new Promise((resolve) => {
    release = () => resolve(named("Ben", { ID: 2 }));
  });
  answer({ "tickets/tick_Ben/merge": () => reply });
  const { dispatch, getState } = draw(<MergeTicketModal ref={modal} source="tick_Ada" onClose={() => {}} />);
  act(() => void dispatch(updateSocketConnected(true)));
  act(() => void dispatch(updateTicketData([named("Ada", { ID: 1 }), named("Ben", { ID: 2 })])));
  act(() => modal.current?.open());
  await pass();
  fireEvent.press(screen.getByText(/Ben/));
  await pass();
  await press("Merge Ticket");
  if (isLeft) await press("Back");
  release();
  await pass();
  expect(getState().cart.ticket).toBe(edited);
});

import { act, screen } from "@testing-library/react-native";
import { type ComponentRef, createRef } from "react";
import type { OfflineTicket } from "@/records/checkout";
import { exampleLine } from "@/records/examples/tickets";
import { updateOffline } from "@/store/slices/offline";
import { draw, pass, press } from "../../../tests/staffScreens";
import OfflineTicketModal from "./OfflineTicketModal";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));

test("a sale that was paid leaves the queue only after a question that tells how it was paid", async () => {
  const modal = createRef<ComponentRef<typeof OfflineTicketModal>>();
  const { dispatch, getState } = draw(<OfflineTicketModal ref={modal} isBeingSent={false} />);
  const SOURCES = [
    { TYPE: "CASH", AMOUNT: 300, CONTENT: 500 },
    { TYPE: "OFFLINE_CARD", AMOUNT: 214, CONTENT: "card_1" },
  ];
  const sale = { UNIQUE_ID: "tick_1", NAME: "Ada", ITEMS: [exampleLine()], SOURCES } as OfflineTicket;
  act(() => void dispatch(updateOffline({ tickets: [sale] })));
  act(() => modal.current?.open(sale));
  await pass();
  await press("Remove");
  screen.getByText(/paid: \$3\.00 in cash\. The card has not been charged \$2\.14 yet/); // nobody gives that back
  await press("No");
  expect(getState().offline.tickets).toHaveLength(1);
  await press("Remove");
  await press("Yes");
  expect(getState().offline.tickets).toEqual([]);
});

test("nobody is told to give back what a card has paid, or the money of a sale that has been sent meanwhile", async () => {
  const modal = createRef<ComponentRef<typeof OfflineTicketModal>>();
  const { dispatch } = draw(<OfflineTicketModal ref={modal} isBeingSent={false} />);
  const SOURCES = [
    { TYPE: "CASH", AMOUNT: 300, CONTENT: 500 },
    { TYPE: "CARD_NOT_PRESENT", AMOUNT: 214, CONTENT: "pi_1", INTENT: { id: "pi_1" } },
  ];
  const sale = { UNIQUE_ID: "tick_1", NAME: "Ada", ITEMS: [exampleLine()], SOURCES } as OfflineTicket;
  act(() => void dispatch(updateOffline({ tickets: [sale] })));
  act(() => modal.current?.open(sale));
  await pass();
  await press("Remove");
  screen.getByText(/its card payment is cancelled: give back \$3\.00 in cash, or charge the order again\.$/);
  await press("No");
  act(() => void dispatch(updateOffline({ tickets: [] })));
  await press("Remove");
  expect(screen.queryByText(/never reaches/)).toBeNull();
});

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

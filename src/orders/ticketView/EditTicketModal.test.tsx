import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { createRef } from "react";
import { Provider } from "react-redux";
import { exampleMenu } from "@/records/examples/menu";
import { exampleTicket } from "@/records/examples/tickets";
import type { TicketRecord } from "@/records/tickets";
import { setupStore } from "@/store/setupStore";
import { SheetLayer } from "@/ui/dialogs/SheetLayer";
import { EditTicketModal } from "./EditTicketModal";

test("what is typed stays when another device changes the ticket meanwhile, and no number gets lost", async () => {
  const dialog = createRef<EditTicketModal>();
  const ticket = exampleTicket({ NAME: "Ada", PHONE: "15555550100" }); // from the web shop, which took any number
  const changed = { ...ticket, NOTES: "No sugar" };
  const editTicket = jest.fn(async () => changed);
  const store = setupStore();
  const actions = { editTicket, fetchCurrentTicket: async () => changed } as never;
  const draw = (ticket: TicketRecord) => (
    <Provider store={store}>
      <SheetLayer>
        <EditTicketModal
          ref={dialog}
          ticket={ticket}
          actions={actions}
          orderTypes={exampleMenu.orderTypes}
          onChange={() => {}}
          refresh={() => {}}
        />
      </SheetLayer>
    </Provider>
  );
  const { rerender } = render(draw(ticket));
  act(() => dialog.current!.open());
  fireEvent.changeText(screen.getByDisplayValue("Ada"), "Ben");
  rerender(draw(changed));
  expect(screen.getByDisplayValue("Ben")).toBeTruthy();
  await act(async () => void fireEvent.press(screen.getByText("Save")));
  const saved = { NAME: "Ben", NOTES: "No sugar", PHONE: "15555550100" };
  expect(editTicket).toHaveBeenCalledWith(changed, expect.objectContaining(saved));

  act(() => dialog.current!.open());
  fireEvent.changeText(screen.getByPlaceholderText("Enter Phone (optional)"), "206555");
  await act(async () => void fireEvent.press(screen.getByText("Save")));
  await screen.findByText("Please enter a valid phone");
  expect(editTicket).toHaveBeenCalledTimes(1);
});

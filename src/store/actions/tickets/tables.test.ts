import { setRunning } from "@/running";
import { type SavedState, setupStore } from "@/store/setupStore";
import { fetchTableCheck } from "./tables";

test("a table's check is the open one, with its tickets as far as they are open", () => {
  jest.spyOn(console, "log").mockImplementation(() => {}); // the first two checks have no open ticket
  setRunning({ store: null });
  const open = { TABLE_ID: 5, TICKET_ID: 9, TICKETS: [], DATE_CLOSED: null, DATE_VOIDED: null };
  const checks = [
    { ...open, ID: 1, DATE_CLOSED: 4 },
    { ...open, ID: 2, DATE_VOIDED: 4 },
    { ...open, ID: 3, TICKET_ID: 8, TICKETS: [{ ID: 8 }, { ID: 9 }] },
  ];
  const ticket = { ID: 8, NAME: "Ada" };
  const { dispatch } = setupStore({ table: { checks }, tickets: { data: [ticket] } } as unknown as SavedState);
  expect(dispatch(fetchTableCheck({ ID: 5 }))).toEqual({ ...checks[2], TICKET: ticket, TICKETS: [ticket, { ID: 9 }] });
  expect(dispatch(fetchTableCheck({ ID: 6 }))).toBeNull();
});

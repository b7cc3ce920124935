import { resetOrders } from "@/backoffice/delivery";
import { fetchEmployeeByPin } from "@/backoffice/employees";
import { officeTime } from "@/backoffice/officeTime";
import { systemAlert } from "@/platform/alert";
import { type DriverRun, isDeliveryOrder } from "@/records/delivery";
import type { TicketRecord } from "@/records/tickets";
import { changeDeliveries } from "@/store/changeDeliveries";
import { change, hasId, wholeNumber } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";
import { addDeliveryRun, updateDeliveryRuns } from "@/store/slices/delivery";
import { changeTicketData, updateOrder } from "@/store/slices/tickets";

/** A driver leaves, and the tickets of the run learn it. */
export const startDeliveryRun =
  (run: DriverRun): Thunk =>
  (dispatch) => {
    dispatch(addDeliveryRun(run));
    const isOnRun = ({ ID }: TicketRecord) => run.TICKETS.some(hasId(ID));
    dispatch(changeTicketData((tickets) => changeDeliveries(tickets, isOnRun, { DELIVERY_RUN_ID: run.ID })));
  };

/** How far a delivery has come: on its ticket, and in the run that holds a copy of it. */
export const markDelivery =
  (ticketId: number | string, field: "DATE_STARTED" | "DATE_ARRIVED" | "DATE_DELIVERED"): Thunk =>
  (dispatch, getState) => {
    const { shop, tickets, delivery } = getState();
    const now = officeTime();
    if (shop.settings.TICKET_SYSTEM_BETA !== "1") {
      const date = field === "DATE_STARTED" ? "DATE_DELIVERY_STARTED" : field;
      dispatch(updateOrder(ticketId, { [date]: now }));
      return;
    }
    const isIt = hasId(wholeNumber(ticketId));
    const mark = (held: TicketRecord[]) => changeDeliveries(held, isIt, { [field]: now });
    const run = tickets.data.find(isIt)?.DELIVERY?.DELIVERY_RUN_ID;
    dispatch(changeTicketData(mark));
    if (field === "DATE_STARTED" || run == null) return;
    const markRun = (held: DriverRun) => ({ ...held, TICKETS: mark(held.TICKETS) });
    dispatch(updateDeliveryRuns(change(delivery.runs, hasId(run), markRun)));
  };

/** Who stops driving leaves their open orders to the others. Never fails: it tells what became of them. */
export const takeBackOrders =
  (pin: string): Thunk<Promise<void>> =>
  async (_, getState) => {
    const known = () => getState().management.employees.find(({ PIN }) => String(PIN) === pin);
    const driver = await fetchEmployeeByPin(pin).then(({ employee }) => employee, known);
    const isLeft = ({ DELIVERY, DATE_VOIDED }: TicketRecord) =>
      !DATE_VOIDED && DELIVERY?.EMPLOYEE_ID === driver?.ID && !DELIVERY?.DATE_DELIVERED;
    const left = driver ? getState().tickets.data.filter(isDeliveryOrder).filter(isLeft) : [];
    if (!left.length) return;
    const names = left.map(({ TICKET_NUMBER, NAME }) => `#${TICKET_NUMBER} ${NAME}`).join(", ");
    await resetOrders(left.map(({ DELIVERY }) => DELIVERY.ID)).then(
      () => systemAlert("Orders to Assign", `${driver!.FULL_NAME} still had ${names}. They are unassigned again.`),
      () => systemAlert("Orders to Assign", `${driver!.FULL_NAME} still has ${names}. Please un-assign them.`),
    );
  };

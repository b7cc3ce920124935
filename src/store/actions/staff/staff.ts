import type { Timesheet } from "@/records/staff";
import { change, hasId } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";
import { setActiveDrivers } from "@/store/slices/delivery";
import { type ManagementState, storeManagement, updateTimesheets } from "@/store/slices/management";

/** Takes in the staff's records, and with them who is on shift as a driver. */
export const updateManagement =
  (management: Partial<ManagementState> & Pick<ManagementState, "timesheets">): Thunk =>
  (dispatch) => {
    dispatch(setActiveDrivers(management.timesheets.filter((card) => card.DELIVERY && isOpen(card))));
    dispatch(storeManagement(management));
  };

/** A driver's shift begins: the time card joins the drivers, and is marked as a driver's among all cards. */
export const addActiveDriver =
  (card: Timesheet): Thunk =>
  (dispatch, getState) => {
    const { delivery, management } = getState();
    if (delivery.activeDrivers.some(hasId(card.ID))) return;
    const marked = findDriversCard(management.timesheets, card);
    if (marked) {
      dispatch(updateTimesheets(change(management.timesheets, (held) => held === marked, { DELIVERY: 1 })));
    }
    dispatch(setActiveDrivers([...delivery.activeDrivers, card]));
  };

/** The event names the card or, without an `EMPLOYEE_ID`, the employee by its `ID`: one can equal a colleague's other. */
function findDriversCard(cards: Timesheet[], { ID, EMPLOYEE_ID }: Pick<Timesheet, "ID"> & Partial<Timesheet>) {
  const employee = EMPLOYEE_ID ?? ID;
  const own = cards.filter((card) => card.EMPLOYEE_ID === employee);
  return (EMPLOYEE_ID != null && own.find(hasId(ID))) || own.find(isOpen);
}

const isOpen = (card: Timesheet) => card.DATE_END == null;

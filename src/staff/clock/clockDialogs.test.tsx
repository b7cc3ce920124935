import { NavigationContainer } from "@react-navigation/native";
import { act, fireEvent, screen } from "@testing-library/react-native";
import { createRef } from "react";
import { request } from "@/backoffice/request";
import { HOUR } from "@/records/common";
import { exampleEmployees } from "@/records/examples";
import type { LocationSettings } from "@/records/settings";
import type { Employee } from "@/records/shop";
import type { Break, Timesheet } from "@/records/staff";
import { updateSocketConnected } from "@/store/slices/hardware";
import { storeManagement, updateTimesheet } from "@/store/slices/management";
import { updateOfflineTimeCards } from "@/store/slices/offline";
import { updateEmployee, updateShop } from "@/store/slices/shop";
import { alerts, answer, draw, noAnswer, pass, press, refuse, sentTo, submit } from "../../../tests/staffScreens";
import ConnectedTimeCardModal, { type TimeCardModal } from "./cards/TimeCardModal";
import TimeScreen from "./TimeScreen";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));
jest.mock("@/platform/alert", () => ({ systemAlert: jest.fn() }));
jest.mock("@/ui/lists/SideHeader", () => ({ SideHeader: () => null }));
jest.mock("@/store/savedState", () => ({ saveNow: async () => {} }));

const { manager, barista } = exampleEmployees;
const card = (ID: number, more: Partial<Timesheet> = {}) =>
  ({
    ...{ ID, EMPLOYEE_ID: barista.ID, FULL_NAME: barista.FULL_NAME, ROLE_ID: 2, ROLE_NAME: "Barista" },
    ...{ DATE_START: Date.now() - HOUR, DATE_END: null, DATE_BLESSED: null, AMOUNT_TIPS: 0, AMOUNT_TIPS_PAYED: 0 },
    ...more,
  }) as Timesheet;
const validation = (...cards: Timesheet[]) => ({
  ...{ employee: barista, roles: barista.EMPLOYEE_ROLES, breakOptions: [], shift: null },
  cards,
});

let isFocused = true;

function openClock(timesheets: Timesheet[] = [], settings: LocationSettings = {}) {
  const { dispatch } = draw(
    <NavigationContainer>
      <TimeScreen navigation={{ navigate: jest.fn(), isFocused: () => isFocused }} />
    </NavigationContainer>,
  );
  act(() => {
    dispatch(updateSocketConnected(true));
    dispatch(updateShop({ settings }));
    dispatch(storeManagement({ timesheets, employees: [barista] }));
  });
  return dispatch;
}

const punch = () => submit("Enter Employee Pin", barista.PIN);

test("a punch first sends that employee's waiting stamps, and stops when nobody knows what became of them", async () => {
  const dispatch = openClock();
  const stamps = [barista, manager].map(({ PIN }) => ({ PIN, EMPLOYEE_ROLE_ID: 2, TIMESTAMP: 5 }));
  act(() => void dispatch(updateOfflineTimeCards(stamps)));
  answer({ "team/clock/offline": noAnswer });
  await punch();
  expect([alerts(), sentTo("team/clock/validate")]).toEqual([["Error processing time cards."], []]);
  answer({ "team/clock/offline": card(1), "team/clock/validate": validation(card(1), card(2)) });
  await punch();
  expect(sentTo("team/clock/offline")).toEqual([stamps[0], stamps[0]]);
  screen.getByText("Select Shift");
});

test.each([
  ["Select Shift", [card(1), card(2)]],
  ["Clock In", []],
])(
  "%s, which a PIN has opened, closes with the lock, and one that is answered later opens nothing",
  async (title, cards) => {
    const dispatch = openClock();
    const unlock = (employee: Employee | null) => act(() => void dispatch(updateEmployee(employee && { ...employee })));
    unlock(manager);
    let reply = (_found: object) => {};
    for (const isLate of [false, true]) {
      answer({ "team/clock/validate": () => new Promise((resolve) => (reply = resolve)) });
      await punch();
      const found = () => act(async () => reply(validation(...cards)));
      if (!isLate) {
        await found();
        await pass();
        screen.getByText(title);
      }
      unlock(null);
      await pass();
      unlock(manager);
      if (isLate) await found();
      await pass();
      expect(screen.queryByText(title)).toBeNull();
    }
  },
);

test.each([
  ["Clock In", "team/clock/validate", validation(), punch],
  ["Hours Worked", "team/clock/out", card(1, { DATE_END: 9, AMOUNT_MINUTES: 450 }), () => press("Clock Out")],
])("%s is not shown once the register sells again", async (text, path, reply, ask) => {
  for (const isInView of [false, true]) {
    openClock();
    let send = (_reply: object) => {};
    answer({ "team/clock/validate": validation(card(1)), [path]: () => new Promise((resolve) => (send = resolve)) });
    if (ask !== punch) await punch();
    await ask();
    isFocused = isInView;
    await act(async () => send(reply));
    await pass(1000);
    expect(screen.queryAllByText(text)).toHaveLength(isInView ? 1 : 0);
    isFocused = true;
    screen.unmount();
  }
});

test("whoever clocks out reads their hours, and whoever unlocks the register next doesn't", async () => {
  const dispatch = openClock();
  answer({
    "team/clock/validate": validation(card(1)),
    "team/clock/out": card(1, { DATE_END: 9, AMOUNT_MINUTES: 450 }),
  });
  act(() => void dispatch(updateEmployee({ ...manager })));
  await punch();
  await press("Clock Out");
  await pass(1000);
  screen.getByText("Hours Worked");
  screen.getByText("7.5");
  act(() => void dispatch(updateEmployee(null)));
  await pass();
  expect(screen.queryByText("7.5")).toBeNull();
});

test("once somebody clocks in, no other role can be chosen: it would show, and they would work in the first one", async () => {
  openClock();
  answer({ "team/clock/validate": validation(), "team/clock/in": () => new Promise(() => {}) });
  await punch();
  await press("Shift Lead", "radio");
  await press("Clock In");
  await press("Barista", "radio");
  expect(screen.getByRole("radio", { name: "Shift Lead" })).toBeChecked();
});

test("where a punch wants a photo, nobody is clocked in without one", async () => {
  openClock([], { REQUIRE_TIME_CARD_PICTURE: "1" });
  answer({ "team/clock/validate": validation(), "team/clock/in": card(1) });
  await punch();
  await press("Shift Lead", "radio");
  await press("Clock In");
  screen.getByText("Your Photo");
  fireEvent.press(screen.getAllByTestId("backdrop", { includeHiddenElements: true }).at(-1)!);
  await pass();
  expect(screen.queryByText("Your Photo")).toBeNull();
  expect(sentTo("team/clock/in")).toEqual([]);
});

test.each([
  ["the name that the register knows leaves its list", barista.FULL_NAME, 0],
  ["another name has that list read anew", "Ada Abara", 1],
])("a punch under %s", async (_, FULL_NAME, readings) => {
  openClock();
  answer({ "team/clock/validate": { ...validation(), employee: { ...barista, FULL_NAME } } });
  await punch();
  const asked = jest.mocked(request).mock.calls.filter(([path]) => path.startsWith("partner/cache"));
  expect(asked).toHaveLength(readings);
});

test("an early clock-in needs a manager, and one that fails is told", async () => {
  const dispatch = openClock([], { TIME_CARD_CLOCK_IN_PIN: "1" });
  jest.setSystemTime(new Date(2025, 5, 10, 12));
  const shift = { EMPLOYEE_ID: barista.ID, EMPLOYEE_ROLE_ID: 2, DATE_START: Date.now() + HOUR, DATE_END: 0 };
  const yesterday = { ...shift, DATE_START: shift.DATE_START - 24 * HOUR };
  act(() => void dispatch(storeManagement({ shifts: [yesterday] }))); // the register has been on since
  answer({
    "team/clock/validate": { ...validation(), shift: { ...shift, EMPLOYEE_ID: undefined } }, // it goes without saying
    "permissions/employee/checkadmin": ({ PIN }: { PIN: string }) => PIN === manager.PIN,
    "team/clock/in": refuse("SERVER_ERROR"),
  });
  await punch();
  await submit("Enter Manager Pin", barista.PIN);
  await pass();
  const PERMISSIONS = ["TEAM_FULL", "POS_TIP_MANAGEMENT", "TIME_FULL"];
  expect(sentTo("permissions/employee/checkadmin")).toEqual([{ PIN: barista.PIN, PERMISSIONS }]);
  expect(screen.queryByText("Clock In")).toBeNull();
  await punch();
  await submit("Enter Manager Pin", manager.PIN);
  await press("Shift Lead", "radio");
  await press("Clock In");
  expect(sentTo("team/clock/in")).toEqual([{ EMPLOYEE_ROLE_ID: 3, PIN: barista.PIN, URL: null }]);
  expect(alerts()).toEqual([expect.stringMatching(/^Permission Denied/), expect.stringMatching(/was not clocked in/)]);
});

test.each([
  ["is a driver, by a reply", { NEEDS_DELIVERY: 1 }, /^Active Delivery Driver/, 0],
  ["is a driver, by a refusal", refuse("DELIVERY_DRIVER_ACTIVE"), /^Active Delivery Driver/, 0],
  ["gets out but not in", card(1), /clocked out of your old role, but not clocked in/, 1],
])("a swap says so when the employee %s", async (_, out, told, clockIns) => {
  openClock();
  answer({
    "team/clock/validate": validation(card(1)),
    "team/clock/out": out,
    "team/clock/in": refuse("SERVER_ERROR"),
  });
  await punch();
  await press("Swap Roles");
  await press("Swap Role");
  await submit("Enter Manager Pin", barista.PIN);
  expect([alerts(), sentTo("team/clock/in").length]).toEqual([[expect.stringMatching(told)], clockIns]);
});

test("a swap doesn't call a manager's PIN wrong that nobody has checked", async () => {
  openClock();
  answer({ "team/clock/validate": validation(card(1)), "permissions/employee/": noAnswer });
  await punch();
  await press("Swap Roles");
  await press("Swap Role");
  await submit("Enter Manager Pin", manager.PIN);
  expect([alerts(), sentTo("team/clock/out")]).toEqual([[expect.stringMatching(/^PIN Not Checked/)], []]);
});

test("a card opened from a row says when the PIN could not be checked, and not that it was wrong", async () => {
  openClock([card(1)]);
  answer({ "team/time/card/1": { ...validation(), card: card(1) }, "permissions/employee/": noAnswer });
  fireEvent.press(screen.getByText(barista.FULL_NAME));
  await pass();
  await press("Clock Out");
  await submit("Enter employee pin", manager.PIN);
  await pass();
  expect([alerts(), sentTo("team/clock/out")]).toEqual([[expect.stringMatching(/^PIN Not Checked/)], []]);
});

test("tips are paid for the cards that were loaded and are still unpaid, out of a drawer that was chosen", async () => {
  const finished = (ID: number, more: Partial<Timesheet> = {}) => card(ID, { DATE_END: Date.now() - ID, ...more });
  const dispatch = openClock([finished(1), finished(2), card(3)], { TIME_CARD_BLESSING_CASH_DRAWER_PAYOUTS: 1 });
  const TIMESHEETS = [
    finished(1, { AMOUNT_TIPS: 1250, AMOUNT_TIPS_PAYED: 500 }),
    finished(2, { AMOUNT_TIPS: 800, DATE_BLESSED: 1 }),
  ];
  answer({ "team/timesheets/bless/fetch": noAnswer });
  await press("Requires Tip Payout");
  answer({
    "team/timesheets/bless/fetch": { TIMESHEETS, TIP_CREDIT_DEFICIT: 200 },
    "permissions/employee/checkadmin": ({ PIN }: { PIN: string }) => PIN === manager.PIN,
    "cashboxManagement/active/all": [{ ID: 7, DEVICE_ID: null }],
  });
  await press("Try Again");
  await submit("Enter Manager Pin", barista.PIN);
  expect([alerts().at(-1), screen.queryByText("Confirm Tips")]).toEqual([expect.stringMatching(/^Permission/), null]);
  await submit("Enter Manager Pin", manager.PIN);
  const PERMISSIONS = ["TEAM_FULL", "POS_TIP_MANAGEMENT"];
  expect(sentTo("permissions/employee/checkadmin")[1]).toEqual({ PIN: manager.PIN, PERMISSIONS });
  act(() => dispatch(updateTimesheet({ ID: 3, DATE_END: Date.now() })));
  await press("Confirm Tips");
  expect(alerts().at(-1)).toBe("Drawer Selection Required");
  await press("Location Drawer", "radio");
  await press("Confirm Tips");
  expect(sentTo("team/timesheets/bless")).toEqual([
    { EMPLOYEE_ID: barista.ID, TIMESHEET_IDS: [1], TIP_AMOUNT: 950, CASHBOX_MANAGEMENT_ID: 7 },
  ]);
});

test("a manager's PIN that is still checked when the register locks pays out no tips for the next person", async () => {
  const dispatch = openClock([card(1, { DATE_END: Date.now() })]);
  let allow = () => {};
  answer({
    "team/timesheets/bless/fetch": { TIMESHEETS: [card(1)] },
    "permissions/employee/checkadmin": () => new Promise((resolve) => (allow = () => resolve(true))),
  });
  await press("Requires Tip Payout");
  await submit("Enter Manager Pin", manager.PIN);
  for (const employee of [null, barista]) act(() => void dispatch(updateShop({ employee })));
  allow();
  await pass();
  expect(screen.queryByText("Confirm Tips")).toBeNull();
});

describe("the editor of an open card", () => {
  function openEditor() {
    const editor = createRef<TimeCardModal>();
    const { dispatch } = draw(<ConnectedTimeCardModal ref={editor} />);
    answer({ "permissions/employee/checkadmin": true, "team/clock": {} });
    act(() => {
      dispatch(storeManagement({ timesheets: [card(1)], employees: [barista] }));
      editor.current!.open(card(1));
    });
    return dispatch;
  }

  test("swaps the role by two punches with the employee's own PIN", async () => {
    openEditor();
    await press("Swap Roles");
    await press("Shift Lead", "radio");
    await press("Swap Roles");
    await submit("Enter Employee Pin", manager.PIN);
    const body = { PIN: barista.PIN, EMPLOYEE_ROLE_ID: 3 };
    expect(sentTo("team/clock")).toEqual([body, body]);
    expect(alerts()).toEqual(["Please select role to swap to.", expect.stringMatching(/^Role Swapped/)]);
  });

  test.each([
    ["is still open", null, [{ PIN: barista.PIN }], "Force Clock Out Success"],
    ["was closed while the manager typed", 1, [], "This employee has been clocked out already."],
  ])("forces a clock-out on a card that %s", async (_, DATE_END, punches, told) => {
    const dispatch = openEditor();
    await press("Clock Out");
    act(() => dispatch(updateTimesheet({ ID: 1, DATE_END })));
    await submit("Enter Manager Pin", manager.PIN);
    expect([sentTo("team/clock"), alerts()]).toEqual([punches, [told]]);
  });
});

test("a corrected end leaves the start that another register has corrected meanwhile", async () => {
  const editor = createRef<TimeCardModal>();
  const { dispatch } = draw(<ConnectedTimeCardModal ref={editor} />);
  const finished = card(1, { DATE_START: 3 * HOUR, DATE_END: 9 * HOUR + 1 });
  answer({ "permissions/employee/checkadmin": true, "team/timesheet/1": {} });
  act(() => {
    dispatch(storeManagement({ timesheets: [finished], employees: [barista] }));
    editor.current!.open(finished);
  });
  fireEvent.press(screen.getByRole("button", { name: /^Date End/ }));
  await pass();
  await press("Confirm"); // the same minute
  act(() => dispatch(updateTimesheet({ ID: 1, DATE_START: 2 * HOUR })));
  await press("Change Dates");
  await submit("Enter Manager Pin", manager.PIN);
  expect(sentTo("team/timesheet/1")).toMatchObject([{ DATE_START: 2 * HOUR, DATE_END: 9 * HOUR }]);
});

test("a break may begin in the minute of the clock-in", async () => {
  const editor = createRef<TimeCardModal>();
  const { dispatch } = draw(<ConnectedTimeCardModal ref={editor} />);
  const finished = card(1, { DATE_START: 3 * HOUR + 35_000, DATE_END: 9 * HOUR });
  const rest = { ID: 5, TIMESHEET_ID: 1, DATE_START: 3 * HOUR + 50_000, DATE_END: 4 * HOUR, IS_PAID: 0 } as Break;
  answer({ "permissions/employee/checkadmin": true, "team/break/5": {} });
  act(() => {
    dispatch(storeManagement({ timesheets: [finished], employees: [barista], breaks: [rest] }));
    editor.current!.open(finished);
  });
  await press("Breaks (1)", "tab");
  fireEvent.press(screen.getAllByText("Select Break to Modify")[0]!);
  await pass();
  fireEvent.press(screen.getByRole("radio", { name: / - / }));
  await pass();
  fireEvent.press(screen.getAllByRole("button", { name: /^Date Start/ }).at(-1)!);
  await pass();
  await press("Confirm"); // the same minute
  await press("Submit");
  await submit("Enter Manager Pin", manager.PIN);
  expect(sentTo("team/break/5")).toMatchObject([{ DATE_START: 3 * HOUR, DATE_END: 4 * HOUR }]);
});

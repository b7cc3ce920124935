/*
 * Drives the dialogs that ask for a day, a moment, a range, a wheel entry or a filter as a user
 * would, and checks what their promises resolve with. `ask` opens a dialog and hands back an
 * object that is still empty; the test then presses things and lets the fake clock run until
 * `answer` appears in it. Time passes only through `wait`, so a press whose effect takes time must
 * be followed by one.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { createRef } from "react";
import { Provider } from "react-redux";
import { getStore } from "@/running";
import { setupStore } from "@/store/setupStore";
import { closeModals } from "../dialogs/alerts";
import { SheetLayer } from "../dialogs/SheetLayer";
import { showFilterModal } from "../dialogs/showFilterModal";
import { DatePickerModal } from "./DatePickerModal";
import { showCalendarModal } from "./showCalendarModal";
import { showDateRangeModal } from "./showDateRangeModal";
import { showDateTimeModal } from "./showDateTimeModal";
import { showPickerModal } from "./showPickerModal";

/**
 * The async form also lets promise callbacks run between timers, and `act` applies the state
 * changes they cause before the next query.
 */
const wait = (ms = 1000) => act(() => jest.advanceTimersByTimeAsync(ms));
const press = (name: string | RegExp) => fireEvent.press(screen.getByLabelText(name));
const tap = (text: string) => fireEvent.press(screen.getByText(text));
const close = async () => {
  fireEvent.press(screen.getByTestId("backdrop", { includeHiddenElements: true }));
  await wait();
};

/** Asks with a dialog; the answer is there once it came. */
async function ask<Answer>(show: () => Promise<Answer>) {
  // Returned before the promise settles, so a test can tell a dialog still waiting (`{}`) from one
  // that answered null.
  const asked: { answer?: Answer } = {};
  act(() => {
    show().then((answer) => {
      asked.answer = answer;
    });
  });
  await wait(50);
  return asked;
}

/**
 * Local time in March 2025, as month indexes count from 0: `at(15, 22, 47)` is March 15, 10:47 PM.
 */
const at = (day: number, hour = 0, minute = 0, second = 0) => new Date(2025, 2, day, hour, minute, second).getTime();

beforeEach(() => {
  jest.useFakeTimers({ now: at(10, 8) });
  render(
    <Provider store={setupStore()}>
      <SheetLayer>{null}</SheetLayer>
    </Provider>,
  );
});
afterEach(() => {
  act(closeModals);
  jest.useRealTimers();
});

test("a calendar opened on the 1st of March shows March, and still does after a tap on it", async () => {
  const asked = await ask(() => showCalendarModal(at(1, 15, 30)));
  screen.getByText("March 2025");
  press("March 2, 2025");
  press("March 1, 2025");
  screen.getByText("March 2025");
  tap("Continue");
  await wait();
  // Midnight, not 15:30: a day that was tapped loses the time of day the calendar was opened with.
  expect(asked.answer).toBe(at(1));
});

// An untouched calendar gives back the moment with its 15:30, while a tap on the chosen day takes
// the choice away and leaves null.
test.each([
  ["untouched", () => {}, at(10, 15, 30)],
  ["without a day", () => press("March 10, 2025"), null],
])("a calendar answers %s", async (_, touch, answer) => {
  const asked = await ask(() => showCalendarModal(at(10, 15, 30)));
  touch();
  tap("Continue");
  await wait();
  expect(asked.answer).toBe(answer);
  expect(getStore()?.getState().layout.modals).toEqual([]);
});

test("a day and a time of day make one moment, in whole minutes", async () => {
  const asked = await ask(() => showDateTimeModal(at(10, 10, 47, 31)));
  press("March 15, 2025");
  tap("10:47 AM");
  await wait(50);
  press("PM");
  tap("Done");
  await wait();
  tap("Continue");
  await wait();
  // The 31 seconds are dropped, and PM turns 10:47 into 22:47 on the newly pressed day.
  expect(asked.answer).toBe(at(15, 22, 47));
});

test("a time confirmed untouched stays, also in New York's second half past one of the night that has two", async () => {
  const dialog = createRef<DatePickerModal>();
  screen.rerender(
    <Provider store={setupStore()}>
      <SheetLayer>
        <DatePickerModal ref={dialog} title="Date End" mode="datetime" />
      </SheetLayer>
    </Provider>,
  );
  // 06:30 UTC is the second 1:30 in New York, half an hour after the clocks went back; the first
  // was at 05:30 UTC. The 20 seconds added on opening must be gone from the answer.
  const time = Date.UTC(2026, 10, 1, 6, 30);
  const asked = await ask(() => dialog.current!.open(time + 20_000));
  tap("Confirm");
  await wait();
  expect(asked.answer).toBe(time);
});

test("a range that ends before it starts isn't taken", async () => {
  const asked = await ask(() => showDateRangeModal({ start: at(11), end: at(10) }));
  tap("Continue");
  await wait();
  // "Continue" leaves the question open here; closing the dialog is what answers it, with null.
  expect(asked).toEqual({});
  await close();
  expect(asked.answer).toBeNull();
});

test("a wheel answers the entry it comes to rest on, once the finger is off it", async () => {
  const asked = await ask(() => showPickerModal("TIME_SECONDS", "12:00 AM"));
  const minutes = screen.getByLabelText("Minute");
  fireEvent(minutes, "touchStart");
  // Offset 1128 is 12 short of 38 * 30 = 1140, and still comes to rest on entry 30.
  fireEvent.scroll(minutes, { nativeEvent: { contentOffset: { y: 38 * 30 - 12 } } });
  await wait();
  expect(screen.getByLabelText("30")).not.toBeChecked();
  fireEvent(minutes, "touchEnd");
  await wait(120);
  expect(screen.getByLabelText("30")).toBeChecked();
  tap("Done");
  await wait();
  expect(asked.answer).toBe("12:30 AM");
});

describe("a filter list", () => {
  const items = ["Main Street", "Station", "Harbor Street"].map((label, id) => ({ id, label, raw: label }));

  test("answers with the first choice of one, and takes every dialog away", async () => {
    const asked = await ask(() => showFilterModal(items, items.slice(0, 1), { isSingleSelect: true }));
    tap("Main Street"); // taken back: no answer
    await wait(0);
    expect(asked).toEqual({});
    tap("Station");
    await wait(0);
    expect(asked.answer).toEqual(["Station"]);
    expect(getStore()?.getState().layout.modals).toEqual([]);
  });

  test("answers with many when it closes; select-all takes what the search lists", async () => {
    const gone = { id: 9, label: "Closed", raw: "Closed" };
    // The search lists Main Street alone, and one entry is chosen already, the unlisted "Closed".
    // One against one makes the first press empty the choice; the second takes Main Street, so
    // neither "Closed" nor Harbor Street is in the answer.
    const asked = await ask(() => showFilterModal(items, [gone], { isSearchable: true, isSelectAll: true }));
    fireEvent.changeText(screen.getByLabelText("Search"), "street !harbor");
    expect(screen.queryByText("Station")).toBeNull();
    press("Select all"); // as many are chosen as are listed: empties
    press("Select all");
    fireEvent.changeText(screen.getByLabelText("Search"), "");
    tap("Station");
    await close();
    expect(asked.answer).toEqual(["Main Street", "Station"]);
  });
});

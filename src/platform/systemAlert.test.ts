/*
 * Runs the native alert queue against one alert slot and an app state that the tests switch by
 * hand. turnTo sets the state before it calls the listener that the queue registered, because the
 * queue asks for the current state in there. Fake timers also move Date.now, by which the queue
 * tells a read alert from an unread one.
 */
import type { AlertButton, AppStateName } from "./contracts";

/** What the tablet shows: like Android, one alert, whose place the next one takes. */
let mockShown: { title: string; buttons: AlertButton[]; onDismiss: () => void } | null = null;
let mockState: AppStateName = "active";
let mockChange: () => void;
jest.mock("react-native", () => ({
  Platform: { OS: "android" },
  Alert: {
    // The new alert takes the place before the old one hears onDismiss. By then the queue has
    // counted on, so that late call answers nothing.
    alert(title: string, _: string, buttons: AlertButton[], { onDismiss }: { onDismiss: () => void }) {
      if (mockState !== "active") return;
      const before = mockShown;
      mockShown = { title, buttons, onDismiss };
      before?.onDismiss();
    },
  },
}));
jest.mock("./appState", () => ({
  appState: {
    current: () => mockState,
    onChange(listener: typeof mockChange) {
      mockChange = listener;
    },
  },
}));

/**
 * Loaded with require, after the variables above: the module calls onChange while it loads, and
 * that assigns mockChange.
 */
const { systemAlert } = require("./systemAlert.native") as typeof import("./systemAlert.native");
const { isMeantForAlert } = require("./press.native") as typeof import("./press.native");

const turnTo = (state: AppStateName) => {
  mockState = state;
  mockChange();
};
/**
 * The place is emptied before the handler runs, since the handler may show the next alert at once.
 */
const press = (at = 0) => {
  const { buttons } = mockShown!;
  mockShown = null;
  buttons[at]!.onPress!();
};

beforeEach(() => void jest.useFakeTimers());
afterEach(() => void jest.useRealTimers());

test("alerts are read one after another, also those that come while the app is away", () => {
  const answers: string[] = [];
  const ask = (title: string) =>
    systemAlert(title, "", [{ text: "Yes", onPress: () => answers.push(`${title} yes`) }], () =>
      answers.push(`${title} left`),
    );
  ask("first");
  ask("second");
  expect(mockShown?.title).toBe("first");
  turnTo("background");
  ask("third");
  turnTo("active");
  expect([mockShown?.title, answers]).toEqual(["first", []]);
  press();
  expect(mockShown?.title).toBe("second");
  mockShown!.onDismiss(); // the second tap of a double tap: nobody has read it yet
  expect([mockShown?.title, answers]).toEqual(["second", ["first yes"]]);
  // 1000 ms is past the 500 ms in which an alert counts as unread, so this dismissal is an answer.
  jest.advanceTimersByTime(1000);
  mockShown!.onDismiss();
  press();
  expect(answers).toEqual(["first yes", "second left", "third yes"]);

  turnTo("background");
  systemAlert("Give it back");
  turnTo("active");
  expect(mockShown).toMatchObject({ title: "Give it back", buttons: [{ text: "OK" }] });
});

test("the tap after an alert counts, also when the clock was set back meanwhile", () => {
  systemAlert("The clock is wrong");
  press();
  expect(isMeantForAlert()).toBe(true);
  jest.advanceTimersByTime(1000);
  // The clock now stands 3,599 seconds before the answer, so a plain difference would be negative
  // and look recent.
  jest.setSystemTime(Date.now() - 3_600_000);
  expect(isMeantForAlert()).toBe(false);
});

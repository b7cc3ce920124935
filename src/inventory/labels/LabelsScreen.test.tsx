/*
 * Drives the labels screen through two stories: labels that fail to load and then come on a retry,
 * and a label whose printed time must not move. The requests, alerts and printing are mocked, so
 * the second test takes what was handed to the printer and renders it itself.
 */
import { NavigationContainer } from "@react-navigation/native";
import { act, render, screen } from "@testing-library/react-native";
import type { ReactElement } from "react";
import { printLabel } from "@/devices/labels/printLabel";
import type { Labeler, LabelTemplate } from "@/records/printers";
import { updateLabel } from "@/store/slices/label";
import { answer, draw, noAnswer, pass, press } from "../../../tests/staffScreens";
import LabelsScreen from "./LabelsScreen";

jest.mock("@/backoffice/request");
jest.mock("@/platform/alert");
jest.mock("@/devices/labels/printLabel");

/**
 * Holds the screen's focus listener once it has mounted, so that a test can bring it into view by
 * hand.
 */
let comeIntoView = () => {};

function open() {
  const addListener = (_: string, react: () => void) => {
    comeIntoView = react;
    return () => {};
  };
  return draw(
    <NavigationContainer>
      <LabelsScreen navigation={{ addListener } as never} />
    </NavigationContainer>,
  );
}

test("labels that did not come at the start are not said to be none, and are loaded here", async () => {
  answer({ "labels/cache": noAnswer });
  open();
  act(() => comeIntoView());
  await pass();
  expect(screen.queryByText("Labels (0)")).toBeNull();
  answer({ "labels/cache": { labels: [{ ID: 1, NAME: "Oat Milk", LINES: [] }] } });
  await press("Try Again");
  await screen.findByText("Labels (1)");
});

test("a label says when it was asked for, also when its printer was off until later", async () => {
  const store = open();
  jest.setSystemTime(new Date(2024, 0, 1, 15, 5));
  const line = { TYPE: "DATE", CONTENT: null, FONT_SIZE: 16, FONT_STYLE: "", PADDING: "0 0 0 0" } as const;
  const label: LabelTemplate = { ID: 1, NAME: "Opened Milk", CATEGORY_NAME: "", LABELER_ID: 1, LINES: [line] };
  act(() => void store.dispatch(updateLabel({ data: [label], devices: [{ ID: 1 } as Labeler] })));
  await press("Opened Milk");
  await press("Print Label");
  // An hour passes before the printed element is rendered: a label that read the clock while
  // rendering would say 4:05pm here.
  jest.setSystemTime(new Date(2024, 0, 1, 16, 5));
  render(jest.mocked(printLabel).mock.calls[0]![1] as ReactElement);
  expect(screen.getByText("3:05pm Monday Jan 1st 2024")).toBeOnTheScreen();
});

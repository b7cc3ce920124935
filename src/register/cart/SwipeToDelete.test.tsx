import { render, screen } from "@testing-library/react-native";
import { act } from "react";
import { Text } from "react-native";
import { SwipeToDelete } from "./SwipeToDelete";

/** What a responder is told of one finger. */
const touch = (time: number, x: number, before: number) => {
  const finger = { touchActive: true, currentPageX: x, currentPageY: 0, previousPageX: before, previousPageY: 0 };
  const touchBank = [{ ...finger, currentTimeStamp: time, previousTimeStamp: time - 1 }];
  const touchHistory = { touchBank, numberActiveTouches: 1, indexOfSingleActiveTouch: 0, mostRecentTimeStamp: time };
  return { nativeEvent: { touches: [] }, touchHistory, persist() {} };
};

test("the row that a list gives to another line offers no more to delete that", () => {
  const row = (id: number) => (
    <SwipeToDelete id={id} onPress={() => {}} onDelete={() => {}}>
      <Text>Latte</Text>
    </SwipeToDelete>
  );
  render(row(1));
  const { props } = screen.root.find((one) => typeof one.type === "string" && one.props.onResponderMove);
  act(() => {
    props.onResponderGrant(touch(1, 300, 300));
    props.onResponderMove(touch(2, 200, 300));
  });
  screen.getByText("Delete");
  screen.rerender(row(2));
  expect(screen.queryByText("Delete")).toBeNull();
});

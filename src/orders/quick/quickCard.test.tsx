import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { Animated, PanResponder, type PanResponderCallbacks, ScrollView, Text } from "react-native";
import { appWindow } from "@/platform/window";
import { MoreItems } from "./MoreItems";
import { VerticalSwipe } from "./VerticalSwipe";

afterEach(() => jest.restoreAllMocks());

test("a card says that there is more below, also of a round that comes after it was read to its end", () => {
  render(<MoreItems>{null}</MoreItems>);
  const list = screen.UNSAFE_getByType(ScrollView);
  const isHinted = () => screen.queryByText("More Items") !== null;
  fireEvent(list.parent!, "layout", { nativeEvent: { layout: { height: 236 } } });
  fireEvent(list, "layout", { nativeEvent: { layout: { height: 200 } } });
  fireEvent(list, "contentSizeChange", 300, 180);
  expect(isHinted()).toBe(false);
  fireEvent(list, "contentSizeChange", 300, 320);
  expect(isHinted()).toBe(true);
  fireEvent.scroll(list, { nativeEvent: { contentOffset: { y: 116 } } });
  expect(isHinted()).toBe(false);
  fireEvent(list, "contentSizeChange", 300, 400);
  expect(isHinted()).toBe(true);
});

test.each([
  ["too short", 0.29, true, 0],
  ["refused or failed", 0.31, false, 1],
])("a swipe of two fingers that is %s springs back", async (_, share, isDone, calls) => {
  const create = jest.spyOn(PanResponder, "create");
  const [spring, away] = [jest.spyOn(Animated, "spring"), jest.spyOn(Animated, "delay")];
  const onRemove = jest.fn(async () => isDone);
  render(
    <VerticalSwipe onRemove={onRemove}>
      <Text>Card</Text>
    </VerticalSwipe>,
  );
  const gesture = create.mock.calls[0]![0] as unknown as Record<
    keyof PanResponderCallbacks,
    (event: null, state: object) => unknown
  >;
  const takes = (numberActiveTouches: number) =>
    gesture.onMoveShouldSetPanResponderCapture(null, { numberActiveTouches });
  expect([takes(1), takes(2)]).toEqual([false, true]);
  await act(async () => gesture.onPanResponderRelease(null, { dy: -share * appWindow.size().window.height }));
  expect(onRemove).toHaveBeenCalledTimes(calls);
  expect(spring).toHaveBeenCalledWith(expect.anything(), expect.objectContaining({ toValue: 0 }));
  expect(away).not.toHaveBeenCalled();
});

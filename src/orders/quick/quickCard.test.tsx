import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { createRef } from "react";
import { Animated, PanResponder, type PanResponderCallbacks, ScrollView, Text } from "react-native";
import { Provider } from "react-redux";
import { request } from "@/backoffice/request";
import { askTickets } from "@/backoffice/tickets";
import { appWindow } from "@/platform/window";
import { exampleLine, exampleTicket } from "@/records/examples/tickets";
import { setupStore } from "@/store/setupStore";
import { SheetLayer } from "@/ui/dialogs/SheetLayer";
import { CompleteTicketModal } from "../kitchen/CompleteTicketModal";
import { MoreItems } from "./MoreItems";
import { QuickTicketCard } from "./QuickTicketCard";
import { VerticalSwipe } from "./VerticalSwipe";

jest.mock("@/backoffice/request", () => ({ request: jest.fn(async () => {}) }));
jest.mock("@/backoffice/tickets", () => ({ askTickets: jest.fn(async () => {}) }));

afterEach(() => jest.restoreAllMocks());

test.each([
  ["a kitchen completes what it was asked about", "0", [], askTickets, "tickets/tick_1/lines", "POST", { ITEMS: [1] }],
  ["the expo screen asks again", "1", [/^1 item was added meanwhile/], request, "tickets/tick_1/expo", "POST", {}],
] as const)("when a line is added while the question stands there, %s", async (_, expo, more, client, ...sent) => {
  const dialog = createRef<CompleteTicketModal>();
  const store = setupStore();
  const draw = (...lines: number[]) => {
    const ticket = exampleTicket({ UNIQUE_ID: "tick_1", ITEMS: lines.map((ID) => exampleLine(undefined, { ID })) });
    return (
      <Provider store={store}>
        <SheetLayer>
          <QuickTicketCard
            ticket={{ ...ticket, FILTERED_ITEMS: ticket.ITEMS }}
            settings={{ CONFIRM_COMPLETE_ORDER: "0" }}
            deviceSettings={{ TICKET_EXPO_SCREEN: expo }}
            devices={[]}
            groups={[]}
            landscape
            long={false}
            completeRef={() => dialog.current}
            onPress={() => {}}
            onComplete={async () => true}
          />
          <CompleteTicketModal ref={dialog} />
        </SheetLayer>
      </Provider>
    );
  };
  const tap = (name: RegExp) => act(async () => void fireEvent.press(screen.getByRole("button", { name })));
  render(draw(1));
  await tap(/^Complete/);
  screen.rerender(draw(1, 2));
  await tap(/^Yes/);
  for (const question of more) {
    expect(client).not.toHaveBeenCalled();
    expect(screen.getByText(question)).toBeOnTheScreen();
    await tap(/^Yes/);
  }
  expect(client).toHaveBeenCalledWith(...sent);
  expect(screen.queryByText(/Do you want/)).toBeNull();
});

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

import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { createRef } from "react";
import { Provider } from "react-redux";
import { setupStore } from "@/store/setupStore";
import { CardHolderModal } from "./dialogs/CardHolderModal";
import { Keypad } from "./Keypad";

const press = (name: string) => fireEvent.press(screen.getByRole("button", { name }));

describe("the name on a card", () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  const wait = (seconds: number) => act(() => jest.advanceTimersByTimeAsync(seconds * 1000));
  const offer = () => {
    const modal = createRef<CardHolderModal>();
    render(
      <Provider store={setupStore()}>
        <CardHolderModal ref={modal} />
      </Provider>,
    );
    const answer = jest.fn();
    act(() => void modal.current!.open("Ada Abara").then(answer));
    return answer;
  };

  test("is taken after ten seconds", async () => {
    const answer = offer();
    await wait(9);
    screen.getByText("Autosaving name in 1 seconds.");
    expect(answer).not.toHaveBeenCalled();
    await wait(1);
    expect(answer.mock.calls).toEqual([["Ada Abara"]]);
  });

  test("waits for a button once it is changed, and may be emptied", async () => {
    const answer = offer();
    await wait(4);
    fireEvent.changeText(screen.getByLabelText("Ticket name"), "");
    await wait(20);
    expect(screen.queryByText(/Autosaving/)).toBeNull();
    expect(answer).not.toHaveBeenCalled();
    press("Use Name");
    await wait(0);
    expect(answer.mock.calls).toEqual([[""]]);
  });

  test("is given up by a tap beside the dialog, for good", async () => {
    const answer = offer();
    await wait(3);
    fireEvent.press(screen.getByTestId("backdrop", { includeHiddenElements: true }));
    await wait(10);
    expect(answer.mock.calls).toEqual([[null]]);
  });
});

test.each([
  ["15", "0", ["150"]],
  ["", "0", []],
  ["5", "Remove", [""]],
  ["", "Remove", [""]],
  ["200", "Clear", [""]],
])("at %j, the key %s of the keypad gives %j", (value, key, expected) => {
  const onChange = jest.fn();
  render(<Keypad value={value} onChange={onChange} />);
  press(key);
  expect(onChange.mock.calls.flat()).toEqual(expected);
});

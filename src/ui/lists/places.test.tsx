/*
 * Checks that a tap counts only once an item has lain at its place for a while, in a list, a
 * column and a grid, or at once after a new question. Names are drawn, a faked clock moves on,
 * other names take their places, and one shared mock records which taps got through.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";
import { Touchable } from "../buttons/Touchable";
import { TaveText } from "../text/TaveText";
import { List } from "./List";
import { Shifting } from "./Shifting";
import { TileGrid } from "./TileGrid";

const taps = jest.fn();
const renderName = (name: string) => (
  <Touchable key={name} onPress={() => taps(name)}>
    <TaveText>{name}</TaveText>
  </Touchable>
);

beforeAll(() => void jest.useFakeTimers());
afterAll(() => void jest.useRealTimers());

const tap = (name: string, pageX = 300) =>
  fireEvent.press(screen.getByText(name), { nativeEvent: { pageX, pageY: 200 }, currentTarget: name });

test.each([
  ["list", (names) => <List data={names} keyExtractor={String} renderItem={({ item }) => renderName(item)} />],
  ["column", (names) => <Shifting>{names.map(renderName)}</Shifting>],
  ["grid", (names) => <TileGrid items={names} idOf={String} columns={2} rowHeight={100} renderItem={renderName} />],
] satisfies [string, (names: string[]) => React.ReactElement][])(
  "in a %s, what news have just moved takes no tap",
  (_, draw) => {
    // The mock is shared by all cases, and the exact list of calls expected below would include
    // earlier ones.
    taps.mockClear();
    const { rerender } = render(draw(["Ada", "Ben", "Cy"]));
    jest.advanceTimersByTime(1000);
    tap("Ben");
    jest.advanceTimersByTime(1000);
    // Cy moves from the third place to the second, where Ben lay, while Ada stays: only Ada's tap
    // counts until 400 ms have passed.
    rerender(draw(["Ada", "Cy", "Di"]));
    for (const name of ["Cy", "Ada"]) tap(name);
    expect(taps.mock.calls.flat()).toEqual(["Ben", "Ada"]);
    jest.advanceTimersByTime(400);
    tap("Cy");
    expect(taps).toHaveBeenLastCalledWith("Cy");
  },
);

test("who has asked for another page may tap at once, news or not", () => {
  taps.mockClear();
  const draw = (question: string, names: string[]) => (
    <TileGrid items={names} idOf={String} columns={2} rowHeight={100} renderItem={renderName} question={question} />
  );
  const { rerender } = render(draw("Coffee", ["Latte", "Mocha"]));
  jest.advanceTimersByTime(1000);
  // Both places change hands and the clock stands still, so only the new question lets Chai take a
  // tap at once.
  rerender(draw("Coffee", ["Mocha", "Latte"]));
  rerender(draw("Tea", ["Chai", "Matcha"]));
  tap("Chai", 500);
  expect(taps).toHaveBeenCalledWith("Chai");
});

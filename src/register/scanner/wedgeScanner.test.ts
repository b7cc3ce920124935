import { makeWedgeScanner } from "./wedgeScanner";

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test.each([
  ["a code with its closing Enter", ["12345678\n"], ["12345678"]],
  ["one code after the other", ["12345678\n", "ABCDEFGHIJ"], ["12345678", "ABCDEFGHIJ"]],
  ["nothing that is too short, and keeps none of it", ["1234567\n", "8", "12345678"], ["12345678"]],
])("reports %s", (_what, scans, codes) => {
  const onCode = jest.fn();
  const { onKey } = makeWedgeScanner(onCode);
  for (const scan of scans) {
    for (const character of scan) {
      onKey(character);
      jest.advanceTimersByTime(99);
    }
    jest.advanceTimersByTime(1);
  }
  expect(onCode.mock.calls.flat()).toEqual(codes);
});

/*
 * Runs `PageOpener` on fake timers through two ways an answer goes stale: its wait is cancelled,
 * or a later `open` takes over. In both cases the stale page must not reach the callback.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { createRef } from "react";
import { PageOpener } from "./PageOpener";

/**
 * The async variant also lets promise callbacks run between timers, which the awaited readings
 * need.
 */
const wait = (ms = 1000) => act(() => jest.advanceTimersByTimeAsync(ms));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test("an answer that nobody waits for any more takes no card's place", async () => {
  const pages = createRef<PageOpener>();
  render(<PageOpener ref={pages} />);
  const shown: string[] = [];
  const ask = (page: string, ms: number) => {
    const reading = new Promise<string>((resolve) => setTimeout(() => resolve(page), ms));
    pages.current?.open("Ticket", reading, (ticket) => shown.push(ticket));
  };
  ask("left", 5000);
  await wait();
  fireEvent.press(screen.getByRole("button", { name: "Cancel" }));
  await wait(5000);
  expect(shown).toEqual([]);

  // The older answer comes last, at 2000 against 1500, and must still be dropped.
  ask("first", 2000);
  ask("second", 1500);
  await wait();
  fireEvent.press(screen.getByTestId("backdrop", { includeHiddenElements: true })); // where the row was tapped before
  await wait(2000);
  expect(shown).toEqual(["second"]);
  expect(screen.queryByLabelText("Loading")).toBeNull();
});

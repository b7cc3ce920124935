// For tests of the staff's dialogs, which mock `request` and `systemAlert`.
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import type { ReactElement } from "react";
import { Provider } from "react-redux";
import { request } from "@/backoffice/request";
import { systemAlert } from "@/platform/alert";
import { RESET_STORE } from "@/store/reducer";
import { setupStore } from "@/store/setupStore";
import { SheetLayer } from "@/ui/dialogs/SheetLayer";

/** Draws it over an empty store, with timers that move only by `pass`. */
export function draw(element: ReactElement) {
  jest.useFakeTimers();
  jest.mocked(request).mockClear();
  jest.mocked(systemAlert).mockClear();
  const store = setupStore();
  store.dispatch({ type: RESET_STORE });
  render(
    <Provider store={store}>
      <SheetLayer>{element}</SheetLayer>
    </Provider>,
  );
  return store;
}

/** In small steps, so that what one timer draws is there for the next. */
export async function pass(ms = 300): Promise<void> {
  for (let passed = 0; passed < ms; passed += 50) await act(() => jest.advanceTimersByTimeAsync(50));
}

export async function press(name: string | RegExp, role = "button"): Promise<void> {
  fireEvent.press(screen.getAllByRole(role, { name }).at(-1)!);
  await pass();
}

export async function submit(label: string, text: string): Promise<void> {
  fireEvent.changeText(screen.getAllByLabelText(label).at(-1)!, text);
  fireEvent(screen.getAllByLabelText(label).at(-1)!, "submitEditing");
  await pass();
}

/** Lets the back office answer these paths: with the value, or with what the function gives or throws. */
export function answer(paths: Record<string, unknown>): void {
  jest.mocked(request).mockImplementation(async (path, _method, body) => {
    const reply = paths[path];
    return typeof reply === "function" ? reply(body) : reply;
  });
}

export const refuse = (error: string) => () => Promise.reject({ success: false, error });
export const noAnswer = () => Promise.reject(new TypeError("Network request failed"));

export const sentTo = (path: string) =>
  jest.mocked(request).mock.calls.flatMap(([to, , body]) => (to === path ? [body] : []));
export const alerts = () => jest.mocked(systemAlert).mock.calls.map((texts) => texts.join(": "));

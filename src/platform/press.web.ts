/** What a browser makes of a finger that is lifted, on whatever lies under it by then. */
const AFTER_TOUCH = ["mousedown", "mouseup", "click"];

/** A long press has done its work: letting go must not tap what it has opened. */
export function ignoreRelease(): void {
  const listening = new AbortController();
  const options = { capture: true, signal: listening.signal };
  const stop = () => listening.abort();
  const swallow = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
  };
  const lift = ({ pointerType }: PointerEvent) => {
    if (pointerType === "mouse") return stop();
    for (const name of AFTER_TOUCH) addEventListener(name, swallow, options);
    setTimeout(stop, 500);
  };
  addEventListener("pointerup", lift, options);
  addEventListener("pointerdown", stop, options);
}

/**
 * For what a field does when it is left: if a mouse button that is down has taken the keyboard from it, only once that is
 * up. What moved under the pointer before would miss its click.
 */
export function afterPress(run: () => void): void {
  if (document.querySelector(":active"))
    addEventListener("mouseup", () => setTimeout(run), { capture: true, once: true });
  else run();
}

/** A browser's alert keeps such taps to itself. */
export const isMeantForAlert = (): boolean => false;

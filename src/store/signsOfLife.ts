// Who watches over the register or the stand hears of everything that shows somebody there: a touch, typed text, and what
// a customer does at the card reader.
type Listener = (isTouch: boolean) => void;
const listeners = new Set<Listener>();
let last = 0;

export const noteSignOfLife = (isTouch = false): void => {
  last = Date.now();
  for (const listener of listeners) listener(isTouch);
};

/** Whether nobody has been at work here for a few seconds: the moment for what could make them wait. */
export const isQuiet = (): boolean => Date.now() - last > 5000;

/** Returns the end of it. */
export function onSignOfLife(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

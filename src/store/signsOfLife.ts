// Who watches over the register or the stand hears of everything that shows somebody there: a touch, typed text, and what
// a customer does at the card reader.
type Listener = (isTouch: boolean) => void;
const listeners = new Set<Listener>();

export const noteSignOfLife = (isTouch = false): void => {
  for (const listener of listeners) listener(isTouch);
};

/** Returns the end of it. */
export function onSignOfLife(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

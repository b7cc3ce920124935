import { useRef, useState } from "react";

/**
 * Which of many rows of one height need to be drawn while they scroll: those in view, and `spare` more on either side.
 * Whoever scrolls them tells it of each change.
 */
export function useRowWindow(rowHeight: number, spare: number) {
  const [range, setRange] = useState({ first: 0, last: 2 * spare });
  const place = useRef({ scrolled: 0, height: 0, rowsTop: 0 });
  const update = (change: Partial<typeof place.current>) => {
    const { scrolled, height, rowsTop } = Object.assign(place.current, change);
    // In steps, so that most scroll events change nothing.
    const above = Math.floor((scrolled - rowsTop) / rowHeight / spare) * spare;
    const first = Math.max(0, above - spare);
    // A short table is drawn whole, also while it lies far below the view.
    const last = Math.max(2 * spare, above + Math.ceil(height / rowHeight) + 2 * spare);
    setRange((range) => (range.first === first && range.last === last ? range : { first, last }));
  };
  return [range, update] as const;
}

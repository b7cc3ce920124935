import { useRef, useState } from "react";

/** Rows drawn beyond those in view, on either side. */
const SPARE = 20;

/** Which of many rows of one height need to be drawn while they scroll. Whoever scrolls them tells it of each change. */
export function useRowWindow(rowHeight: number) {
  const [range, setRange] = useState({ first: 0, last: 2 * SPARE });
  const place = useRef({ scrolled: 0, height: 0, rowsTop: 0 });
  const update = (change: Partial<typeof place.current>) => {
    const { scrolled, height, rowsTop } = Object.assign(place.current, change);
    // In steps, so that most scroll events change nothing.
    const above = Math.floor((scrolled - rowsTop) / rowHeight / SPARE) * SPARE;
    const first = Math.max(0, above - SPARE);
    const last = above + Math.ceil(height / rowHeight) + 2 * SPARE;
    setRange((range) => (range.first === first && range.last === last ? range : { first, last }));
  };
  return [range, update] as const;
}

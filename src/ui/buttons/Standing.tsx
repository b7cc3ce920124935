import { type ReactNode, useState } from "react";
import { Moved } from "./strayTaps";

interface Props {
  /** Another one whenever it comes to lie elsewhere. */
  place: number;
  children: ReactNode;
}

/** For what its list moves by itself: takes no tap right after, which was meant for what lay there before. */
export function Standing({ place, children }: Props) {
  const [moved] = useState({ place, at: Number.NEGATIVE_INFINITY });
  if (moved.place !== place) Object.assign(moved, { place, at: performance.now() });
  return <Moved value={moved}>{children}</Moved>;
}

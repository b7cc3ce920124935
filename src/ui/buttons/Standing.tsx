import { type ReactNode, useContext, useRef } from "react";
import { Moved } from "./strayTaps";

interface Props {
  /** When news last moved it, by `performance.now()`. */
  since: number;
  children: ReactNode;
}

/** For what its list moves by itself: takes no tap right after, which was meant for what lay there before. */
export function Standing({ since, children }: Props) {
  const around = useContext(Moved);
  const own = useRef(since);
  own.current = since;
  const movedAt = useRef(() => Math.max(own.current, around())).current;
  return <Moved value={movedAt}>{children}</Moved>;
}

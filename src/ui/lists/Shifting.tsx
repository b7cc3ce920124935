import type { ReactElement } from "react";
import { Standing } from "../buttons/Standing";
import { usePlaces } from "./usePlaces";

/** Around the rows of a short list that news may reorder, each with its key. */
export function Shifting({ children }: { children: ReactElement[] }) {
  const places = usePlaces(children, ({ key }) => key);
  return children.map((row, place) => (
    <Standing key={row.key} since={places[place]!}>
      {row}
    </Standing>
  ));
}

// The contract of `MapView`.
import type { ReactElement, Ref } from "react";

/** In degrees. */
export interface Point {
  latitude: number;
  longitude: number;
}

/** A centre, and how many degrees show around it in all. */
export interface Region extends Point {
  latitudeDelta: number;
  longitudeDelta: number;
}

export interface MapMarker {
  id: string;
  at: Point;
  /** What it shows, in words: for screen readers. */
  label: string;
  /** Stands on its place with the middle of its lower edge. It is drawn again only when `label` or `look` changes. */
  view: ReactElement;
  look?: string;
  /** Shown over it after a press. Plain text. */
  callout?: string;
  onPress?: () => void;
  onCalloutPress?: () => void;
}

/** A polygon from three points on, an open line below that. Taps go through it, to the map. */
export interface MapShape {
  id: string;
  points: Point[];
  stroke: string;
  fill: string;
}

export interface MapHandle {
  jumpTo(region: Region): void;
}

/** The map fills the view that holds it. */
export interface MapViewProps {
  ref?: Ref<MapHandle>;
  /** Read once. */
  start: Region;
  /** The address of other tiles than the map's own. Read once. */
  tiles?: string;
  /** It lies in a page that scrolls: a mouse's wheel is left to that. Read once. */
  isInPage?: boolean;
  markers?: MapMarker[];
  shapes?: MapShape[];
  /** Where the user has moved it to. Jumps aren't told. */
  onSettle?: (region: Region) => void;
  onPress?: (point: Point) => void;
  /** Draws, in its place, why there is no map; and a way to `retry`, where that can help. */
  renderProblem: (text: string, retry?: () => void) => ReactElement;
}

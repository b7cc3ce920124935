// Keeps the tags of neighbours from covering each other: those in the way of others rise on a stem.
import type { Point, Region } from "@/platform/map";

/** In dots: a pin, a tag with the gap below it, and the widest tag. */
export const PIN = { height: 26, row: 30, width: 150 };

export interface Pin {
  at: Point;
  /** How many tags it carries. */
  rows: number;
}

/** What `OrderPin` draws. */
export interface PinProps {
  tags: { text: string; color: string }[];
  /** The length of the stem between the pin and its tags. */
  lift: number;
}

/** The scale is known only roughly. */
const AIR = 4;

/** A longer stem no longer tells whose tag it carries. */
const HIGHEST = 6 * PIN.row;

/** Among more pins there is no free place to rise to. */
const MOST_PINS = 60;

/** By how many dots each pin's tags rise, while a map of this size shows the region. */
export function liftTags(pins: Pin[], region: Region, map: { width: number; height: number }): number[] {
  if (pins.length > MOST_PINS) return pins.map(() => 0);
  const squeeze = Math.cos((region.latitude * Math.PI) / 180);
  const perDegree = Math.min(map.height / region.latitudeDelta, map.width / (region.longitudeDelta * squeeze));
  const places = pins.map(({ at, rows }) => ({
    x: at.longitude * squeeze * perDegree,
    foot: at.latitude * perDegree + PIN.height,
    height: rows * PIN.row + AIR,
    lift: 0,
  }));

  // From the south, whose markers lie on top: a stem passes behind the tags that it rises above.
  const placed: typeof places = [];
  for (const place of [...places].sort((a, b) => a.foot - b.foot)) {
    let bottom = place.foot;
    for (const other of placed.sort((a, b) => a.foot + a.lift - (b.foot + b.lift))) {
      const itsBottom = other.foot + other.lift;
      const isInTheWay = Math.abs(other.x - place.x) < PIN.width && itsBottom < bottom + place.height;
      if (isInTheWay) bottom = Math.max(bottom, itsBottom + other.height);
    }
    if (bottom - place.foot <= HIGHEST) place.lift = Math.round(bottom - place.foot);
    placed.push(place);
  }
  return places.map(({ lift }) => lift);
}

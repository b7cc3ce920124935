// Keeps tags from covering their neighbours' points and tags: those in the way of others rise on a stem.
import type { Point, Region } from "@/platform/map";

/** In dots: a pin, a tag with the gap below it, and the widest tag. */
export const PIN = { height: 26, row: 30, width: 150 };

interface Pin {
  at: Point;
  /** How many tags it carries. Without any, it still isn't covered. */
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

  const points = places.map(({ x, foot }) => ({ x, width: PIN.height, bottom: foot - PIN.height, top: foot }));
  const tags: Box[] = [];
  // From the south, whose markers lie on top: a stem passes behind the tags that it rises above.
  for (const place of places.filter((_, at) => pins[at]!.rows).sort((a, b) => a.foot - b.foot)) {
    const { x, foot, height } = place;
    // In a crowd, a tag may cover another's point, but not its text.
    const lifts = [[...points, ...tags], tags].map((boxes) => findRoom(place, boxes) - foot);
    place.lift = Math.round(lifts.find((lift) => lift <= HIGHEST) ?? 0);
    tags.push({ x, width: PIN.width, bottom: foot + place.lift, top: foot + place.lift + height });
  }
  return places.map(({ lift }) => lift);
}

/** `x` is its middle. */
interface Box {
  x: number;
  width: number;
  bottom: number;
  top: number;
}

/** The lowest bottom, from the foot on, at which tags of this height cover none of the boxes. */
function findRoom({ x, foot, height }: { x: number; foot: number; height: number }, boxes: Box[]): number {
  let bottom = foot;
  for (const box of [...boxes].sort((a, b) => a.bottom - b.bottom)) {
    const isInTheWay = Math.abs(box.x - x) < (box.width + PIN.width) / 2 && box.bottom < bottom + height;
    if (isInTheWay) bottom = Math.max(bottom, box.top);
  }
  return bottom;
}

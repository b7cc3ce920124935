// The café's town and its island, which no other map has. `demo/townMap.ts` draws them.
import { exampleLocation } from "@/records/examples";

/** So many hundredths of a degree north and east of the café. */
export type Spot = [north: number, east: number];

/** How much shorter a degree is to the east than to the north. */
export const SQUEEZE = Math.cos((Number(exampleLocation.LATITUDE) * Math.PI) / 180);

/** The town lies around its bay like a fan: from here all streets lead inland, and the avenues run across them. */
const BAY: Spot = [-0.5, -9];
const TO_CAFE = [-BAY[0], -BAY[1] * SQUEEZE] as const;

/** In degrees, from the east to the north. Streets are numbered northwards, and the café's own is 0. */
export const directionOf = (street: number): number => (Math.atan2(...TO_CAFE) * 180) / Math.PI + street * 2;

/** Where a street meets an avenue. Avenues are numbered inland, from the café on. */
export function corner(street: number, avenue: number): Spot {
  const angle = (directionOf(street) * Math.PI) / 180;
  const away = Math.hypot(...TO_CAFE) + avenue / 5;
  return [BAY[0] + away * Math.sin(angle), BAY[1] + (away * Math.cos(angle)) / SQUEEZE];
}

/** An avenue's corners, from one street to another. */
export const along = (avenue: number, from: number, to: number): Spot[] =>
  count(from, to).map((street) => corner(street, avenue));

/** Both ends included, upwards or downwards. */
export const count = (from: number, to: number): number[] =>
  Array.from({ length: Math.abs(to - from) + 1 }, (_, at) => from + at * Math.sign(to - from));

/** The blocks between two streets and two avenues. */
export type Quarter = [fromStreet: number, toStreet: number, fromAvenue: number, toAvenue: number];

// biome-ignore format: a shape a line
export const islands: Spot[][] = [
  [[5.4, 0.6], [4.4, -0.8], [4.1, -2.4], [3.3, -1.6], [1.8, -0.7], [0.2, -0.6], [-1.2, -0.7], [-2.6, -1.1], [-3.5, -2.6], [-4.9, -2.1], [-6.2, 0],
    [-7.8, 3], [-7, 6.8], [-4.6, 9], [-2.5, 8.2], [-1, 10.4], [1.5, 9.4], [3, 10.6], [5.8, 8.8], [7.4, 5.4], [6.6, 2.4]],
  [[3.4, -6.6], [1.6, -5], [0.4, -5.7], [-1.6, -4.9], [-3.6, -6.6], [-3, -8.9], [-0.5, -9.8], [2.4, -9]],
  [[-4.6, -5], [-5, -4.2], [-5.6, -4.6], [-5.2, -5.4]],
];

// biome-ignore format: a shape a line
export const woods: Spot[][] = [
  [[2.6, -7.2], [0.6, -7], [-1, -6.6], [-2.6, -7.2], [-1.6, -8.8], [1.6, -8.4]],
  [[6.2, 4], [5.4, 7.4], [3.6, 8], [4.2, 6.4], [4.9, 3.2]],
  [[-4.4, 1.2], [-4.6, 4.6], [-6.4, 5.4], [-6.6, 2.4]],
  [[1, 7], [-0.8, 8.6], [-3.4, 7.6], [-2.4, 6.6]],
  [[4.2, 0.8], [3.4, 2.6], [2.8, 1.6]],
];

// biome-ignore format: a quarter a line
export const quarters: Quarter[] = [
  [-8, 7, -2, 9], [-12, -8, -2, 6], [7, 11, -1, 6], [-5, 5, 9, 10], // Alder Bay
  [-9, 3, 12, 18], [-12, -9, 13, 17], [3, 6, 13, 17], // Mill Hill
  [13, 18, -1, 5], // Gull Point
  [6, 10, 17, 21], // Fern Hollow
];
export const parks: Quarter[] = [
  [0, 3, 5, 8],
  [-7, -5, 3, 4],
  [-7, -5, 14, 16],
];

export const river: Spot[] = [[6, 1.8], [4.2, 1.9], ...along(11, 9, -8), [-3.2, 1.9], [-4, 0.6], [-4.6, -2.6]];
export const ferry: Spot[] = [corner(-6, -1), [-1.5, -3], [-1.3, -5.4]];
export const roads: Spot[][] = [
  [...along(2, 17, -12), [-4, 1], [-5, 2.4], [-6, 5], [-7, 6]],
  [corner(0, -2), corner(0, 9), corner(0, 18), [0.4, 7], [1, 9.4]],
  [corner(11, 2), [3.3, 2], ...along(18, 9, -10), [-4.4, 4], [-5, 2.4]],
  [ferry[2]!, [-0.6, -6.3], [1.8, -6]],
];

export const places: [name: string, at: Spot][] = [
  ["Alder Bay", [-1.7, 1]],
  ["Mill Hill", [-3.7, 4.6]],
  ["Gull Point", [4.5, -0.6]],
  ["Fern Hollow", [3.8, 5.3]],
];

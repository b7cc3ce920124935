// The town, as far as the maps services know it.
import type { Address } from "@/records/customers";
import { nearCafe } from "./zones";

/** The houses of a street lie in a row, from the first one's place on (see `nearCafe`). */
const streets: [name: string, town: string, zip: string, north: number, east: number, houses: number[]][] = [
  // In the zone "Harbor"
  ["Harbor Lane", "Alder Bay", "98399", 0.2, 0.1, [24, 31, 46, 58]],
  ["Cannery Street", "Alder Bay", "98399", -0.9, 0.4, [5, 12, 27, 40]],
  ["Maple Avenue", "Alder Bay", "98399", 0.9, 1.0, [110, 124, 152, 187]],
  ["School Road", "Alder Bay", "98399", -0.5, 1.5, [2, 15, 33]],
  // In the zone "Mill Hill"
  ["Old Mill Road", "Alder Bay", "98398", -0.6, 3.6, [9, 21, 64, 77]],
  ["Orchard Way", "Alder Bay", "98398", -2.4, 3.9, [301, 318, 342, 360]],
  ["Cedar Court", "Alder Bay", "98398", 0.2, 4.2, [3, 8, 14]],
  // Outside of both
  ["Lighthouse Road", "Gull Point", "98397", 3.4, -0.9, [1, 17, 42]],
  ["Ridge Drive", "Fern Hollow", "98396", 3.0, 4.6, [700, 745, 812]],
];

export const townAddresses: Address[] = [
  ...streets.flatMap(([street, CITY, ZIPCODE, north, east, houses]) =>
    houses.map((house, at) => address(`${house} ${street}`, CITY, ZIPCODE, north + at * 0.08, east + at * 0.25)),
  ),
  address("Ferry Landing", "Alder Bay", "98399", -1.2, -0.4), // it has no number
];

/** Those that the café delivers to. */
export const addressesInZones = townAddresses.filter(
  ({ CITY, LINE_ONE }) => CITY === "Alder Bay" && /^\d/.test(LINE_ONE),
);

function address(LINE_ONE: string, CITY: string, ZIPCODE: string, north: number, east: number): Address {
  return { LINE_ONE, LINE_TWO: null, CITY, STATE: "WA", ZIPCODE, NOTES: null, ...nearCafe(north, east) };
}

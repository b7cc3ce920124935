// The town, as far as the maps services know it.
import type { Address } from "@/records/customers";
import { corner, type Spot } from "./town";
import { nearCafe } from "./zones";

/** The houses of a street lie inland of its first one, whose place the numbers tell (see `corner`). */
export const streets: [name: string, town: string, zip: string, street: number, avenue: number, houses: number[]][] = [
  // In the zone "Harbor"
  ["Harbor Lane", "Alder Bay", "98399", 0, 1, [24, 31, 46, 58]],
  ["Cannery Street", "Alder Bay", "98399", -4, 1, [5, 12, 27, 40]],
  ["Maple Avenue", "Alder Bay", "98399", 5, 4, [110, 124, 152, 187]],
  ["School Road", "Alder Bay", "98399", -6, 5, [2, 15, 33]],
  // In the zone "Mill Hill"
  ["Old Mill Road", "Alder Bay", "98398", -3, 12, [9, 21, 64, 77]],
  ["Orchard Way", "Alder Bay", "98398", -8, 14, [301, 318, 342, 360]],
  ["Cedar Court", "Alder Bay", "98398", 1, 14, [3, 8, 14]],
  // Outside of both
  ["Lighthouse Road", "Gull Point", "98397", 15, 2, [1, 17, 42]],
  ["Ridge Drive", "Fern Hollow", "98396", 8, 18, [700, 745, 812]],
];

export const townAddresses: Address[] = [
  ...streets.flatMap(([name, CITY, ZIPCODE, street, avenue, houses]) =>
    houses.map((house, at) => address(`${house} ${name}`, CITY, ZIPCODE, corner(street, avenue + at * 0.8))),
  ),
  address("Ferry Landing", "Alder Bay", "98399", corner(-6, -1)), // it has no number
];

/** Those that the café delivers to. */
export const addressesInZones = townAddresses.filter(
  ({ CITY, LINE_ONE }) => CITY === "Alder Bay" && /^\d/.test(LINE_ONE),
);

export function address(LINE_ONE: string, CITY: string, ZIPCODE: string, spot: Spot): Address {
  return { LINE_ONE, LINE_TWO: null, CITY, STATE: "WA", ZIPCODE, NOTES: null, ...nearCafe(...spot) };
}

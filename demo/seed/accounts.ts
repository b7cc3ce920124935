import { exampleLocation } from "@/records/examples";
import type { Location } from "@/records/shop";

/** The account's second café, with the same menu. */
export const exampleSecondLocation: Location = {
  ...exampleLocation,
  ID: 13,
  NAME: "Marigold at the Mill",
  ADDRESS: "4 Old Mill Road",
};

/** Who may sign in, by phone: the owner, an employee without a location, and somebody who wrote STOP. */
export const accounts = [
  { ID: 1, PHONE: "14155550134", NAME: "Mara Lindqvist", LOCATIONS: [exampleLocation, exampleSecondLocation] },
  { ID: 2, PHONE: "14155550135", NAME: "Ines Duarte", LOCATIONS: [] },
  { ID: 3, PHONE: "14155550136", NAME: "Theo Okafor Bell", LOCATIONS: [exampleLocation], UNSUBSCRIBED: true },
];

export type Account = (typeof accounts)[number];

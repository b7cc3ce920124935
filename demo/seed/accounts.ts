import { exampleLocation } from "@/records/examples";
import type { Location } from "@/records/shop";

const here = Intl.DateTimeFormat().resolvedOptions().timeZone;
/** Whoever tries the café on their own machine has it in town. A server in UTC doesn't say where its café is. */
const TIMEZONE = here === "UTC" ? exampleLocation.TIMEZONE : here;

const firstLocation: Location = { ...exampleLocation, TIMEZONE };

/** The account's second café, with the same menu. */
export const exampleSecondLocation: Location = {
  ...firstLocation,
  ID: 13,
  NAME: "Marigold at the Mill",
  ADDRESS: "4 Old Mill Road",
};

/** Who may sign in, by phone: the owner, an employee without a location, and somebody who wrote STOP. */
export const accounts = [
  { ID: 1, PHONE: "14155550134", NAME: "Mara Lindqvist", LOCATIONS: [firstLocation, exampleSecondLocation] },
  { ID: 2, PHONE: "14155550135", NAME: "Ines Duarte", LOCATIONS: [] },
  { ID: 3, PHONE: "14155550136", NAME: "Theo Okafor Bell", LOCATIONS: [firstLocation], UNSUBSCRIBED: true },
];

export type Account = (typeof accounts)[number];

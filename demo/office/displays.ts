// The customers' displays, and the register that each of them follows.

import { exampleDevices, exampleLocation, OPENED } from "@/records/examples";
import type { FrontDisplay } from "@/records/shop";
import type { Database } from "./database";
import type { Located } from "./located";
import type { Office } from "./office";
import { seededTokens } from "./secrets";

export type OfficeDisplay = Located<Omit<FrontDisplay, "DEVICE_NAME">>;

export function displayTables(db: Database) {
  const secretOf = seededTokens(db, "secret");
  const example = (ID: number, DEVICE_ID: number, ENABLED: 0 | 1): OfficeDisplay => ({
    ID,
    UNIQUE_ID: `display_example${ID}`,
    SECRET_ID: secretOf(ID),
    LOCATION_ID: exampleLocation.ID,
    DEVICE_ID,
    ENABLED,
    DATE_UPDATED: OPENED,
  });
  const { front, bar } = exampleDevices;
  return { displays: db.table<OfficeDisplay>("displays", [example(1, front.ID, 1), example(2, bar.ID, 0)]) };
}

/** The display that a tablet says it is, while that is switched on. */
export const findPaired = (office: Office, pairing: { UNIQUE_ID?: unknown; SECRET_ID?: unknown }) =>
  office.displays.find(
    ({ UNIQUE_ID, SECRET_ID, ENABLED }) =>
      ENABLED && UNIQUE_ID === pairing.UNIQUE_ID && SECRET_ID === pairing.SECRET_ID,
  );

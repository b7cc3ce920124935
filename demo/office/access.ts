// Who is signed in, and on which devices.

import type { Time } from "@/records/common";
import { exampleDevices, exampleLocation } from "@/records/examples";
import type { Device } from "@/records/shop";
import type { Database } from "./database";
import { seededTokens } from "./secrets";

export type OfficeDevice = Device & { LOCATION_ID: number };

export const accessTables = (db: Database) => ({
  /** Who is signed in, by user token. An expired one is told so, once it asks. */
  sessions: db.table<{ ID: string; ACCOUNT: number; EXPIRED?: boolean }>("sessions", []),
  /** Codes that were sent and not yet typed. */
  logins: db.table<{ ID: string; PHONE: string; CODE: string; TRIES: number; DATE: Time }>("logins", []),
  devices: db.table<OfficeDevice>("devices", firstDevices(db)),
});

function firstDevices(db: Database): OfficeDevice[] {
  const tokenOf = seededTokens(db, "device");
  const { ID: LOCATION_ID } = exampleLocation;
  return Object.values(exampleDevices).map((device) => ({ ...device, UNIQUE_ID: tokenOf(device.ID), LOCATION_ID }));
}

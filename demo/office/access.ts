// Who is signed in, and on which devices.

import type { Time } from "@/records/common";
import { exampleDevices, exampleLocation } from "@/records/examples";
import type { Device } from "@/records/shop";
import type { Database } from "./database";

export type OfficeDevice = Device & { LOCATION_ID: number };

export const accessTables = (db: Database) => ({
  /** Who is signed in, by user token. An expired one is told so, once it asks. */
  sessions: db.table<{ ID: string; ACCOUNT: number; EXPIRED?: boolean }>("sessions", []),
  /** Codes that were sent and not yet typed. */
  logins: db.table<{ ID: string; PHONE: string; CODE: string; TRIES: number; DATE: Time }>("logins", []),
  devices: db.table<OfficeDevice>("devices", Object.values(exampleDevices).map(inLocation)),
});

const inLocation = (device: Device): OfficeDevice => ({ ...device, LOCATION_ID: exampleLocation.ID });

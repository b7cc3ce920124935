import type { Time } from "@/records/common";
import type { Office } from "../office/office";

/** Today's seeded tickets are numbered above it, and above those the ones that are made while the demo runs. */
export const LAST_PAST_ID = 1_400_000;

const START = Date.now();

/** The `ID` for a seeded ticket of up to eleven weeks ago. Lists go by it, so it has to rise with the time. */
export function pastTicketID({ tickets }: Office, time: Time): number {
  let id = LAST_PAST_ID - Math.max(Math.ceil((START - time) / 5000), 0);
  while (tickets.get(id)) id--;
  return id;
}

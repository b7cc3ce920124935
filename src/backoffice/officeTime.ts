import { storage } from "@/platform/storage";
import type { Time } from "@/records/common";
import { ignore } from "@/values/ignore";

/** What lies within is the time that a reply takes. */
const TRAVEL = 10_000;
/** People set a clock by the minute. */
const BY_HAND = 90_000;

/** How far this device's clock was ahead of the back office's, and when by that clock the app would have started. */
let noted = { lead: 0, start: Number.NaN };
const startTime = () => Date.now() - performance.now();

const SAVED = "clockLead";
let savedLead = 0;

/** Takes the `Date` of a reply, and when that was asked for. A browser may keep the date to itself. */
export function noteOfficeTime(date: string | null, asked: Time): void {
  const ahead = Date.now() - Date.parse(date ?? "");
  if (Number.isNaN(ahead) || Date.now() - asked > TRAVEL) return;
  const lead = Math.abs(ahead) > TRAVEL ? ahead : 0;
  noted = { lead, start: startTime() };
  if (Math.abs(lead - savedLead) < TRAVEL) return;
  savedLead = lead;
  storage.set(SAVED, String(lead)).catch(ignore);
}

/** After a restart: without a connection, nothing else tells that the clock is wrong. */
export async function recallOfficeTime(): Promise<void> {
  const lead = Number(await storage.get(SAVED).catch(() => null));
  if (!Number.isNaN(noted.start) || Number.isNaN(lead)) return;
  savedLead = lead;
  noted = { lead, start: startTime() };
}

/** Now, for what is compared with times that the back office has set: a tablet's clock may be wrong by hours. */
export const officeTime = (): Time => Date.now() - (isSetRight() ? 0 : noted.lead);

/** Until the next reply, a clock that somebody has set counts as it is. */
function isSetRight(): boolean {
  const moved = startTime() - noted.start;
  if (moved < -TRAVEL) return true;
  // An Android tablet's sleep moves it, too, but hardly by just as much as the clock was wrong.
  return moved > TRAVEL && Math.abs(moved + noted.lead) < BY_HAND;
}

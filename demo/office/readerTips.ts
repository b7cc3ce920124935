// What a location's card readers ask their customers for.
import type { Cents } from "@/records/common";
import { exampleLocation } from "@/records/examples";
import type { ReaderTipSettings } from "@/records/readers";
import { exampleSecondLocation } from "../seed/accounts";
import type { Database } from "./database";
import type { Office } from "./office";

const TIPS: ReaderTipSettings = {
  percentages: [15, 18, 20],
  fixed_amounts: [100, 200, 300],
  smart_tip_threshold: 1000,
};

export const readerTipTables = (db: Database) => ({
  /** By location; one that isn't here asks for none. */
  readerTips: db.table<{ ID: number; TIPS: ReaderTipSettings }>(
    "readerTips",
    [exampleLocation, exampleSecondLocation].map(({ ID }) => ({ ID, TIPS })),
  ),
});

/** The tips that the reader of a device offers on a payment; a fixed one has no percentage. */
export function offeredTips(office: Office, device: number, payment: Cents): { percent?: number; amount: Cents }[] {
  const tips = office.readerTips.get(office.devices.get(device)?.LOCATION_ID ?? 0)?.TIPS;
  if (!tips) return [];
  if (payment < tips.smart_tip_threshold) return tips.fixed_amounts.map((amount) => ({ amount }));
  return tips.percentages.map((percent) => ({ percent, amount: Math.round((payment * percent) / 100) }));
}

import type { TipChoice } from "@/records/checkout";
import type { Cents } from "@/records/common";
import { type LocationSettings, locationSetting } from "@/records/settings";
import { decimalToDollars, roundCents, toDollars } from "@/values/money";

/** The tips that the location suggests for a ticket. Percentages are those of one payment, where it is split. */
export function getTicketTipAmounts(settings: LocationSettings, ticketTotal: Cents, total = ticketTotal): TipChoice[] {
  const isSmall =
    Number(locationSetting(settings, "SMALL_TICKET_TIPS")) === 1 &&
    ticketTotal < Number(locationSetting(settings, "MAXIMUM_SMALL_TICKET_AMOUNT"));
  const options = locationSetting(settings, isSmall ? "SMALL_TICKET_TIP_OPTIONS" : "TIP_OPTIONS");
  return readOptions(options).map((label) => {
    const isPercent = label.endsWith("%");
    const amount = isPercent ? roundCents((total * Number.parseInt(label, 10)) / 100) : decimalToDollars(label);
    return { total: total + amount, label, amount, str: isPercent ? toDollars(amount, true) : `$${label}` };
  });
}

function readOptions(json: string): string[] {
  try {
    const options: unknown = JSON.parse(json);
    return Array.isArray(options) ? options.map(String) : [];
  } catch {
    return [];
  }
}

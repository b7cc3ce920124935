// The café's trade in the days before today, the same each time. The kitchen is done with all of it, and it leaves
// today's stock, points and drawers alone.
import { HOUR, MINUTE, type Time } from "@/records/common";
import { exampleLocation } from "@/records/examples";
import type { Location } from "@/records/shop";
import type { Office } from "../office/office";
import { atShopTime, shopTime } from "../office/shopTime";
import { makeDice } from "./dice";
import { type Occasion, seedSale } from "./pastSale";

/** Does nothing where there are tickets already. */
export function seedHistory(office: Office, days = 14, locations: Location[] = [exampleLocation]): void {
  if (office.tickets.list().length) return;
  const sales = locations.flatMap((location) =>
    Array.from({ length: days }, (_, at) => salesOf(location, days - at)).flat(),
  );
  // It is settled at the end of the shift.
  const tab = {
    location: locations[0]!,
    ago: 0,
    time: Date.now() - 50 * MINUTE,
    dice: makeDice(1),
    occasion: "held" as const,
  };
  office.db.change(() => {
    for (const sale of [...sales, tab].sort((a, b) => a.time - b.time)) seedSale(office, sale);
  });
}

/** How many come in each hour from seven o'clock on: for breakfast and for lunch, and later at the weekend. */
const WEEKDAY = [8, 12, 7, 4, 6, 11, 7, 4, 3];
const WEEKEND = [2, 6, 11, 12, 10, 12, 9, 6, 4];

/** What happened once, so many days ago. The two weeks repeat, but for the cards that are still held. */
const occasions: Record<number, Occasion[]> = {
  0: ["third party"],
  1: ["held", "line refunded"],
  2: ["held"],
  3: ["voided"],
  4: ["held", "amount refunded"],
  5: ["voucher"],
  6: ["invoice"],
  7: ["third party"],
  8: ["line refunded"],
  9: ["refunded"],
  12: ["amount refunded", "voucher"],
};

function salesOf(location: Location, ago: number) {
  const dice = makeDice(location.ID * 1000 + ago);
  const opening = atShopTime(location.ID, ago, 7);
  const weekday = new Date(shopTime(opening, location.ID)).getUTCDay();
  const busy = (location.ID === exampleLocation.ID ? 0.85 : 0.5) + dice.roll() * 0.3;
  const times: Time[] = (weekday % 6 ? WEEKDAY : WEEKEND).flatMap((guests, hour) =>
    Array.from({ length: Math.round(guests * busy) }, () => opening + Math.floor((hour + dice.roll()) * HOUR)),
  );
  const special = (occasions[ago % 14] ?? []).filter((occasion) => occasion !== "held" || ago < 14);
  // They fall into the middle of the day.
  return times.map((time, at) => ({ location, ago, time, dice, occasion: special[at - Math.floor(times.length / 2)] }));
}

import type { Time } from "@/records/common";
import type { Location } from "@/records/shop";
import { dayjs } from "@/values/dates";
import { Slip } from "./Slip";

/** Begins a slip that stays in the shop: where and when it is from, and its title between two lines. */
export function letterhead(location: Location | null, time: Time, ...title: string[]): Slip {
  const slip = new Slip().feed(4);
  if (location) {
    const { NAME, ADDRESS, CITY, STATE, ZIPCODE } = location;
    slip.print(NAME, { align: "center", tall: true });
    slip.print([ADDRESS, `${CITY} ${STATE}, ${ZIPCODE}`, ""], { align: "center" });
  }
  slip.row(dayjs(time).format("ddd MMMM Do"), dayjs(time).format("h:mma")).rule();
  return slip.print(title, { align: "center" }).rule();
}

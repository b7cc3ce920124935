import type { Device, Location } from "@/records/shop";
import { dayjs } from "@/values/dates";
import { Slip } from "./Slip";

/** Shows that a printer works, and for which device. */
export function composeTestPage(location: Location | null, device: Device | null): Slip {
  const slip = new Slip().feed(4);
  if (location) {
    const { NAME, ADDRESS, CITY, STATE, ZIPCODE } = location;
    slip.print(NAME, { align: "center", tall: true });
    slip.print(`${ADDRESS}\n${CITY} ${STATE}, ${ZIPCODE}\n`, { align: "center" });
  }
  slip.row(dayjs().format("ddd MMMM Do"), dayjs().format("h:mma")).rule();
  slip.print(`Printer Setup\nDevice: ${device?.NAME ?? ""}`, { align: "center" }).rule();
  return slip.feed(5).cut();
}

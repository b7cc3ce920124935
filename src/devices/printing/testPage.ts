import { officeTime } from "@/backoffice/officeTime";
import type { Device, Location } from "@/records/shop";
import { letterhead } from "./letterhead";
import type { Slip } from "./Slip";

/** Shows that a printer works, and for which device. */
export const composeTestPage = (location: Location | null, device: Device | null): Slip =>
  letterhead(location, officeTime(), "Printer Setup", `Device: ${device?.NAME ?? ""}`)
    .feed(5)
    .cut();

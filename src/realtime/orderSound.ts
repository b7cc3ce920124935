import type { Product } from "@/records/menu";
import { type DeviceSettings, deviceSetting } from "@/records/settings";
import type { TicketRecord } from "@/records/tickets";
import { makeKitchen } from "@/store/kitchenTickets";

/** Whether this device rings for a ticket: where that is switched on, for products that its kitchen screen has to make. */
export function ringsFor(ticket: TicketRecord, settings: DeviceSettings, products: Product[]): boolean {
  if (deviceSetting(settings, "CHECKOUT_SOUND") !== "1") return false;
  const isFromOutside = ticket.PLATFORM === "WEB" || ticket.PLATFORM === "MOBILE";
  if (!isFromOutside && deviceSetting(settings, "CHECKOUT_MOBILE_SOUND") !== "0") return false;
  const { takes, showsLine } = makeKitchen(settings, products);
  return (
    takes(ticket) && ticket.ITEMS?.some((line) => line.TYPE === "PRODUCT" && !line.DATE_COMPLETED && showsLine(line))
  );
}

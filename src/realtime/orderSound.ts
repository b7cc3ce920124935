import { deviceSetting } from "@/records/settings";
import type { TicketRecord } from "@/records/tickets";
import { makeKitchen } from "@/store/kitchenTickets";
import type { RootState } from "@/store/reducer";

/** Whether this device rings for a ticket: where that is switched on, for products that its kitchen screen has to make. */
export function ringsFor(ticket: TicketRecord, { shop, menu }: RootState): boolean {
  const settings = shop.deviceSettings;
  if (deviceSetting(settings, "CHECKOUT_SOUND") !== "1") return false;
  const isFromOutside = ticket.PLATFORM === "WEB" || ticket.PLATFORM === "MOBILE";
  if (!isFromOutside && deviceSetting(settings, "CHECKOUT_MOBILE_SOUND") !== "0") return false;
  const { takes, showsLine } = makeKitchen(settings, { ...menu, devices: shop.devices });
  return (
    takes(ticket) && ticket.ITEMS?.some((line) => line.TYPE === "PRODUCT" && !line.DATE_COMPLETED && showsLine(line))
  );
}

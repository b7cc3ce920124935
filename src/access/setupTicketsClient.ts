import { getConfig, getKestrelTicketsMode, VERSION } from "@/backoffice/config";
import { setupKestrelTickets } from "@/backoffice/tickets";
import { getStore } from "@/running";

/** Tells the tickets service which device this is: at every start, and once the device is bound. */
export function setupTicketsClient(): void {
  const { device, location, token, kiosk } = getStore()!.getState().auth;
  setupKestrelTickets({
    device,
    location,
    account: token,
    platform: kiosk ? "KIOSK" : "POS",
    product: "TAVERO",
    mode: getKestrelTicketsMode(),
    application: getConfig().APPLICATION_KEY,
    version: VERSION,
  });
}

// The counts of products. What comes of a change reaches the store by the back office's events.
import type { InventoryExpiry } from "@/records/stock";
import { request } from "./request";

/** Takes the expired stock off the count. */
export const confirmExpiry = ({ ID, QUANTITY }: InventoryExpiry) =>
  request(`inventory/expiry/${ID}`, "POST", { QUANTITY });

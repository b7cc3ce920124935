// Orders and daily tabs of the older model, and what the shop's own receiver has been told of them.
import type { Time } from "@/records/common";
import { exampleLocation } from "@/records/examples";
import type { LegacyOrder } from "@/records/legacyOrders";
import type { Call } from "../call";
import type { Database } from "./database";

export const legacyOrderTables = (db: Database) => ({
  /** All of the first location. A daily tab has the `TICKET_TYPE` "TAB". */
  legacyOrders: db.table<LegacyOrder>("legacyOrders", []),
  webhookPosts: db.table<{ ID: number; DATE: Time; KEY: string; VALUE: unknown }>("webhookPosts", []),
});

export const isTab = ({ TICKET_TYPE }: LegacyOrder) => TICKET_TYPE === "TAB";

export const legacyOrderCache = ({ office, location }: Call) => ({
  dailyTabs: location.ID === exampleLocation.ID ? office.legacyOrders.filter(isTab) : [],
});

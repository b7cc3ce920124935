/*
 * Reads and edits the customer displays through `request`; `listOf` turns a null reply into an
 * empty list.
 */
import type { FrontDisplay } from "@/records/shop";
import { listOf } from "./fillGaps";
import { request } from "./request";

/**
 * `ENABLED` is required, so a change of the device alone must restate it.
 */
type DisplayChanges = Pick<FrontDisplay, "DEVICE_ID"> & { ENABLED: "1" | "0" };

/** The customer displays of the location. */
export const displays = {
  list: () => listOf(request<FrontDisplay[]>("displays")),
  create: (DEVICE_ID: number | null) => request<FrontDisplay>("displays/", "POST", { DEVICE_ID }),
  change: (id: number, changes: DisplayChanges) => request<FrontDisplay>(`displays/${id}`, "PATCH", changes),
  remove: (id: number) => request(`displays/${id}`, "DELETE", {}),
};

import { createZone, saveZone, saveZonePoints, type ZoneFields } from "@/backoffice/delivery";
import type { DeliveryZone } from "@/records/delivery";
import { addDeliveryZone, mergeDeliveryZone, saveDeliveryZone } from "@/store/slices/delivery";
import { storeReply } from "@/store/whileBound";

export const createDeliveryZone = (zone: Parameters<typeof createZone>[0]) =>
  storeReply(createZone(zone), addDeliveryZone);

/** Only these fields: no event tells of a zone, so the others may have been changed on another device long ago. */
export const changeDeliveryZone = (id: number, fields: Partial<ZoneFields>) =>
  storeReply(saveZone(id, fields), saveDeliveryZone);

export const drawDeliveryZone = ({ ID, POINTS }: Pick<DeliveryZone, "ID" | "POINTS">) =>
  storeReply(saveZonePoints({ ID, POINTS }), () => mergeDeliveryZone({ ID, POINTS }));

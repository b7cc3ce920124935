import { createZone, saveZone, saveZonePoints, type ZoneFields } from "@/backoffice/delivery";
import type { DeliveryZone } from "@/records/delivery";
import { hasId } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";
import { addDeliveryZone, mergeDeliveryZone, saveDeliveryZone } from "@/store/slices/delivery";
import { storeReply } from "@/store/whileBound";
import { readLocation } from "../session/readLocation";

export const createDeliveryZone = (zone: Parameters<typeof createZone>[0]) =>
  storeReply(createZone(zone), addDeliveryZone);

/** They go together, and no event tells of a zone: what another device has changed is read first, and stays. */
export const changeDeliveryZone =
  (id: number, changes: Partial<ZoneFields>): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    await dispatch(readLocation());
    const { NAME, ENABLED, MIN_ORDER, ...zone } = getState().delivery.zones.find(hasId(id))!;
    const { DELIVERY_FEE, DELIVERY_FEE_MILE, MILE_COMPENSATION, DELIVERY_COMPENSATION } = zone;
    const amounts = { MIN_ORDER, DELIVERY_FEE, DELIVERY_FEE_MILE, MILE_COMPENSATION, DELIVERY_COMPENSATION };
    await dispatch(storeReply(saveZone(id, { NAME, ENABLED, ...amounts, ...changes }), saveDeliveryZone));
  };

export const drawDeliveryZone = ({ ID, POINTS }: Pick<DeliveryZone, "ID" | "POINTS">) =>
  storeReply(saveZonePoints({ ID, POINTS }), () => mergeDeliveryZone({ ID, POINTS }));

import { createZone, saveZone, saveZonePoints, type ZoneFields } from "@/backoffice/delivery";
import type { DeliveryZone } from "@/records/delivery";
import { merge } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";
import { addDeliveryZone, saveDeliveryZone, updateDeliveryZones } from "@/store/slices/delivery";
import { whileBound } from "@/store/whileBound";

export const createDeliveryZone =
  (zone: Parameters<typeof createZone>[0]): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    dispatch(addDeliveryZone(await whileBound(getState, createZone(zone))));
  };

/** Only these fields: no event tells of a zone, so the others may have been changed on another device long ago. */
export const changeDeliveryZone =
  (id: number, fields: Partial<ZoneFields>): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    dispatch(saveDeliveryZone(await whileBound(getState, saveZone(id, fields))));
  };

export const drawDeliveryZone =
  ({ ID, POINTS }: Pick<DeliveryZone, "ID" | "POINTS">): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    await whileBound(getState, saveZonePoints({ ID, POINTS }));
    dispatch(updateDeliveryZones(merge(getState().delivery.zones, { ID, POINTS })));
  };

import type { Device } from "@/records/shop";
import { change, hasId } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";
import { updateShop } from "@/store/slices/shop";
import { saveSettings } from "../session/saveSettings";

/** Kitchen screens read the colour from the devices' records, which no event renews: this device's own follows here. */
export const saveDeviceColor =
  (color: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    await dispatch(saveSettings("device", { DEVICE_COLOR: color }));
    const { device, devices } = getState().shop;
    if (!device) return;
    const paint = (own: Device) => ({ ...own, SETTINGS: { ...own.SETTINGS, DEVICE_COLOR: { _VALUE: color } } });
    dispatch(updateShop({ device: paint(device), devices: change(devices, hasId(device.ID), paint) }));
  };

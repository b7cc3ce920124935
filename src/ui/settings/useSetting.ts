import { useDispatch, useSelector } from "react-redux";
import type { SettingKey, SettingValue } from "@/records/settings";
import { type SettingsChanges, saveSettings } from "@/store/actions/session/saveSettings";
import type { Dispatch, RootState } from "@/store/reducer";
import { tellError } from "./tellError";

/** One setting of the location, or of this device: what is stored, and how to save another value. "" is none. */
export function useSetting<OfDevice extends boolean = false>(key: SettingKey<OfDevice> | "", device?: OfDevice) {
  const stored = useSelector(({ shop }: RootState) => (device ? shop.deviceSettings : shop.settings)[key]);
  const save = useSaveSettings(device);
  return [stored, (value: SettingValue) => save({ [key]: value })] as const;
}

/** How every control saves: it resolves with whether the back office took it, and the user is told when not. */
export function useSaveSettings(device?: boolean) {
  const dispatch = useDispatch<Dispatch>();
  return async (changes: SettingsChanges): Promise<boolean> => {
    try {
      await dispatch(saveSettings(device ? "device" : "location", changes));
      return true;
    } catch {
      tellError();
      return false;
    }
  };
}

import { playSoundFile } from "@/platform/sounds";
import { deviceSetting } from "@/records/settings";
import { SOUND_TYPE, SOUNDS } from "@/records/sounds";
import type { Thunk } from "@/store/reducer";
import { asyncTimeout } from "@/values/wait";

/**
 * Rings for a `SOUND_TYPE`, with the sound and as often as this device's settings say. Any other name is a file's own.
 * Resolves when the last ring is over.
 */
export const playSound =
  (type: string, playOnce = false): Thunk<Promise<void>> =>
  async (_, getState) => {
    const { deviceSettings } = getState().shop;
    const chosen: Record<string, string> = {
      [SOUND_TYPE.ORDER_INCOMING]: deviceSetting(deviceSettings, "SOUND_INCOMING_ORDER"),
      [SOUND_TYPE.ORDER_PENDING]: deviceSetting(deviceSettings, "SOUND_PENDING_ORDER"),
    };
    const file = SOUNDS[chosen[type] as keyof typeof SOUNDS] ?? type;
    const loops = Number.parseInt(deviceSetting(deviceSettings, "SOUND_LOOPS"), 10);
    const count = playOnce || Number.isNaN(loops) ? 1 : loops;
    for (let played = 0; played < count; played++) {
      playSoundFile(file);
      await asyncTimeout(1500);
    }
  };

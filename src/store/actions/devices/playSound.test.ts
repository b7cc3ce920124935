import { playSoundFile } from "@/platform/sounds";
import type { DeviceSettings } from "@/records/settings";
import { SOUND_TYPE } from "@/records/sounds";
import type { RootState } from "@/store/reducer";
import { playSound } from "./playSound";

jest.mock("@/platform/sounds", () => ({ playSoundFile: jest.fn() }));

const { ORDER_INCOMING, ORDER_PENDING } = SOUND_TYPE;
const cases: [settings: DeviceSettings, type: string, once: boolean, plays: string[]][] = [
  [{}, ORDER_INCOMING, false, ["note1"]],
  [{ SOUND_INCOMING_ORDER: "DING", SOUND_LOOPS: "3" }, ORDER_INCOMING, false, ["ding", "ding", "ding"]],
  [{ SOUND_INCOMING_ORDER: "DING", SOUND_LOOPS: "3" }, ORDER_INCOMING, true, ["ding"]],
  [{ SOUND_INCOMING_ORDER: "DING", SOUND_PENDING_ORDER: "GONG" }, ORDER_PENDING, false, ["note2"]],
  [{ SOUND_LOOPS: "often" }, "marimba", false, ["marimba"]],
  [{ SOUND_LOOPS: "0" }, ORDER_INCOMING, false, []],
];
test.each(cases)("with %j, %s (once: %s) plays %j", async (deviceSettings, type, once, plays) => {
  jest.useFakeTimers({ now: 0 });
  const files: string[] = [];
  jest.mocked(playSoundFile).mockImplementation((file) => {
    expect(Date.now()).toBe(files.length * 1500);
    files.push(file);
  });
  const playing = playSound(type, once)(jest.fn(), () => ({ shop: { deviceSettings } }) as RootState);
  await jest.runAllTimersAsync();
  await playing;
  expect(files).toEqual(plays);
  expect(Date.now()).toBe(plays.length * 1500);
  jest.useRealTimers();
});

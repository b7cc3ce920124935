import { type AudioPlayer, createAudioPlayer, setAudioModeAsync } from "expo-audio";
import { ignore } from "@/values/ignore";
import type { PlaySoundFile, SoundName } from "./contracts";
import { soundFiles } from "./soundFiles";

const players: Record<string, AudioPlayer> = {};

/** An order is heard on an iPad that is set to silent, too, and the shop's music goes on. */
let mode: Promise<void> | undefined;

export const playSoundFile: PlaySoundFile = (name) => {
  const file = soundFiles[name as SoundName];
  if (!file) return;
  mode ??= setAudioModeAsync({ playsInSilentMode: true, interruptionMode: "mixWithOthers" }).catch(ignore);
  mode.then(() => {
    players[name] ??= createAudioPlayer(file() as number);
    players[name].seekTo(0);
    players[name].play();
  });
};

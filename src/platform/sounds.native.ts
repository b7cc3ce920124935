import { type AudioPlayer, createAudioPlayer, setAudioModeAsync } from "expo-audio";
import { ignore } from "@/values/ignore";
import type { PlaySoundFile, SoundName } from "./contracts";
import { soundFiles } from "./soundFiles";

/** An order is heard on an iPad that is set to silent, too, and the shop's music goes on. */
const MODE = {
  playsInSilentMode: true,
  interruptionMode: "mixWithOthers",
  shouldPlayInBackground: false,
  shouldRouteThroughEarpiece: false,
  allowsBackgroundRecording: false,
} as const;

let ready: Promise<void> | undefined;
const players: Record<string, AudioPlayer> = {};

export const playSoundFile: PlaySoundFile = async (name) => {
  const file = soundFiles[name as SoundName];
  if (!file) return;
  ready ??= setAudioModeAsync(MODE).catch(ignore);
  await ready;
  players[name] ??= createAudioPlayer(file() as number);
  players[name].seekTo(0);
  players[name].play();
};

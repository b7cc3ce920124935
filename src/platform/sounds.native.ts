import { type AudioPlayer, createAudioPlayer } from "expo-audio";
import type { PlaySoundFile, SoundName } from "./contracts";
import { soundFiles } from "./soundFiles";

const players: Record<string, AudioPlayer> = {};

export const playSoundFile: PlaySoundFile = (name) => {
  const file = soundFiles[name as SoundName];
  if (!file) return;
  players[name] ??= createAudioPlayer(file() as number);
  players[name].seekTo(0);
  players[name].play();
};

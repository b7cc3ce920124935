import { ignore } from "@/values/ignore";
import type { PlaySoundFile, SoundName } from "./contracts";
import { soundFiles } from "./soundFiles";

export const playSoundFile: PlaySoundFile = (name) => {
  const file = soundFiles[name as SoundName];
  if (!file || typeof Audio === "undefined") return;
  // A browser stays silent until the page was touched once.
  new Audio(file() as string).play().catch(ignore);
};

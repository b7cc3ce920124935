/*
 * Maps each sound's name to a function that loads its file. The players cast the result: to a
 * number on a tablet, to an address in a browser.
 */
import type { SoundName } from "./contracts";

/** Each is read when it is first played. */
export const soundFiles: Record<SoundName, () => unknown> = {
  // The paths are written out because the bundler has to find them when it builds.
  note1: () => require("../../assets/sounds/note1.mp3"),
  note2: () => require("../../assets/sounds/note2.mp3"),
  beep_boop: () => require("../../assets/sounds/beep_boop.mp3"),
  ding: () => require("../../assets/sounds/ding.mp3"),
  double_bing: () => require("../../assets/sounds/double_bing.mp3"),
  lofi: () => require("../../assets/sounds/lofi.mp3"),
  marimba: () => require("../../assets/sounds/marimba.mp3"),
  ouch: () => require("../../assets/sounds/ouch.mp3"),
  phone: () => require("../../assets/sounds/phone.mp3"),
  positive: () => require("../../assets/sounds/positive.mp3"),
};

/** What the app rings for, each with the file that it plays while nobody has chosen another. */
export const SOUND_TYPE = { ORDER_INCOMING: "note1", ORDER_PENDING: "note2" } as const;

/** The sounds to choose from: what the settings keep, and the file. */
export const SOUNDS = {
  BEEP_BOOP: "beep_boop",
  DING: "ding",
  DOUBLE_BING: "double_bing",
  LOFI: "lofi",
  MARIMBA: "marimba",
  OUCH: "ouch",
  PHONE: "phone",
  POSITIVE: "positive",
} as const;

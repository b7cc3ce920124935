import AsyncStorage from "@react-native-async-storage/async-storage";
import { Directory, File, Paths } from "expo-file-system";
import { Platform } from "react-native";
import type { FileStorage } from "./contracts";

// Marks a text that was written to its end.
const END = "\n";

/** Until then a file may still be in the system's memory alone. */
const SETTLED_MS = 60_000;

/**
 * Files that only this app can read. Each write makes a new one, named after its time: whatever cuts it short, the text
 * before it is still there. When the power fails, the newest files may be lost together. So one stays that has settled,
 * and beside it the one that will have next.
 */
export const fileStorage: FileStorage = {
  async get(key) {
    const row = await rows.get(key);
    for (const file of copies(key)) {
      if (row && version(file) < row.version) break;
      const text = await file.text();
      if (text.endsWith(END)) return text.slice(0, -END.length);
      file.delete();
    }
    return row?.text ?? null;
  },
  async set(key, text, isForced) {
    const before = copies(key);
    const time = Math.max(Date.now(), before[0] ? version(before[0]) + 1 : 0);
    const next = new File(folder(), `${key}.${time}`);
    try {
      next.write(text + END);
    } catch (error) {
      if (next.exists) next.delete();
      throw error;
    }
    if (isForced) await rows.set(key, time, text);
    const isSettled = (file: File) => Date.now() - version(file) > SETTLED_MS;
    const kept = [before[0], before.find(isSettled), before.findLast((file) => !isSettled(file))];
    for (const file of before) if (!kept.includes(file)) file.delete();
  },
  async remove(key) {
    await rows.remove(key);
    for (const file of copies(key)) file.delete();
  },
};

const isAndroid = Platform.OS === "android";
/** Android's database reads no row of more than 2 MB. */
const LONGEST_ROW = 1_000_000;

/**
 * No library forces a file onto the disk, but on Android this one keeps its texts in a database, which answers only when
 * they are there. A row that can't be written goes, so that it never stands for a newer file.
 */
const rows = {
  async get(key: string) {
    const row = isAndroid ? await AsyncStorage.getItem(`saved-${key}`).catch(() => null) : null;
    return row === null ? null : { version: Number.parseInt(row, 10), text: row.slice(row.indexOf(" ") + 1) };
  },
  async set(key: string, time: number, text: string) {
    if (!isAndroid) return;
    if (text.length > LONGEST_ROW) return rows.remove(key);
    await AsyncStorage.setItem(`saved-${key}`, `${time} ${text}`).catch(() => rows.remove(key));
  },
  async remove(key: string) {
    if (isAndroid) await AsyncStorage.removeItem(`saved-${key}`);
  },
};

function folder(): Directory {
  const directory = new Directory(Paths.document, "saved");
  directory.create({ intermediates: true, idempotent: true });
  return directory;
}

const version = (file: File) => Number(file.name.slice(file.name.lastIndexOf(".") + 1));

/** The files of a text, the newest first. */
const copies = (key: string): File[] =>
  folder()
    .list()
    .filter((entry): entry is File => entry instanceof File && entry.name.slice(0, entry.name.lastIndexOf(".")) === key)
    .sort((a, b) => version(b) - version(a));

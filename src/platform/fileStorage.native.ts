import { Directory, File, Paths } from "expo-file-system";
import type { KeyValueStore } from "./contracts";

// Marks a text that was written to its end.
const END = "\n";

/** Until then a file may still be in the system's memory alone. The library can't force it onto the disk. */
const SETTLED_MS = 60_000;

/**
 * Large texts, in files that only this app can read. Each write makes a new file, named after its time: whatever cuts it
 * short, the text before it is still there. When the power fails, the newest files may be lost together. So one stays
 * that has settled, and beside it the one that will have next.
 */
export const fileStorage: KeyValueStore = {
  async get(key) {
    for (const file of copies(key)) {
      const text = await file.text();
      if (text.endsWith(END)) return text.slice(0, -END.length);
      file.delete();
    }
    return null;
  },
  async set(key, text) {
    const before = copies(key);
    const next = new File(folder(), `${key}.${Math.max(Date.now(), before[0] ? version(before[0]) + 1 : 0)}`);
    try {
      next.write(text + END);
    } catch (error) {
      if (next.exists) next.delete();
      throw error;
    }
    const isSettled = (file: File) => Date.now() - version(file) > SETTLED_MS;
    const kept = [before[0], before.find(isSettled), before.findLast((file) => !isSettled(file))];
    for (const file of before) if (!kept.includes(file)) file.delete();
  },
  async remove(key) {
    for (const file of copies(key)) file.delete();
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

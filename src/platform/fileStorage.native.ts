import { Directory, File, Paths } from "expo-file-system";
import type { KeyValueStore } from "./contracts";

// Marks a text that was written to its end.
const END = "\n";

/**
 * Large texts, in files that only this app can read. Each write makes a new file (menu.17, menu.18) and then drops the
 * one before the last: whatever cuts a write short, the text before it is still there.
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
    const [last, ...older] = copies(key);
    const next = new File(folder(), `${key}.${last ? version(last) + 1 : 1}`);
    try {
      next.write(text + END);
    } catch (error) {
      if (next.exists) next.delete();
      throw error;
    }
    for (const file of older) file.delete();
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

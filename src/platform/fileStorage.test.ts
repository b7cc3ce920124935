/*
 * Runs the native storage on a made-up Android tablet whose files and database rows are the plain
 * objects `mockFiles` and `mockRows`. Between calls the tests alter `mockFiles` directly, to leave
 * what a power cut would, and then ask the storage what it still finds. Both tests share these
 * objects, so the second starts with the file that the first one leaves.
 */
import { fileStorage } from "./fileStorage.native";

/** The tablet's files by path, and how many letters it can still write before it dies. */
const mockFiles: Record<string, string> = {};
let mockLettersLeft = Number.POSITIVE_INFINITY;

// Jest lifts this above the import and lets the factory use outer variables only if their names
// start with `mock`. They are read when a method runs, after they have been set.
jest.mock("expo-file-system", () => {
  class File {
    path: string;
    constructor(directory: { path: string } | string, name = "") {
      this.path = typeof directory === "string" ? directory : `${directory.path}/${name}`;
    }
    get name() {
      return this.path.slice(this.path.lastIndexOf("/") + 1);
    }
    get exists() {
      return this.path in mockFiles;
    }
    text = async () => mockFiles[this.path];
    delete = () => delete mockFiles[this.path];
    write(text: string) {
      // Keeps what still fits and then throws: with 5 letters left, "third menu" and its end mark
      // leave "third".
      mockFiles[this.path] = text.slice(0, mockLettersLeft);
      mockLettersLeft -= text.length;
      if (mockLettersLeft < 0) throw new Error("The tablet is off");
    }
  }
  class Directory {
    path = "/saved";
    create() {}
    list = () => Object.keys(mockFiles).map((path) => new File(path));
  }
  return { File, Directory, Paths: {} };
});

const mockRows: Record<string, string> = {};
jest.mock("react-native", () => ({ Platform: { OS: "android" } }));
jest.mock("@react-native-async-storage/async-storage", () => ({
  // `rows.get` takes only null for a missing row: undefined would reach `parseInt` and `indexOf`.
  getItem: async (key: string) => mockRows[key] ?? null,
  setItem: async (key: string, text: string) => {
    mockRows[key] = text;
  },
  removeItem: async (key: string) => void delete mockRows[key],
}));

test("a write cut short by a dying battery leaves the text before it", async () => {
  expect(await fileStorage.get("menu")).toBeNull();
  await fileStorage.set("menu", "first menu");
  await fileStorage.set("menu-of-today", "soup");
  await fileStorage.set("menu", "second menu");
  const beforeDeath = { ...mockFiles };
  mockLettersLeft = 5;
  await expect(fileStorage.set("menu", "third menu")).rejects.toThrow();

  // The tablet had no time to clean up.
  Object.assign(mockFiles, beforeDeath, { [`/saved/menu.${Date.now() + 10}`]: "third" });
  mockLettersLeft = Number.POSITIVE_INFINITY;
  // The newest file lacks the end mark, so `get` deletes it and goes on to the one before.
  expect(await fileStorage.get("menu")).toBe("second menu");
  await fileStorage.set("menu", "fourth menu");
  expect(await fileStorage.get("menu")).toBe("fourth menu");

  await fileStorage.remove("menu");
  expect(await fileStorage.get("menu")).toBeNull();
  expect(await fileStorage.get("menu-of-today")).toBe("soup");
});

test("a power failure takes two minutes of work at most, and nothing that was forced onto the disk", async () => {
  const start = Date.now();
  const clock = jest.spyOn(Date, "now");
  const counts = [];
  for (let second = 0; second <= 300; second += 3) {
    clock.mockReturnValue(start + 1000 * second);
    await fileStorage.set("hardware", String(second));
    await fileStorage.set("offline", String(second), true);
    counts.push(Object.keys(mockFiles).length);
  }
  // A key has at most four files: the new one and three kept. With "menu-of-today" that makes
  // nine.
  expect(Math.max(...counts)).toBeLessThan(12);
  for (const path of Object.keys(mockFiles)) {
    if (Number(path.split(".")[1]) > start + 240_000) mockFiles[path] = ""; // it never reached the disk
  }
  // At second 300 the files are those of 300, 297, 285 and 228. The first three are emptied, so
  // 228 is read.
  expect(Number(await fileStorage.get("hardware"))).toBeGreaterThan(170);
  // The emptied file of second 300 is deleted, and the next is older than the row, so the row
  // answers.
  expect(await fileStorage.get("offline")).toBe("300");

  clock.mockReturnValue(0); // as a tablet's clock may be after that
  // Too long for a row, so the old row must go: its version is above the new file's, which is only
  // one more than that of second 297.
  await fileStorage.set("offline", "x".repeat(1_000_001), true);
  expect(await fileStorage.get("offline")).toHaveLength(1_000_001);
  await fileStorage.set("offline", "next", true);
  expect(await fileStorage.get("offline")).toBe("next");
  await fileStorage.remove("offline");
  expect(await fileStorage.get("offline")).toBeNull();
  clock.mockRestore();
});

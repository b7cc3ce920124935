import { fileStorage } from "./fileStorage.native";

/** The tablet's files by path, and how many letters it can still write before it dies. */
const mockFiles: Record<string, string> = {};
let mockLettersLeft = Number.POSITIVE_INFINITY;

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
  expect(await fileStorage.get("menu")).toBe("second menu");
  await fileStorage.set("menu", "fourth menu");
  expect(await fileStorage.get("menu")).toBe("fourth menu");

  await fileStorage.remove("menu");
  expect(await fileStorage.get("menu")).toBeNull();
  expect(await fileStorage.get("menu-of-today")).toBe("soup");
});

test("a power failure takes two minutes of work at most, however often they were written", async () => {
  const clock = jest.spyOn(Date, "now").mockReturnValue(1_000_000);
  const most = [];
  for (let second = 0; second <= 300; second += 3) {
    clock.mockReturnValue(1_000_000 + 1000 * second);
    await fileStorage.set("offline", String(second));
    most.push(Object.keys(mockFiles).length);
  }
  expect(Math.max(...most)).toBeLessThan(6);
  for (const path of Object.keys(mockFiles)) {
    if (Number(path.split(".")[1]) > 1_000_000 + 240_000) mockFiles[path] = ""; // it never reached the disk
  }
  expect(Number(await fileStorage.get("offline"))).toBeGreaterThan(170);
  clock.mockRestore();
});

/*
 * Sends a tiny PNG through the real decoder and `toBitmap`. The mocked library hands back the
 * bytes of the file it is given, so the test can read the bitmap itself.
 */
import { renderOnWhite } from "./onWhite.native";

const mockFiles: Record<string, Uint8Array> = {};
jest.mock("expo-file-system", () => ({
  Paths: { cache: "/cache" },
  File: class {
    uri: string;
    constructor(...parts: string[]) {
      // Takes a folder and a name, or one whole path, which stays as it is.
      this.uri = parts.join("/");
    }
    get name() {
      return this.uri.replace(/.*\//, "");
    }
    get exists() {
      return this.uri in mockFiles;
    }
    arrayBuffer = async () => mockFiles[this.uri]!.buffer;
    write(bytes: Uint8Array) {
      mockFiles[this.uri] = bytes;
    }
    delete = () => delete mockFiles[this.uri];
  },
}));
jest.mock("expo-image-manipulator", () => ({
  SaveFormat: {},
  ImageManipulator: { manipulate: (uri: string) => ({ renderAsync: async () => mockFiles[uri] }) },
}));

/** Three pixels, one above the other: orange, nothing, and a black that is mostly see-through. */
const DRAWN =
  "iVBORw0KGgoAAAANSUhEUgAAAAEAAAADCAYAAABS3WWCAAAAAXNSR0IB2cksfwAAABBJREFUeJxjOJHC8J8BBowBGzsCX9LhMp8AAAAASUVORK5CYII=";

test("what is see-through in a picture becomes white", async () => {
  const renderAsync = async () => ({
    release() {},
    async saveAsync() {
      mockFiles["/cache/a.png"] = new Uint8Array(Buffer.from(DRAWN, "base64"));
      return { uri: "/cache/a.png" };
    },
  });
  const white = await renderOnWhite({ renderAsync } as never, { width: 1, height: 3 }, "file:///logo.png");
  // Each row is one pixel and a zero that fills it up. The see-through black comes first, as the
  // lowest.
  const lowestFirst = [204, 204, 204, 0, 255, 255, 255, 0, 0, 100, 200, 0]; // blue, green, red, and up to four bytes
  expect([...(white as unknown as Uint8Array).slice(54)]).toEqual(lowestFirst);
  // Neither the PNG nor the bitmap may stay behind.
  expect(mockFiles).toEqual({});
});

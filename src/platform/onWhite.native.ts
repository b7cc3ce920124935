/*
 * Renders an edited picture with white behind it. Unless its path is a photo's, the picture goes
 * through a PNG file to get at its pixels, which are blended and written as a bitmap for the
 * library to load again.
 */
import { File, Paths } from "expo-file-system";
import { ImageManipulator, SaveFormat } from "expo-image-manipulator";
import { decode, toRGBA8 } from "upng-js";
import type { Pixels } from "./contracts";
import type { OnWhite } from "./photos";

// The library can't do it here. A photo has nothing see-through, and is spared the detour.
export const renderOnWhite: OnWhite = async (editor, _, path) => {
  const picture = await editor.renderAsync();
  if (/\.(jpe?g|heic)$/i.test(path)) return picture;
  const drawn = new File((await picture.saveAsync({ format: SaveFormat.PNG })).uri);
  picture.release();
  const opaque = new File(Paths.cache, `${drawn.name}.bmp`);
  try {
    const seeThrough = decode(await drawn.arrayBuffer());
    const { width, height } = seeThrough;
    opaque.write(toBitmap({ width, height, data: new Uint8Array(toRGBA8(seeThrough)[0]!) }));
    // Without `await`, the files would be deleted while the bitmap is still being read.
    return await ImageManipulator.manipulate(opaque.uri).renderAsync();
  } finally {
    drawn.delete();
    if (opaque.exists) opaque.delete();
  }
};

const HEADER = 54;

/** The plainest kind of file: each pixel's blue, green and red, row by row from the lowest one up. */
export function toBitmap({ width, height, data }: Pixels): Uint8Array<ArrayBuffer> {
  // A row is filled up to a multiple of four bytes: one pixel takes 4, not 3.
  const row = Math.ceil((3 * width) / 4) * 4;
  const bytes = new Uint8Array(HEADER + row * height);
  const header = new DataView(bytes.buffer);
  // Big-endian, so that the file starts with the letters BM. The numbers after it are
  // little-endian.
  header.setUint16(0, 0x424d);
  for (const [at, value] of [
    [2, bytes.length],
    [10, HEADER],
    [14, 40],
    [18, width],
    [22, height],
    [26, 1 + (24 << 16)],
  ]) {
    header.setUint32(at!, value!, true);
  }
  for (let y = 0; y < height; y++) {
    let to = HEADER + (height - 1 - y) * row;
    for (let x = 0; x < width; x++) {
      const from = 4 * (y * width + x);
      const opacity = data[from + 3]! / 255;
      // Black at an opacity of 0.2 becomes 255 * 0.8 = 204.
      for (const color of [2, 1, 0]) bytes[to++] = Math.round(data[from + color]! * opacity + 255 * (1 - opacity));
    }
  }
  return bytes;
}

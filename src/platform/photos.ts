// Both libraries bring a browser side of their own, so that one file serves all devices.
import { ImageManipulator, type ImageManipulatorContext, type ImageRef, SaveFormat } from "expo-image-manipulator";
import { launchImageLibraryAsync } from "expo-image-picker";
import type { ChoosePicture, Dimensions, ScalePicture } from "./contracts";
import { renderOnWhite } from "./onWhite";
import { dropPicture } from "./pictures";

/** Draws the edited picture of a file. What is see-through becomes white: a JPEG would show it black. */
export type OnWhite = (editor: ImageManipulatorContext, size: Dimensions, path: string) => Promise<ImageRef>;

export const choosePicture: ChoosePicture = async () => {
  const { assets } = await launchImageLibraryAsync({ mediaTypes: ["images"], quality: 1 });
  return assets?.[0] ? { path: assets[0].uri } : null;
};

// The library declares its browser side as a class, although it hands out an instance there, too.
const manipulator = ImageManipulator as unknown as { manipulate(path: string): ImageManipulatorContext };

export const scalePicture: ScalePicture = async ({ path }, longestSide, options) => {
  const editor = manipulator.manipulate(path);
  try {
    const whole = await editor.renderAsync();
    const scale = Math.min(1, longestSide / Math.max(whole.width, whole.height));
    const size = { width: Math.ceil(whole.width * scale), height: Math.ceil(whole.height * scale) };
    whole.release();
    if (scale < 1) editor.resize(size);
    const scaled = await renderOnWhite(editor, size, path);
    const saving = scaled.saveAsync({ format: SaveFormat.JPEG, compress: 0.9, ...options });
    const { uri, base64 } = await saving.finally(() => scaled.release());
    if (base64) dropPicture(uri);
    return { path: uri, base64 };
  } finally {
    editor.release();
    dropPicture(path);
  }
};

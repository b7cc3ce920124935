import { File } from "expo-file-system";
import { PixelRatio } from "react-native";
import { captureRef, releaseCapture } from "react-native-view-shot";
import { decode, toRGBA8 } from "upng-js";
import { asyncTimeout } from "@/values/wait";
import type { Snapshots } from "./contracts";

/** What the system gets to draw what has just been laid out. */
const DRAWING_MS = 100;

export const snapshots: Snapshots = {
  density: () => PixelRatio.get(),
  async take(view) {
    await asyncTimeout(DRAWING_MS);
    // On iOS the usual way leaves a view blank that is longer than about a metre of paper.
    const path = await captureRef(view, { format: "png", result: "tmpfile", useRenderInContext: true });
    try {
      const file = new File(path.startsWith("/") ? `file://${path}` : path);
      const picture = decode(await file.arrayBuffer());
      return { width: picture.width, height: picture.height, data: new Uint8Array(toRGBA8(picture)[0]!) };
    } finally {
      releaseCapture(path);
    }
  },
};

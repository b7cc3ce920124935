import { CameraView } from "expo-camera";
import { extractTextFromImage, isSupported } from "expo-text-extractor";
import { useEffect, useRef, useState } from "react";
import { StyleSheet } from "react-native";
import { ignore } from "@/values/ignore";
import { asyncTimeout } from "@/values/wait";
import type { CardCameraProps } from "./contracts";
import { scalePicture } from "./photos";
import { dropPicture } from "./pictures";
import { useCamera } from "./useCamera";

const PAUSE = 300;
/** Enough for the digits of a card that fills the picture. */
const LONGEST_SIDE = 1600;

export const canReadCards = (): boolean => isSupported;

/** Shows what the camera sees, and reads its text on the device. A picture lasts only until it has been read. */
export function CardCamera({ onText, renderProblem }: CardCameraProps) {
  const camera = useRef<CameraView>(null);
  const isAllowed = useCamera();
  const [isReady, setReady] = useState(false);
  const report = useRef(onText);
  report.current = onText;

  useEffect(() => {
    let isOver = !isReady;
    const read = async () => {
      const picture = await camera.current?.takePictureAsync({ quality: 0.6, shutterSound: false });
      if (!picture) return;
      // An iPad's camera notes how it was held, and the reader of texts doesn't look there.
      const upright = await scalePicture({ path: picture.uri }, LONGEST_SIDE);
      try {
        const texts = await extractTextFromImage(upright.path);
        if (!isOver) report.current(texts);
      } finally {
        dropPicture(upright.path);
      }
    };
    (async () => {
      while (!isOver)
        await read()
          .catch(ignore)
          .then(() => asyncTimeout(PAUSE)); // the next picture may be better
    })();
    return () => {
      isOver = true;
    };
  }, [isReady]);

  if (isAllowed === null) return null;
  if (!isAllowed) return renderProblem("The camera can't be used. Allow it in this tablet's settings.");
  return (
    <CameraView
      ref={camera}
      facing="back"
      mute
      animateShutter={false}
      onCameraReady={() => setReady(true)}
      style={styles.preview}
    />
  );
}

const styles = StyleSheet.create({ preview: { flex: 1 } });

/*
 * Previews the tablet's camera, tells the owner through `onStatus` whether it can be used, and
 * takes a photo when the owner calls `take` on the ref.
 */
import { CameraView } from "expo-camera";
import { useEffect, useImperativeHandle, useRef } from "react";
import { StyleSheet } from "react-native";
import type { PhotoCameraProps } from "./contracts";
import { useCamera } from "./useCamera";

/** Shows what the camera sees, and takes a photo of it. */
export function PhotoCamera({ front, onStatus, ref }: PhotoCameraProps) {
  const camera = useRef<CameraView>(null);
  const isAllowed = useCamera();
  // Holds the latest callback, so the effect below runs when the permission changes and not
  // whenever the owner passes a new function.
  const report = useRef(onStatus);
  report.current = onStatus;

  useEffect(() => {
    if (isAllowed === false) report.current("denied");
  }, [isAllowed]);
  useImperativeHandle(ref, () => ({
    // Needs the camera to be drawn: before that, `camera.current` is null and the promise rejects.
    take: async () => ({ path: (await camera.current!.takePictureAsync({ quality: 1 })).uri }),
  }));

  // Covers both a pending answer and a refusal; only the refusal is reported, by the effect above.
  if (!isAllowed) return null;
  return (
    <CameraView
      ref={camera}
      facing={front ? "front" : "back"}
      mute
      onCameraReady={() => onStatus("ready")}
      onMountError={() => onStatus("denied")}
      style={styles.preview}
    />
  );
}

const styles = StyleSheet.create({ preview: { flex: 1 } });

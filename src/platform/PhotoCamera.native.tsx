import { Camera, CameraView } from "expo-camera";
import { useEffect, useImperativeHandle, useRef, useState } from "react";
import { PermissionsAndroid, Platform, StyleSheet } from "react-native";
import { askAndroid } from "./askAndroid";
import type { PhotoCameraProps } from "./contracts";

/** Shows what the camera sees, and takes a photo of it. */
export function PhotoCamera({ front, onStatus, ref }: PhotoCameraProps) {
  const camera = useRef<CameraView>(null);
  const [isAllowed, setAllowed] = useState(false);
  const report = useRef(onStatus);
  report.current = onStatus;

  useEffect(() => {
    const deny = () => report.current("denied");
    askPermission().then((isGranted) => (isGranted ? setAllowed(true) : deny()), deny);
  }, []);
  useImperativeHandle(ref, () => ({
    take: async () => ({ path: (await camera.current!.takePictureAsync({ quality: 1 })).uri }),
  }));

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

async function askPermission(): Promise<boolean> {
  if (Platform.OS !== "android") return (await Camera.requestCameraPermissionsAsync()).granted;
  return askAndroid(PermissionsAndroid.PERMISSIONS.CAMERA, {
    title: "Permission to use camera",
    message: "We need your permission to use your camera",
    buttonPositive: "Ok",
    buttonNegative: "Cancel",
  });
}

const styles = StyleSheet.create({ preview: { flex: 1 } });

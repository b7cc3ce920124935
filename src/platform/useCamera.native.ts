import { Camera } from "expo-camera";
import { useEffect, useState } from "react";
import { PermissionsAndroid, Platform } from "react-native";
import { askAndroid } from "./askAndroid";

/** Asks for the camera. Says whether it may be used, and null until that is answered. */
export function useCamera(): boolean | null {
  const [isAllowed, setAllowed] = useState<boolean | null>(null);
  useEffect(() => {
    askPermission().then(setAllowed, () => setAllowed(false));
  }, []);
  return isAllowed;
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

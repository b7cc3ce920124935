/*
 * Describes the tablet once, at load: unknown parts drop out of the description, and a nameless
 * device becomes "Tablet".
 */
import { deviceName, manufacturer, modelName, osName, osVersion } from "expo-device";
import { Platform } from "react-native";
import type { DeviceInformation } from "./contracts";

export const device: DeviceInformation = {
  os: Platform.OS === "android" ? "android" : "ios",
  name: deviceName ?? "Tablet",
  description: [manufacturer, modelName, osName, osVersion].filter(Boolean).join(" "),
  servedFrom: null,
};

/*
 * Passes alerts on to React Native, where Android's back button may dismiss them.
 */
import { Alert } from "react-native";
import type { SystemAlert } from "./contracts";

export const systemAlert: SystemAlert = (title, message, buttons, onDismiss) =>
  Alert.alert(title, message, buttons, { cancelable: true, onDismiss });

import { BackHandler } from "react-native";

/** The tablet's back button. The handler added last comes first; one that returns true has dealt with it. */
export function onBackButton(handle: () => boolean): () => void {
  const subscription = BackHandler.addEventListener("hardwareBackPress", handle);
  return () => subscription.remove();
}

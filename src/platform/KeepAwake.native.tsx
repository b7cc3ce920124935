import { useKeepAwake } from "expo-keep-awake";

/** While it is drawn, the screen doesn't go dark. */
export function KeepAwake() {
  useKeepAwake(undefined, { suppressDeactivateWarnings: true });
  return null;
}

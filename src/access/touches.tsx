import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";

let heard = () => {};

/** Whoever watches over the register hears of every touch. Returns the end of it. */
export function onTouch(listener: () => void): () => void {
  heard = listener;
  return () => {
    if (heard === listener) heard = () => {};
  };
}

/** Around the whole app, dialogs included. It takes no touch itself. */
export const TouchArea = ({ children }: { children: ReactNode }) => (
  <View
    style={styles.fill}
    onStartShouldSetResponderCapture={() => {
      heard();
      return false;
    }}
  >
    {children}
  </View>
);

const styles = StyleSheet.create({ fill: { flex: 1 } });

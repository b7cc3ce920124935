import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { noteSignOfLife } from "@/store/signsOfLife";

/** Around the whole app, dialogs included. It takes no touch itself. */
export const TouchArea = ({ children }: { children: ReactNode }) => (
  <View
    style={styles.fill}
    onStartShouldSetResponderCapture={() => {
      noteSignOfLife(true);
      return false;
    }}
  >
    {children}
  </View>
);

const styles = StyleSheet.create({ fill: { flex: 1 } });

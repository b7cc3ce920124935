import type { ReactNode } from "react";
import { StyleSheet } from "react-native";
import { KeyboardScrollView } from "../layout/KeyboardScrollView";
import { useIsNarrow } from "../layout/windowShape";
import { SPACE } from "../sizes";

/** The fields of a `FullModal`, in line with the buttons of its header. */
export const HeaderPane = ({ children }: { children: ReactNode }) => (
  <KeyboardScrollView contentContainerStyle={useIsNarrow() ? styles.narrow : styles.wide}>
    {children}
  </KeyboardScrollView>
);

const styles = StyleSheet.create({
  wide: { paddingHorizontal: 48, paddingBottom: 48 },
  narrow: { paddingHorizontal: SPACE.L, paddingBottom: 48 },
});

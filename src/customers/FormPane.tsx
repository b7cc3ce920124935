import type { ReactNode } from "react";
import { StyleSheet } from "react-native";
import { CardTop } from "@/ui/layout/CardTop";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";

/** A form that fills the detail pane while no record is chosen. */
export const FormPane = ({ onBack, children }: { onBack: () => void; children: ReactNode }) => (
  <KeyboardScrollView style={styles.pane} contentContainerStyle={styles.form}>
    <CardTop onBack={onBack} />
    {children}
  </KeyboardScrollView>
);

const styles = StyleSheet.create({
  pane: { flex: 1, alignSelf: "stretch" },
  form: { paddingVertical: 40, paddingHorizontal: 64 },
});

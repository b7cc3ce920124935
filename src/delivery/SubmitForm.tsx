import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

interface Props {
  /** For a field that has no label of its own. */
  label?: string;
  children: ReactNode;
  isBusy: boolean;
  onSubmit: () => void;
}

/** What the small dialogs of dispatch hold: one field over "Submit". */
export const SubmitForm = ({ label, children, isBusy, onSubmit }: Props) => (
  <View style={styles.form}>
    <View style={styles.field}>
      {label !== undefined && <TaveText style={styles.label}>{label}</TaveText>}
      {children}
    </View>
    <TaveButton loading={isBusy} onPress={onSubmit}>
      Submit
    </TaveButton>
  </View>
);

/** For a text field in it: the dialog has no room for the space that a long form leaves above each. */
export const tight = { marginTop: 0 };

const styles = StyleSheet.create({
  form: { flex: 1, justifyContent: "space-between", paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL },
  field: { gap: SPACE.L },
  label: { fontSize: 22, fontWeight: "500" },
});

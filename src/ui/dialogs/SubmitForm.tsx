import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { TaveButton } from "../buttons/TaveButton";
import { SPACE } from "../sizes";
import { TaveText } from "../text/TaveText";
import { Inputs } from "./Inputs";

interface Props {
  /** Over the field, which shows none of its own. */
  label: string;
  children: ReactNode;
  isBusy: boolean;
  /** There is nothing to submit yet. */
  disabled?: boolean;
  onSubmit: () => void;
}

/** What a small `TabModal` holds: one field over "Submit". */
export const SubmitForm = ({ label, children, isBusy, disabled, onSubmit }: Props) => (
  <View style={styles.form}>
    <TaveText style={styles.label}>{label}</TaveText>
    <Inputs isSending={isBusy}>{children}</Inputs>
    <TaveButton loading={isBusy} disabled={disabled} onPress={onSubmit} containerStyle={styles.button}>
      Submit
    </TaveButton>
  </View>
);

/** For a `ModalText` in it. */
export const bareField = { hideHeader: true, textInputStyle: { marginTop: 0 } };

const styles = StyleSheet.create({
  form: { flex: 1, gap: SPACE.S, paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL },
  label: { fontSize: 18, fontWeight: "500" },
  button: { marginTop: "auto" },
});

import { StyleSheet, View } from "react-native";
import { SPACE } from "../sizes";
import { TaveButton } from "./TaveButton";

interface Props {
  submitText: string;
  onSubmit: () => void;
  onCancel: () => void;
  /** What was submitted is on its way. */
  loading?: boolean;
  /** For what is there already: takes it away. */
  remove?: { text: string; onPress: () => void };
}

/** The ways out of a dialog with a form. */
export const FormButtons = ({ submitText, onSubmit, onCancel, loading, remove }: Props) => (
  <View style={styles.buttons}>
    <View style={styles.row}>
      <TaveButton alt flex onPress={onCancel}>
        Cancel
      </TaveButton>
      <TaveButton flex loading={loading} onPress={onSubmit}>
        {submitText}
      </TaveButton>
    </View>
    {remove && (
      <TaveButton remove onPress={remove.onPress}>
        {remove.text}
      </TaveButton>
    )}
  </View>
);

const styles = StyleSheet.create({
  buttons: { gap: SPACE.L, marginTop: SPACE.XL },
  row: { flexDirection: "row", gap: SPACE.L },
});

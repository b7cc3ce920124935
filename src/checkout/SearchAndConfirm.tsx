import { type KeyboardTypeOptions, StyleSheet, View } from "react-native";
import { TaveroButton } from "@/ui/buttons/TaveroButton";
import { COLORS } from "@/ui/colors";
import { ModalTextInput } from "@/ui/fields/ModalTextInput";

interface Props {
  value: string;
  onChangeText: (text: string) => void;
  /** Of the button that confirms what is typed. */
  onPress: () => void;
  /** Of "Cancel", which stands there while nothing is typed. */
  onBackPress: () => void;
  buttonText?: string;
  placeholder?: string;
  /** For screen readers, where the placeholder doesn't tell. */
  label?: string;
  /** "dollars" writes what is typed as money. */
  type?: string;
  keyboardType?: KeyboardTypeOptions;
}

/** The row in which an amount is typed. Whoever draws it keeps the text. */
export const SearchAndConfirm = ({ value, onPress, onBackPress, buttonText, ...field }: Props) => (
  <View style={styles.row}>
    <ModalTextInput
      {...field}
      value={value}
      label={field.label ?? field.placeholder ?? ""}
      onSubmitEditing={value === "" ? undefined : onPress}
      hideHeader
      simple
      returnKeyType="done"
      containerStyle={styles.field}
      textInputStyle={styles.input}
    />
    {value === "" ? (
      <TaveroButton clear onPress={onBackPress} containerStyle={styles.cancel}>
        Cancel
      </TaveroButton>
    ) : (
      <TaveroButton onPress={onPress} containerStyle={styles.confirm}>
        {buttonText}
      </TaveroButton>
    )}
  </View>
);

// As high with either button, so that nothing moves when typing begins.
const styles = StyleSheet.create({
  row: {
    height: 76,
    flexDirection: "row",
    alignItems: "center",
    paddingBottom: 8,
    borderBottomWidth: 4,
    borderColor: COLORS.ACCENT,
  },
  field: { flex: 1 },
  input: { marginTop: 0 },
  cancel: { height: 50, marginBottom: 0, paddingHorizontal: 0 },
  confirm: { height: 60, marginBottom: 0 },
});

import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { TaveroButton } from "@/ui/buttons/TaveroButton";
import { COLORS, WHITE } from "@/ui/colors";
import { FormError } from "@/ui/fields/FormError";
import { ModalTextInput } from "@/ui/fields/ModalTextInput";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { getCleanPhone } from "@/values/phone";
import type { ContactEntry } from "./ContactEntry";

interface Props {
  entry: ContactEntry;
  /** A check mark takes its place once it is sent. */
  label: string;
  onSubmit: () => void;
  /** More buttons. */
  children?: ReactNode;
}

/** The row in which a customer's phone number or e-mail address is typed. */
export const ContactField = ({ entry, label, onSubmit, children }: Props) => {
  const { kind } = entry;
  const { [kind]: value, sending, sent, error } = entry.state;
  const isPhone = kind === "phone";
  return (
    <>
      <View style={styles.row}>
        <ModalTextInput
          key={kind}
          type={kind}
          label={isPhone ? "Phone" : "Email"}
          placeholder={isPhone ? "Enter Phone" : "Enter Email"}
          keyboardType={isPhone ? "number-pad" : "email-address"}
          autoCapitalize="none"
          autoCorrect={false}
          autoFocus={!value}
          hideHeader
          simple
          value={value}
          onChangeText={(text) => entry.change(isPhone ? getCleanPhone(text) : text)}
          onSubmitEditing={isPhone ? onSubmit : undefined}
          leftAccessory={
            <Icon name={isPhone ? "phone" : "envelope"} solid size={24} color={COLORS.TEXT_DARK_GRAY} mr={SPACE.L} />
          }
          containerStyle={styles.field}
          textInputStyle={styles.input}
        />
        <TaveroButton
          onPress={onSubmit}
          loading={sending}
          icon={sent && <Icon name="check" size={24} color={WHITE} />}
          aria-label={sent ? "Sent" : label}
          containerStyle={styles.button}
        >
          {sending || sent ? null : label}
        </TaveroButton>
        {children}
      </View>
      {error ? (
        <View style={styles.error}>
          <FormError error={error} />
        </View>
      ) : null}
    </>
  );
};

const styles = StyleSheet.create({
  row: {
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.M,
    paddingBottom: SPACE.M,
    marginBottom: SPACE.XL,
    borderBottomWidth: 4,
    borderColor: COLORS.ACCENT,
  },
  field: { flex: 1 },
  input: { marginTop: 0 },
  // As wide with a sign as with any of its labels.
  button: { width: 120, height: 60, marginBottom: 0, paddingHorizontal: 0 },
  error: { marginTop: -SPACE.XL, marginBottom: SPACE.L },
});

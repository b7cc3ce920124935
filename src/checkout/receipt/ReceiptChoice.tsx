import { StyleSheet } from "react-native";
import { TaveroButton } from "@/ui/buttons/TaveroButton";
import { COLORS, WHITE } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";

interface Props {
  icon: string;
  label: string;
  isChosen?: boolean;
  disabled: boolean;
  onPress: () => void;
}

/** A way to get the receipt. */
export const ReceiptChoice = ({ icon, label, isChosen = false, disabled, onPress }: Props) => {
  const color = isChosen || disabled ? WHITE : COLORS.ACCENT;
  return (
    <TaveroButton
      clear={!isChosen && !disabled}
      disabled={disabled}
      onPress={onPress}
      icon={<Icon name={icon} solid size={24} color={color} />}
      containerStyle={[styles.choice, { borderColor: disabled ? COLORS.BUTTON_DISABLED : COLORS.ACCENT }]}
    >
      {label}
    </TaveroButton>
  );
};

const styles = StyleSheet.create({
  choice: { flex: 1, height: 100, paddingHorizontal: SPACE.M, borderWidth: 2, marginBottom: 0 },
});

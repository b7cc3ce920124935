import { StyleSheet, View } from "react-native";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, LINE_WHITE } from "@/ui/colors";
import { TOUCH } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";

interface KeyProps {
  children: string;
  onPress: () => void;
  /** Drawn in place of the label. */
  icon?: string;
  /** Takes no press now. */
  grayed?: boolean;
}

const Key = ({ children, onPress, icon, grayed }: KeyProps) => (
  <Touchable aria-label={children} onPress={onPress} disabled={grayed} style={styles.key}>
    {icon ? (
      <Icon name={icon} size={28} color={COLORS.TEXT_LIGHT_BLACK} />
    ) : (
      <TaveText style={[styles.label, grayed && styles.grayed]}>{children}</TaveText>
    )}
  </Touchable>
);

interface Props {
  /** The digits typed so far; read as a whole number they are the cents. */
  value: string;
  /** They may begin with a zero. */
  takesZero?: boolean;
  /** The last key shows a glyph in place of its word. */
  hasBackspace?: boolean;
  onChange: (digits: string) => void;
}

/** Twelve keys for an amount or a phone number. Whoever draws it keeps the digits. */
export const Keypad = ({ value, takesZero, hasBackspace, onChange }: Props) => (
  <View style={styles.pad}>
    {["123", "456", "789"].map((row) => (
      <View key={row} style={styles.row}>
        {[...row].map((digit) => (
          <Key key={digit} onPress={() => onChange(value + digit)}>
            {digit}
          </Key>
        ))}
      </View>
    ))}
    <View style={styles.row}>
      <Key onPress={() => onChange("")}>Clear</Key>
      <Key grayed={!takesZero && !Number(value)} onPress={() => onChange(`${value}0`)}>
        0
      </Key>
      <Key icon={hasBackspace ? "backspace" : undefined} onPress={() => onChange(value.slice(0, -1))}>
        Remove
      </Key>
    </View>
  </View>
);

const styles = StyleSheet.create({
  // Many links above and the offline banner below may leave less room.
  pad: { flexShrink: 1, gap: 14 },
  row: { height: 72, minHeight: TOUCH, flexShrink: 1, flexDirection: "row", gap: 14 },
  key: {
    flex: 1,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 2,
    borderRadius: 6,
    borderColor: LINE_WHITE,
  },
  label: { fontSize: 28, fontWeight: "500" },
  grayed: { color: COLORS.BUTTON_DISABLED },
});

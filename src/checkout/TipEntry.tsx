/*
 * Shows the tip typed so far above a `Keypad` and passes each accepted change up; the digits
 * themselves live with the caller. An empty `value` brings the placeholder and "Cancel", any other
 * the amount and "Next". Digits are cents: "1", "5", "0" make "150", which is $1.50.
 */
import { StyleSheet, View } from "react-native";
import { TaveroButton } from "@/ui/buttons/TaveroButton";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { isTooMuch, toDollars } from "@/values/money";
import { Keypad } from "./Keypad";
import { TopLink } from "./TopLink";

interface Props {
  /** The digits typed so far. */
  value: string;
  placeholder: string;
  /** A tip of nothing can be typed, too. */
  takesZero?: boolean;
  /**
   * Not called for a number that `isTooMuch` turns down, so such a key press leaves the amount as
   * it was. "Clear" sends "", which counts as 0 in that check.
   */
  onChange: (digits: string) => void;
  /**
   * Can be reached with "0" where `takesZero` is set, since "0" is not the empty string.
   */
  onNext: () => void;
  /**
   * Out of reach once a digit stands there, until the keys have emptied `value` again.
   */
  onCancel: () => void;
}

/** The line in which a tip is typed, and its keys. */
export const TipEntry = ({ value, placeholder, takesZero, onChange, onNext, onCancel }: Props) => (
  <>
    <View style={styles.entry}>
      {value === "" ? (
        <>
          <TaveText style={styles.placeholder}>{placeholder}</TaveText>
          <TopLink onPress={onCancel}>Cancel</TopLink>
        </>
      ) : (
        <>
          <TaveText numberOfLines={1} style={styles.amount}>
            {toDollars(value, true)}
          </TaveText>
          <TaveroButton onPress={onNext} containerStyle={styles.next}>
            Next
          </TaveroButton>
        </>
      )}
    </View>
    <Keypad value={value} takesZero={takesZero} onChange={(digits) => !isTooMuch(Number(digits)) && onChange(digits)} />
  </>
);

/**
 * The fixed height of `entry` keeps the keys in place when the placeholder gives way to the larger
 * amount.
 */
const styles = StyleSheet.create({
  entry: {
    height: 80,
    marginBottom: SPACE.XL,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
    borderBottomWidth: 4,
    borderColor: COLORS.ACCENT,
  },
  placeholder: { fontSize: 32, fontWeight: "400", color: COLORS.BUTTON_DISABLED },
  amount: { flexShrink: 1, fontSize: 40, fontVariant: ["tabular-nums"] },
  next: { height: 60, marginBottom: 0 },
});

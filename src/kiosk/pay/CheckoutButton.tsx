/*
 * Draws a large button with a label and, if given, a detail in smaller letters. The detail is
 * nested in the label's text, so the two flow and wrap together.
 */
import { StyleSheet } from "react-native";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { RADIUS } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

interface Props {
  label: string;
  /** After it, in smaller letters. */
  detail?: string;
  onPress: () => void;
}

/** One of the suggested tips. Three share a row, also on an upright tablet. */
export const CheckoutButton = ({ label, detail, onPress }: Props) => (
  <Touchable onPress={onPress} style={styles.button}>
    <TaveText style={styles.label}>
      {label}
      {detail ? <TaveText style={styles.detail}>{` ${detail}`}</TaveText> : null}
    </TaveText>
  </Touchable>
);

/**
 * Three buttons of basis 200 with two gaps of 20 need 640. At the tip screen's widest, 880, they
 * grow to 280 each.
 */
const styles = StyleSheet.create({
  button: {
    flexGrow: 1,
    flexBasis: 200,
    height: 144,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: RADIUS,
    backgroundColor: COLORS.ACCENT,
  },
  label: { fontSize: 44, textAlign: "center", color: WHITE },
  detail: { fontSize: 24, fontWeight: "500", color: WHITE },
});

/*
 * Draws a bank card under a reader's waves out of plain views and one icon, with fixed sizes and
 * no props or state. Screen readers skip it, so what it means has to be said in words beside it.
 */
import { StyleSheet, View } from "react-native";
import { COLORS, SHADOWS, WHITE } from "@/ui/colors";
import { Icon } from "@/ui/text/Icon";

/** A bank card, and the waves of a reader above it. */
export const CardPicture = () => (
  <View aria-hidden>
    <Icon name="wifi" size={64} color={COLORS.ACCENT} style={styles.waves} />
    <View style={styles.card}>
      <View style={styles.chip}>
        <View style={styles.contact} />
      </View>
      <View style={styles.number}>
        {[0, 1, 2, 3].map((group) => (
          <View key={group} style={styles.digits} />
        ))}
      </View>
      <View style={styles.holder} />
    </View>
  </View>
);

const GOLD = { chip: "#F2D58B", contact: "#C9A650" };
const PALE = "rgba(255, 255, 255, 0.55)";

/**
 * The card's padding leaves 300 - 2 × 26 = 248 for the row of digits. Four groups of 54 take 216,
 * and `space-between` shares the other 32 among three gaps.
 */
const styles = StyleSheet.create({
  waves: { marginBottom: 12 },
  card: {
    width: 300,
    height: 188,
    padding: 26,
    borderRadius: 18,
    backgroundColor: COLORS.ACCENT,
    boxShadow: SHADOWS.BANK_CARD,
  },
  chip: { width: 46, height: 36, borderRadius: 8, backgroundColor: GOLD.chip, justifyContent: "center" },
  contact: { height: 2, backgroundColor: GOLD.contact },
  number: { flexDirection: "row", justifyContent: "space-between", marginTop: 34 },
  digits: { width: 54, height: 10, borderRadius: 5, backgroundColor: WHITE },
  holder: { width: 116, height: 8, borderRadius: 4, marginTop: 22, backgroundColor: PALE },
});

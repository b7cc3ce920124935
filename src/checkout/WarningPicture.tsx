/*
 * Draws a sheet with four printed lines and a warning sign over its lower right part, from plain
 * views and one icon. It is hidden from screen readers, so the screen around it has to say in
 * words what happened.
 */
import { StyleSheet, View } from "react-native";
import { COLORS } from "@/ui/colors";
import { Icon } from "@/ui/text/Icon";

/** A receipt that stopped halfway. */
export const WarningPicture = () => (
  <View style={styles.picture} aria-hidden>
    <View style={styles.receipt}>
      {[70, 102, 86, 58].map((width) => (
        <View key={width} style={[styles.line, { width }]} />
      ))}
    </View>
    <Icon name="exclamation-triangle" solid size={96} color={COLORS.SOON_ORANGE} style={styles.sign} />
  </View>
);

const PAPER = { sheet: "#F7F8FE", edge: "#E3E5F7", print: "#D5D8F5" };

/**
 * The four lines and their gaps take 4 * 10 + 3 * 16 = 88 of the 153 inside the sheet's padding
 * and border, which leaves its lower part blank. `sign` is placed absolutely and doesn't push the
 * sheet aside.
 */
const styles = StyleSheet.create({
  picture: { width: 280.25, height: 225, alignItems: "center", justifyContent: "center" },
  receipt: {
    width: 150,
    height: 205,
    padding: 22,
    gap: 16,
    borderRadius: 14,
    borderWidth: 4,
    borderColor: PAPER.edge,
    backgroundColor: PAPER.sheet,
  },
  line: { height: 10, borderRadius: 5, backgroundColor: PAPER.print },
  sign: { position: "absolute", right: 40, bottom: 0 },
});

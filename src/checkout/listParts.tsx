import { StyleSheet, View } from "react-native";
import { COLORS } from "@/ui/colors";
import { Spinner } from "@/ui/layout/Spinner";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

/** What a step's list says in the place of rows. Without a text: that more are on their way. */
export const ListNote = ({ children }: { children?: string }) => (
  <View style={styles.note}>
    {children ? <TaveText style={styles.text}>{children}</TaveText> : <Spinner color={COLORS.ACCENT} />}
  </View>
);

/** Of a step's list: a frame around rows with lines between them. */
export const listStyles = StyleSheet.create({
  frame: { marginTop: SPACE.XL, borderWidth: 1, borderRadius: RADIUS, borderColor: COLORS.BORDER },
  row: {
    marginBottom: -1,
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.L,
    paddingHorizontal: SPACE.XL,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
});

const styles = StyleSheet.create({
  note: { alignItems: "center", padding: SPACE.XL },
  text: { fontSize: 20, fontWeight: "400", textAlign: "center", color: COLORS.TEXT_DARK_GRAY },
});

import { StyleSheet, View } from "react-native";
import { COLORS } from "@/ui/colors";
import { MarlText } from "@/ui/text/MarlText";

/** In the place of tiles. */
export const NoProducts = () => (
  <View style={styles.empty}>
    <MarlText dm style={styles.nothing}>
      No products found
    </MarlText>
  </View>
);

const styles = StyleSheet.create({
  empty: { flex: 1, alignItems: "center", justifyContent: "center" },
  nothing: { fontSize: 20, color: COLORS.TEXT_DARK_GRAY },
});

import { StyleSheet, View } from "react-native";
import { getMode } from "@/backoffice/config";
import { WHITE } from "@/ui/colors";
import { MarlText } from "@/ui/text/MarlText";

/** Marks an app that runs against a local test server, so that nobody takes its sales for real ones. */
export const TestTag = () =>
  getMode() === "LOCAL" && (
    <View style={styles.strip}>
      <MarlText dm style={styles.tab}>
        Test Data
      </MarlText>
    </View>
  );

const ORANGE = "#E5771E";

const styles = StyleSheet.create({
  // It lies on the free edge of the screen below, and takes no room and no touch from it.
  strip: {
    zIndex: 1,
    height: 3,
    marginBottom: -3,
    alignItems: "center",
    backgroundColor: ORANGE,
    pointerEvents: "none",
  },
  tab: {
    height: 15,
    paddingHorizontal: 10,
    borderBottomLeftRadius: 6,
    borderBottomRightRadius: 6,
    fontSize: 10,
    lineHeight: 14,
    fontWeight: "700",
    color: WHITE,
    backgroundColor: ORANGE,
  },
});

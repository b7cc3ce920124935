import { StyleSheet, View } from "react-native";
import { COLORS } from "../colors";
import { SPACE } from "../sizes";

/** The bar that shows where to swipe a sheet down. */
export const Grabber = () => <View style={styles.bar} />;

const styles = StyleSheet.create({
  bar: {
    alignSelf: "center",
    width: 128,
    height: 5,
    marginVertical: SPACE.S,
    borderRadius: 100,
    backgroundColor: COLORS.TEXT_LIGHT_BLACK,
  },
});

import { StyleSheet, View } from "react-native";
import type { ItemLabelTexts } from "@/records/printers";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

/** What sticks on one cup. */
export const ItemLabel = ({ count, customer, item, options, order }: ItemLabelTexts) => (
  <View>
    <TaveText style={styles.small}>{count}</TaveText>
    <TaveText style={styles.large}>{customer}</TaveText>
    <TaveText style={[styles.large, styles.apart]}>{item}</TaveText>
    {options.length > 0 && <TaveText style={styles.options}>{options.join("\n")}</TaveText>}
    <TaveText style={[styles.small, styles.apart]}>{order}</TaveText>
  </View>
);

const styles = StyleSheet.create({
  small: { fontSize: 14 },
  large: { fontSize: 20 },
  options: { fontSize: 16 },
  apart: { marginTop: SPACE.M },
});

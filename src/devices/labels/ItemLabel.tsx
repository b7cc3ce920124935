import { StyleSheet, View } from "react-native";
import type { ItemLabelTexts } from "@/records/printers";
import { SPACE } from "@/ui/sizes";
import { PrintedText } from "../pictures/PrintedText";

/** What sticks on one cup. */
export const ItemLabel = ({ count, customer, item, options, order }: ItemLabelTexts) => (
  <View>
    <PrintedText style={styles.small}>{count}</PrintedText>
    <PrintedText style={styles.large}>{customer}</PrintedText>
    <PrintedText style={[styles.large, styles.apart]}>{item}</PrintedText>
    {options.length > 0 && <PrintedText style={styles.options}>{options.join("\n")}</PrintedText>}
    <PrintedText style={[styles.small, styles.apart]}>{order}</PrintedText>
  </View>
);

const styles = StyleSheet.create({
  small: { fontSize: 14 },
  large: { fontSize: 20 },
  options: { fontSize: 16 },
  apart: { marginTop: SPACE.M },
});

import type { ReactNode } from "react";
import { type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";

interface Props {
  label: string;
  /** Milliseconds; with `notDate` whatever is to be shown as it is. */
  date: ReactNode;
  notDate?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
}

/** What happened and when, joined by a dashed line. Without a date there is no row. */
export const TransactionDate = ({ label, date, notDate, containerStyle }: Props) =>
  date ? (
    <View style={[styles.apart, containerStyle, styles.row]}>
      <TaveText style={styles.label}>{label}</TaveText>
      <View style={styles.line} />
      <TaveText style={styles.value}>{notDate ? date : dayjs(Number(date)).format("h:mma MMM DD, YYYY")}</TaveText>
    </View>
  ) : null;

const styles = StyleSheet.create({
  apart: { marginTop: SPACE.M },
  row: { flexDirection: "row", alignItems: "flex-end" },
  label: { fontSize: 16 },
  value: { flexShrink: 1, fontSize: 16, fontWeight: "400", textAlign: "right" },
  line: {
    flex: 1,
    height: 1,
    marginBottom: 4,
    marginHorizontal: 6,
    borderWidth: 1,
    borderStyle: "dashed",
    borderColor: COLORS.BORDER,
  },
});

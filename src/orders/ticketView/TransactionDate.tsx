import type { ReactNode } from "react";
import { StyleSheet } from "react-native";
import { COLORS } from "@/ui/colors";
import { DottedRow } from "@/ui/text/DottedRow";
import { dayjs } from "@/values/dates";

interface Props {
  label: string;
  /** Milliseconds; with `notDate` whatever is to be shown as it is. */
  date: ReactNode;
  notDate?: boolean;
}

/** What happened and when. Without a date there is no row. */
export const TransactionDate = ({ label, date, notDate }: Props) =>
  date ? (
    <DottedRow
      marginTop
      label={label}
      value={notDate ? date : dayjs(Number(date)).format("h:mma MMM DD, YYYY")}
      textStyle={styles.text}
      labelStyle={styles.label}
    />
  ) : null;

const styles = StyleSheet.create({
  text: { fontSize: 16, color: COLORS.TEXT_LIGHT_BLACK },
  label: { fontWeight: "700" },
});

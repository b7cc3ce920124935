// Rows of a bank's figures that open to show what they are the sum of.
import { type ReactNode, useState } from "react";
import { StyleSheet, View } from "react-native";
import type { Cents } from "@/records/common";
import type { CashDrawerEvent } from "@/records/staff";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { sum } from "@/values/sum";
import { by, dollars, totalOf } from "../cash/cashFigures";
import { FlexTextRow } from "../cash/FlexTextRow";

/**
 * One addend of an expandable row. `key` may be of any type, but it becomes the React key through
 * `String`, so it has to stay unique within its row after that.
 */
export interface ReportEntry {
  key: unknown;
  label: string;
  value: Cents;
  /**
   * Left out for figures that can't be edited; the line then gets no press handler.
   */
  onEdit?: () => void;
}

interface RowProps {
  label: string;
  bold?: boolean;
  borderBottom?: boolean;
}

/**
 * The value is summed from the very entries that are listed, so the total and the details agree:
 * entries of 1500, -500 and 0 cents make 1000. With no entries the child is `false`, and
 * `ReportRow` then draws a plain line that can't be opened.
 */
export const CashReportExpandableRow = ({ events, ...row }: RowProps & { events: ReportEntry[] }) => (
  <ReportRow {...row} value={dollars(sum(events.map(({ value }) => value)))}>
    {events.length > 0 && (
      <View style={[reportStyles.box, styles.details]}>
        {events.map(({ key, label, value, onEdit }) => (
          <FlexTextRow key={String(key)} label={label} value={dollars(value)} onButtonPress={onEdit} />
        ))}
      </View>
    )}
  </ReportRow>
);

/** A drawer's pay-ins and pay-outs. */
export const CashEventRow = ({ events }: { events: CashDrawerEvent[] }) => (
  <ReportRow label="Paid In/Out" value={dollars(totalOf(events))}>
    {events.length > 0 &&
      events.map(({ ID, AMOUNT, DATE_SENT, FULL_NAME, NOTES }) => (
        <View key={ID} style={styles.details}>
          <TaveText style={styles.small}>
            {`${AMOUNT < 0 ? "Payout" : "Payin"} for ${dollars(AMOUNT)} made on ${dayjs(DATE_SENT).format("h:mma MMM Do")}${by(FULL_NAME)}`}
          </TaveText>
          {NOTES ? <TaveText style={[styles.small, styles.notes]}>{NOTES}</TaveText> : null}
        </View>
      ))}
  </ReportRow>
);

/** Without details it keeps the chevron's room, so that all values stand in one column. */
export function ReportRow(props: RowProps & { value: string; onButtonPress?: () => void; children?: ReactNode }) {
  // `borderBottom` is held back so that the line is drawn below the details, not between them and
  // their heading. `children` is held back because `FlexTextRow` gets the chevron or its spacer as
  // its child.
  const { borderBottom, children, ...row } = props;
  // Each row starts closed and remembers its own state.
  const [isOpen, setOpen] = useState(false);
  const line = (
    <FlexTextRow {...row}>{children ? <Chevron isOpen={isOpen} /> : <View style={styles.chevron} />}</FlexTextRow>
  );
  // Only the heading line is inside the `Touchable`. The details stand beside it, so that pressing
  // an entry's edit button doesn't close the row.
  return (
    <View style={borderBottom && reportStyles.line}>
      {children ? (
        <Touchable aria-expanded={isOpen} onPress={() => setOpen(!isOpen)}>
          {line}
        </Touchable>
      ) : (
        line
      )}
      {isOpen && children}
    </View>
  );
}

/**
 * The icon's size equals the width in `styles.chevron`, which the empty spacer in `ReportRow` uses
 * too. Change the two numbers together, or rows with and without details fall out of line.
 */
export const Chevron = ({ isOpen }: { isOpen: boolean }) => (
  <Icon name={isOpen ? "chevron-down" : "chevron-right"} size={14} color={COLORS.ACCENT} style={styles.chevron} />
);

/**
 * Shared by the views of a bank: `box` frames a whole report as well as the opened details within
 * it, and `line` divides groups of rows.
 */
export const reportStyles = StyleSheet.create({
  box: {
    paddingVertical: SPACE.XS,
    paddingHorizontal: SPACE.L,
    borderWidth: 1,
    borderColor: COLORS.BORDER,
    borderRadius: RADIUS,
  },
  line: { borderBottomWidth: 1, borderColor: COLORS.BORDER },
});

const styles = StyleSheet.create({
  chevron: { width: 14 },
  details: { marginBottom: SPACE.M },
  small: { fontSize: 14, fontWeight: "400" },
  notes: { marginLeft: SPACE.L, color: COLORS.TEXT_DARK_GRAY },
});

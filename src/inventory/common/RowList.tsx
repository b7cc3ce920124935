// The long lists of the stock dialogs. Only the rows in sight are drawn, so what is typed into one lives in its dialog.
import { Children, type ReactNode, useEffect, useRef } from "react";
import { type ScrollView, StyleSheet, View } from "react-native";
import type { Time } from "@/records/common";
import { Standing } from "@/ui/buttons/Standing";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { FormError } from "@/ui/fields/FormError";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { usePlaces } from "@/ui/lists/usePlaces";
import { useRowWindow } from "@/ui/lists/useRowWindow";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";

/** With its share of the width. */
export type Column = [title: string, share: number];

interface Props<Item> {
  columns: Column[];
  rows: Item[];
  renderRow: (row: Item) => ReactNode;
  /** When it changes, the list goes back to its top. */
  question?: string;
  /** Said while there is no row. */
  empty?: string;
}

export function RowList<Item extends { ID: number }>({ columns, rows, renderRow, question, empty }: Props<Item>) {
  const view = useRef<ScrollView>(null);
  const [range, updateRange] = useRowWindow(ROW_HEIGHT, 2);
  const places = usePlaces(rows, ({ ID }) => ID, question);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another question is what counts
  useEffect(() => void view.current?.scrollTo({ y: 0, animated: false }), [question]);
  return (
    <View role="table" style={styles.list}>
      <View role="row" style={[styles.row, styles.heads]}>
        {columns.map(([title, flex]) => (
          <TaveText key={title} role="columnheader" style={[styles.head, { flex }]}>
            {title}
          </TaveText>
        ))}
      </View>
      <KeyboardScrollView
        ref={view}
        onLayout={({ nativeEvent }) => updateRange({ height: nativeEvent.layout.height })}
        onScroll={({ nativeEvent }) => updateRange({ scrolled: nativeEvent.contentOffset.y })}
      >
        <View style={{ height: rows.length * ROW_HEIGHT, paddingTop: Math.min(range.first, rows.length) * ROW_HEIGHT }}>
          {rows.slice(range.first, range.last).map((row, at) => (
            <Standing key={row.ID} since={places[range.first + at]!}>
              {renderRow(row)}
            </Standing>
          ))}
        </View>
        {rows.length === 0 && empty !== undefined && <TaveText style={styles.empty}>{empty}</TaveText>}
      </KeyboardScrollView>
    </View>
  );
}

/** One row. Each child is a cell: a text, a number or a view. */
export const Cells = ({ columns, children }: { columns: Column[]; children: ReactNode }) => (
  <View role="row" style={styles.row}>
    {Children.map(children, (cell, at) => (
      <View role="cell" style={[styles.cell, { flex: columns[at]![1] }]}>
        {typeof cell === "object" ? (
          cell
        ) : (
          <TaveText numberOfLines={2} style={cellText}>
            {cell}
          </TaveText>
        )}
      </View>
    ))}
  </View>
);

/** A field in a cell, with what is wrong with it. */
export const Entry = ({ error, children }: { error: string | false; children: ReactNode }) => (
  <>
    {children}
    <View style={styles.error}>
      <FormError error={error || null} />
    </View>
  </>
);

export const RowButton = (props: { onPress: () => void; loading?: boolean; disabled?: boolean; children: string }) => (
  <TaveButton {...props} containerStyle={styles.button} textStyle={styles.buttonText} />
);

export const formatRowTime = (time: Time | null | undefined) => (time ? dayjs(time).format("MM/DD/YY h:mma") : "-");

const ROW_HEIGHT = 76;

const styles = StyleSheet.create({
  list: { flex: 1 },
  row: {
    height: ROW_HEIGHT,
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.L,
    marginHorizontal: SPACE.XL,
    paddingHorizontal: SPACE.M,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
  heads: { height: 48 },
  head: { fontSize: 16, fontWeight: "500", color: COLORS.TEXT_DARK_GRAY },
  cell: { alignItems: "flex-start" },
  text: { maxWidth: "100%", fontSize: 18, fontWeight: "400" },
  error: { marginTop: -SPACE.XS }, // or the field and its message would touch the lines around the row
  empty: { margin: SPACE.XXL, fontSize: 18, fontWeight: "400", textAlign: "center", color: COLORS.TEXT_DARK_GRAY },
  button: { paddingVertical: 10, paddingHorizontal: SPACE.XL },
  buttonText: { fontSize: 16 },
});

export const cellText = styles.text;

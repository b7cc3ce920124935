// A short table inside a card or a dialog: columns of one width, the last one at the right. Long ones are a `Table`.
import { Children, type ReactNode } from "react";
import { type StyleProp, StyleSheet, type TextStyle, View } from "react-native";
import { Touchable } from "../buttons/Touchable";
import { COLORS } from "../colors";
import { SPACE } from "../sizes";
import { TaveText } from "../text/TaveText";

interface Props<Cell> {
  cells: Cell[];
  /** Of a last column that needs less or more than its share: the others share the rest. */
  lastWidth?: number;
}

export const ColumnHeads = ({ cells, lastWidth }: Props<string>) => (
  <View style={[styles.row, styles.heads]}>{renderCells(cells, styles.head, lastWidth)}</View>
);

/** A cell is a text, a number or a view. */
export function ColumnRow({ cells, lastWidth, onPress }: Props<ReactNode> & { onPress?: () => void }) {
  const Row = onPress ? Touchable : View;
  return (
    <Row style={styles.row} {...(onPress && { onPress })}>
      {renderCells(cells, styles.text, lastWidth)}
    </Row>
  );
}

/** In the place of rows: why there are none. */
export const NoRows = ({ children }: { children: string }) => <TaveText style={styles.none}>{children}</TaveText>;

const renderCells = (cells: ReactNode[], style: StyleProp<TextStyle>, width?: number) =>
  Children.map(cells, (cell, at) => (
    <View
      style={[styles.cell, at < cells.length - 1 ? styles.shared : [styles.last, width ? { width } : styles.shared]]}
    >
      {typeof cell === "object" ? (
        cell
      ) : (
        <TaveText numberOfLines={3} style={[style, at === cells.length - 1 && styles.right]}>
          {cell}
        </TaveText>
      )}
    </View>
  ));

const styles = StyleSheet.create({
  row: {
    minHeight: 52,
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.M,
    paddingVertical: SPACE.S,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
  heads: { minHeight: 0 },
  cell: { flexDirection: "row" },
  shared: { flex: 1 },
  last: { justifyContent: "flex-end" },
  right: { textAlign: "right" },
  none: {
    paddingVertical: SPACE.L,
    fontSize: 16,
    fontWeight: "400",
    textAlign: "center",
    color: COLORS.TEXT_DARK_GRAY,
  },
  head: { flexShrink: 1, fontSize: 14, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
  text: { flexShrink: 1, fontSize: 16, fontWeight: "400" },
});

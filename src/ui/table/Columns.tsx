// A short table inside a card or a dialog: columns of one width, the last one at the right. Long ones are a `Table`.
import { Children, type ReactNode } from "react";
import { type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import { Touchable } from "../buttons/Touchable";
import { COLORS } from "../colors";
import { SPACE } from "../sizes";
import { TaveText } from "../text/TaveText";
import { useWholeWords } from "../text/useWholeWords";

interface Props<Cell> {
  cells: Cell[];
  /** Of a last column that needs less or more than its share: the others share the rest. */
  lastWidth?: number;
}

export const ColumnHeads = ({ cells, lastWidth }: Props<string>) => (
  <View style={[styles.row, styles.heads]}>{renderCells(cells, HEAD, lastWidth)}</View>
);

/** A cell is a text, a number or a view. */
export function ColumnRow({ cells, lastWidth, onPress }: Props<ReactNode> & { onPress?: () => void }) {
  const Row = onPress ? Touchable : View;
  return (
    <Row style={styles.row} {...(onPress && { onPress })}>
      {renderCells(cells, TEXT, lastWidth)}
    </Row>
  );
}

/** In the place of rows: why there are none. */
export const NoRows = ({ children }: { children: string }) => <TaveText style={styles.none}>{children}</TaveText>;

const renderCells = (cells: ReactNode[], size: number, width?: number) =>
  Children.map(cells, (cell, at) => {
    const isLast = at === cells.length - 1;
    return (
      <Cell size={size} isLast={isLast} style={isLast && width ? { width } : [styles.shared, !!width && styles.least]}>
        {cell}
      </Cell>
    );
  });

interface CellProps {
  size: number;
  isLast: boolean;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
}

function Cell({ size, isLast, style, children }: CellProps) {
  const { fontSize, onLayout } = useWholeWords(typeof children === "object" ? "" : String(children), size);
  return (
    <View style={[styles.cell, isLast && styles.last, style]} onLayout={onLayout}>
      {typeof children === "object" ? (
        children
      ) : (
        <TaveText
          numberOfLines={3}
          style={[styles.text, size === HEAD && styles.head, { fontSize }, isLast && styles.right]}
        >
          {children}
        </TaveText>
      )}
    </View>
  );
}

const HEAD = 14;
const TEXT = 16;

const styles = StyleSheet.create({
  row: {
    minHeight: 52,
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    gap: SPACE.M,
    paddingVertical: SPACE.S,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
  heads: { minHeight: 0 },
  cell: { flexDirection: "row" },
  shared: { flex: 1 },
  // A wide last column then stands below the others, where it would leave them less.
  least: { minWidth: 68 },
  last: { justifyContent: "flex-end" },
  right: { textAlign: "right" },
  none: {
    paddingVertical: SPACE.L,
    fontSize: 16,
    fontWeight: "400",
    textAlign: "center",
    color: COLORS.TEXT_DARK_GRAY,
  },
  head: { color: COLORS.TEXT_DARK_GRAY },
  text: { flexShrink: 1, fontWeight: "400" },
});

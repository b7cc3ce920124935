/*
 * Draws the pieces of a table: body cells, the scrolling part of a row, and headings. A cell reads
 * its field from the row, lets the column's `format` change it, and passes it to `toCellText` with
 * the accents of row and column, some of which also choose the font and colour. Headings and cells
 * take their width from the same column and grow by the same rule, which keeps them in line.
 */
import { memo, type ReactNode } from "react";
import { StyleSheet, Text, View } from "react-native";
import { Touchable } from "../buttons/Touchable";
import { BACKGROUND_GRAY, COLORS, GRAY, MEDIUM_LINE, TABLE_GRAY, WHITE } from "../colors";
import { textStyle } from "../fonts";
import { Container } from "../layout/Container";
import { Icon } from "../text/Icon";
import { WrenText } from "../text/WrenText";
import type { TableColumn } from "./Table";
import { type TableCellAccent, toCellText } from "./tableText";

/**
 * `Table` multiplies this by the number of undrawn rows to keep their room: 30 rows skipped at the
 * top become 1320 of padding. Cells therefore have it as a fixed height, and two lines of 18 fit
 * into it.
 */
export const TABLE_ROW_HEIGHT = 44;

interface Props<Row> {
  row: Row;
  column: TableColumn<Row>;
  /** In the first column that stays in place. */
  isPinned?: boolean;
  isFooted?: boolean;
  isExpanded?: boolean;
  /** Draws a chevron. */
  onExpand?: (row: Row) => void;
}

export function TableCell<Row extends object>({ row, column, isPinned, isFooted, isExpanded, onExpand }: Props<Row>) {
  // `ACCENTS` counts only where `accents` is null or undefined; an empty `accents` list still
  // hides it.
  const { accents, ACCENTS } = row as { accents?: TableCellAccent[]; ACCENTS?: TableCellAccent[] };
  const all = [...(accents ?? ACCENTS ?? []), ...(column.accents ?? [])];
  const raw = (row as Record<string, unknown>)[column.id];
  // The accents apply to what `format` returns: 150 with "dollars" becomes "$1.50", while a text
  // that isn't numeric keeps its wording.
  const text = toCellText(column.format ? column.format(raw, row) : raw, all);
  const isSecondary = all.includes("secondary");
  // Unfolding wins over the column's own touch, so one tap never does both. `Table` gives a footer
  // no `onExpand`, which leaves it the column's `onTouch`.
  const onTouch = onExpand ?? column.onTouch;
  // Later styles win: the footer's background has to come after that of a pinned cell. For a cell
  // that isn't pinned the width is only a start, from which `filling` lets it grow.
  const box = [
    styles.cell,
    isPinned ? styles.pinned : styles.filling,
    isFooted && styles.footed,
    { width: column.width },
  ];
  const content = (
    <>
      {onExpand ? (
        <Icon name={isExpanded ? "chevron-down" : "chevron-right"} size={12} color={GRAY} width={20} />
      ) : null}
      <Text
        numberOfLines={2}
        style={[
          all.includes("bold") ? styles.bold : isPinned ? styles.medium : styles.text,
          styles[column.align ?? (isPinned ? "left" : "center")],
          isSecondary && styles.secondary,
          isSecondary && isPinned && styles.indented,
          column.onTouch && styles.link,
        ]}
      >
        {text}
      </Text>
    </>
  );
  if (!onTouch) return <View style={box}>{content}</View>;
  // `call` keeps the column as `this` for an `onTouch` written as a method. A row's own `onExpand`
  // gets the column as `this` too.
  return (
    <Touchable onPress={() => onTouch.call(column, row)} style={box}>
      {content}
    </Touchable>
  );
}

interface RowProps<Row> extends Pick<Props<Row>, "row" | "isFooted"> {
  /**
   * Has to stay the same array between draws, or `memo` finds a change in each row; `Table` keeps
   * it with `useMemo`.
   */
  columns: TableColumn<Row>[];
}

/** The cells that scroll sideways. Remembered, since every change of the rows in view redraws the table. */
export const TableRow = memo(({ row, columns, isFooted }: RowProps<object>) => (
  <View style={styles.row}>
    {columns.map((column) => (
      <TableCell key={column.id} row={row} column={column} isFooted={isFooted} />
    ))}
  </View>
)) as <Row extends object>(props: RowProps<Row>) => ReactNode;

export const TableHeaderCell = <Row,>({ column, isPinned }: Pick<Props<Row>, "column" | "isPinned">) => (
  <Container style={[styles.header, !isPinned && styles.filling, { width: column.width }]}>
    <WrenText
      flex
      size={13}
      height={16}
      lines={2}
      color={WHITE}
      bold={column.accents?.includes("bold")}
      text={column.align ?? (isPinned ? "left" : "center")}
    >
      {column.label}
    </WrenText>
  </Container>
);

const text = { flex: 1, fontSize: 14, lineHeight: 18 } as const;

// All of them are known beforehand: a table draws hundreds of cells at a time while it scrolls.
const styles = StyleSheet.create({
  header: { minHeight: TABLE_ROW_HEIGHT, paddingHorizontal: 12, flexDirection: "row", alignItems: "center" },
  cell: {
    height: TABLE_ROW_HEIGHT,
    paddingHorizontal: 12,
    flexDirection: "row",
    alignItems: "center",
    borderTopWidth: 1,
    borderColor: MEDIUM_LINE,
    backgroundColor: WHITE,
  },
  pinned: { borderRightWidth: 1, backgroundColor: TABLE_GRAY },
  // Columns share the room that their widths leave.
  filling: { flexGrow: 1 },
  footed: { backgroundColor: BACKGROUND_GRAY },
  row: { flexDirection: "row" },
  text: textStyle(text),
  medium: textStyle(text, { fontWeight: "500" }),
  bold: textStyle(text, { fontWeight: "700" }),
  left: { textAlign: "left" },
  center: { textAlign: "center" },
  right: { textAlign: "right" },
  secondary: { color: GRAY },
  indented: { paddingLeft: 12 },
  link: { color: COLORS.ACCENT },
});

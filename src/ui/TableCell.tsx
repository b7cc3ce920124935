import { memo, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { Container } from "./Container";
import { BACKGROUND_GRAY, COLORS, GRAY, MEDIUM_LINE, TABLE_GRAY, WHITE } from "./colors";
import { Icon } from "./Icon";
import type { TableColumn } from "./Table";
import { type TableCellAccent, toCellText } from "./tableText";
import { WrenText } from "./WrenText";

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
  const { accents, ACCENTS } = row as { accents?: TableCellAccent[]; ACCENTS?: TableCellAccent[] };
  const all = [...(accents ?? ACCENTS ?? []), ...(column.accents ?? [])];
  const raw = (row as Record<string, unknown>)[column.id];
  const text = toCellText(column.format ? column.format(raw, row) : raw, all);
  const isSecondary = all.includes("secondary");
  const onTouch = onExpand ?? column.onTouch;
  return (
    <Container
      onTouch={onTouch && (() => onTouch.call(column, row))}
      background={isFooted ? BACKGROUND_GRAY : isPinned ? TABLE_GRAY : WHITE}
      style={[styles.cell, isPinned && styles.pinned, { width: column.width }]}
    >
      {onExpand ? (
        <Icon name={isExpanded ? "chevron-down" : "chevron-right"} size={12} color={GRAY} width={20} />
      ) : null}
      <WrenText
        flex
        size={14}
        lines={1}
        medium={isPinned}
        bold={all.includes("bold")}
        color={column.onTouch ? COLORS.ACCENT : isSecondary ? GRAY : undefined}
        text={column.align ?? (isPinned ? "left" : "center")}
        pl={isPinned && isSecondary ? 12 : 0}
      >
        {text}
      </WrenText>
    </Container>
  );
}

interface RowProps<Row> extends Pick<Props<Row>, "row" | "isFooted"> {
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
  <Container style={[styles.header, { width: column.width }]}>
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

const styles = StyleSheet.create({
  header: { minHeight: TABLE_ROW_HEIGHT, paddingHorizontal: 12, flexDirection: "row", alignItems: "center" },
  cell: {
    height: TABLE_ROW_HEIGHT,
    paddingHorizontal: 12,
    flexDirection: "row",
    alignItems: "center",
    borderTopWidth: 1,
    borderColor: MEDIUM_LINE,
  },
  pinned: { borderRightWidth: 1 },
  row: { flexDirection: "row" },
});

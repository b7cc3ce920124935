import { Children, type ReactNode, useMemo, useState } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { toggled } from "@/values/lists";
import { ACCENT_COLOR, LINE_WHITE, WHITE } from "../colors";
import { useRowWindow } from "../lists/useRowWindow";
import { Icon } from "../text/Icon";
import { type SyncedScrollGroup, SyncedScrollView } from "./SyncedScrollView";
import { TABLE_ROW_HEIGHT, TableCell, TableHeaderCell, TableRow } from "./TableCell";
import type { TableCellAccent } from "./tableText";

export interface TableColumn<Row = object> {
  /** The field of a row that it shows. */
  id: string;
  label?: string;
  width: number;
  accents?: TableCellAccent[];
  /** Centred, except for a first column that stays in place. */
  align?: "left" | "center" | "right";
  /** Gives what is shown for a value, before the accents. */
  format?(value: unknown, row: Row): unknown;
  /** For a first column that stays in place: its cells get a chevron and call this. */
  onExpand?(row: Row): void;
  onTouch?(row: Row): void;
}

/** What a row may hold besides its values. */
interface RowExtras<Row> {
  ID?: unknown;
  /** The rows below this one, shown once it is unfolded. */
  EXPAND_ROWS?(row: Row): Row[];
  /** Takes the place of the column's. */
  onExpand?(row: Row): void;
}

export interface TableProps<Row extends object = object> {
  columns: TableColumn<Row>[];
  data: Row[];
  /** The header stays in view while the rows scroll, wherever the table's place has a fixed height. */
  isFixedHeader?: boolean;
  /** The first column stays in place while the others scroll sideways. */
  isFixedColumnHeader?: boolean;
  /** The last row is drawn as a footer. */
  isFooterIncluded?: boolean;
  /** How many blocks the children put above the header. */
  stickyOffset?: number;
  /** Further blocks that stay in view. */
  stickies?: number[];
  children?: ReactNode;
}

/** Plain records in rows, a field to a column. */
export function Table<Row extends object>(props: TableProps<Row>) {
  const { columns, data, isFixedHeader, isFixedColumnHeader, isFooterIncluded, stickies = [], children } = props;
  const [expandedRows, setExpandedRows] = useState<unknown[]>([]);
  const [group] = useState<SyncedScrollGroup>(() => ({ members: new Set() }));
  const [range, updateRange] = useRowWindow(TABLE_ROW_HEIGHT, 10);

  const pinned = isFixedColumnHeader ? columns[0] : undefined;
  const others = useMemo(() => (isFixedColumnHeader ? columns.slice(1) : columns), [columns, isFixedColumnHeader]);
  const rows = useMemo(() => {
    const toggle = ({ ID }: RowExtras<Row>) => setExpandedRows((ids) => toggled(ids, ID));

    return data.flatMap((row, index) => {
      const { ID, EXPAND_ROWS, onExpand = pinned?.onExpand ?? (EXPAND_ROWS && toggle) } = row as RowExtras<Row>;
      const isFooted = isFooterIncluded && index === data.length - 1;
      const isExpanded = EXPAND_ROWS && expandedRows.includes(ID);
      const below = isExpanded ? EXPAND_ROWS(row) : [];
      return [
        { row, key: `${index}`, isFooted, isExpanded, onExpand: isFooted ? undefined : onExpand },
        ...below.map((row, place) => ({ row, key: `${index}.${place}`, isFooted })),
      ];
    });
  }, [data, pinned, isFooterIncluded, expandedRows]);
  // A table that scrolls by itself draws the rows in view, and keeps the room of the others.
  const drawn = isFixedHeader ? rows.slice(range.first, range.last) : rows;
  const room = isFixedHeader && {
    paddingTop: Math.min(range.first, rows.length) * TABLE_ROW_HEIGHT,
    paddingBottom: Math.max(0, rows.length - range.last) * TABLE_ROW_HEIGHT,
  };

  const blocks = [
    ...Children.toArray(children),
    <View key="header" style={styles.header}>
      {pinned ? <TableHeaderCell column={pinned} isPinned /> : null}
      <SyncedScrollView group={group} more={<MoreColumns />}>
        {others.map((column) => (
          <TableHeaderCell key={column.id} column={column} />
        ))}
      </SyncedScrollView>
    </View>,
    <View
      key="body"
      style={[styles.body, room]}
      onLayout={({ nativeEvent }) => updateRange({ rowsTop: nativeEvent.layout.y })}
    >
      {pinned ? (
        <View>
          {drawn.map(({ key, ...cell }) => (
            <TableCell key={key} {...cell} column={pinned} isPinned />
          ))}
        </View>
      ) : null}
      <SyncedScrollView group={group} showsHorizontalScrollIndicator persistentScrollbar>
        <View style={styles.rows}>
          {drawn.map(({ key, row, isFooted }) => (
            <TableRow key={key} row={row} columns={others} isFooted={isFooted} />
          ))}
        </View>
      </SyncedScrollView>
    </View>,
  ];
  if (!isFixedHeader) return <View>{blocks}</View>;
  return (
    <ScrollView
      stickyHeaderIndices={[props.stickyOffset ?? blocks.length - 2, ...stickies]}
      bounces={false}
      showsVerticalScrollIndicator={false}
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => updateRange({ scrolled: nativeEvent.contentOffset.y })}
      onLayout={({ nativeEvent }) => updateRange({ height: nativeEvent.layout.height })}
    >
      {blocks}
    </ScrollView>
  );
}

/** A table that ends at a column's edge would look complete without it. */
const MoreColumns = () => (
  <View style={styles.more}>
    <Icon name="chevron-right" size={10} color={WHITE} />
  </View>
);

const styles = StyleSheet.create({
  header: {
    flexDirection: "row",
    backgroundColor: ACCENT_COLOR,
    borderColor: LINE_WHITE,
    borderWidth: 1,
    borderBottomWidth: 0,
  },
  more: {
    position: "absolute",
    top: 0,
    right: 0,
    bottom: 0,
    width: 16, // clear of the heading that it cuts, which needs the rest
    alignItems: "center",
    justifyContent: "center",
    backgroundColor: ACCENT_COLOR,
    pointerEvents: "none",
  },
  rows: { flexGrow: 1 },
  body: { flexDirection: "row", borderColor: LINE_WHITE, borderWidth: 1, borderTopWidth: 0 },
});

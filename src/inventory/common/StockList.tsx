// The side lists of the stock screens, whose records the store holds whole.
import type { IFuseOptions } from "fuse.js";
import { type ReactNode, useMemo } from "react";
import { StyleSheet, View } from "react-native";
import { useSelector } from "react-redux";
import type { Section } from "@/store/listSlice";
import type { RootState } from "@/store/reducer";
import { Sidebar } from "@/ui/lists/Sidebar";
import { renderCountedHeader } from "@/ui/lists/SideRow";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { type Named, useSearched } from "./useSearched";

interface Props<Item> {
  /** Holds the search and the selection. */
  sliceName: "inventoryLog" | "supply" | "label";
  items: Item[];
  searchBy: IFuseOptions<Named>;
  toSections: (listed: Item[]) => Section<Item>[];
  renderItem: (item: Item, color: string) => ReactNode;
  renderHeader?: (section: Section<Item>) => ReactNode;
}

export function StockList<Item extends Named>({ items, searchBy, toSections, ...list }: Props<Item>) {
  const search = useSelector((state: RootState) => state[list.sliceName].search);
  const found = useSearched(items, search, searchBy);
  const listed = found?.items ?? items;
  const sections = useMemo(() => toSections(listed), [toSections, listed]);
  return (
    <Sidebar<Item>
      section
      ignoreReset
      data={sections}
      question={found?.search}
      renderHeader={renderCountedHeader}
      // Rows change their place with their stock: the list must not follow the one at its top.
      maintainVisibleContentPosition={UNANCHORED}
      {...list}
    />
  );
}

const UNANCHORED = { disabled: true };

interface RowProps {
  color: string;
  name: string;
  /** Under the name. */
  detail?: string;
  /** At the right, one below the other. */
  amount?: string;
  unit?: string;
}

export const StockRow = ({ color, name, detail, amount, unit }: RowProps) => (
  <View style={styles.row}>
    <View style={styles.names}>
      <TaveText numberOfLines={2} style={[styles.large, { color }]}>
        {name}
      </TaveText>
      {detail ? (
        <TaveText numberOfLines={1} style={[styles.small, { color }]}>
          {detail}
        </TaveText>
      ) : null}
    </View>
    <View style={styles.figures}>
      {amount ? <TaveText style={[styles.large, { color }]}>{amount}</TaveText> : null}
      {unit ? <TaveText style={[styles.small, { color }]}>{unit}</TaveText> : null}
    </View>
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", gap: SPACE.M },
  names: { flex: 1 },
  figures: { alignItems: "flex-end" },
  large: { fontSize: 18 },
  small: { fontSize: 15, fontWeight: "400" },
});

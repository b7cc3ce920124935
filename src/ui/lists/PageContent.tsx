import { Fragment, type ReactNode, useState } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { shallowEqual, useSelector } from "react-redux";
import { getListSlice, type ListSliceName } from "@/store/actions/lists/pageList";
import type { RootState } from "@/store/reducer";
import { WHITE } from "../colors";
import { KeyboardScrollView } from "../layout/KeyboardScrollView";
import { useIsUpright } from "../layout/windowShape";
import { RADIUS } from "../sizes";
import { TaveText } from "../text/TaveText";

interface Props<Row extends { ID: unknown }> {
  /** The list that the record was picked from. */
  sliceName: ListSliceName;
  /** Gets the pane's scroll view, too, so that a record can scroll back to its top. */
  renderElement: (record: Row, scrollView: ScrollView | null) => ReactNode;
  /** Shown while no record is chosen. */
  renderEmpty: () => ReactNode;
  /** The list holds sections. */
  section?: boolean;
  /** Without it the content has the pane's height, and scrolls by itself where it must. */
  scrollEnabled?: boolean;
  /** Lists to search in place of the slice's, the override first. */
  data?: readonly object[];
  dataOverride?: readonly object[];
  isValidating?: boolean;
  /** Makes no room for the on-screen keyboard. */
  notAware?: boolean;
  /** The content reaches the pane's edges. */
  flush?: boolean;
}

/** Below a page that scrolls. */
export const PAGE_END = 84;

/** The record picked from a side list. */
export function PageContent<Row extends { ID: unknown }>(props: Props<Row>) {
  const { sliceName, renderElement, renderEmpty, section, scrollEnabled, isValidating, notAware } = props;
  const slice = useSelector((state: RootState) => {
    const { loading, data, selected } = getListSlice(state, sliceName);
    return { loading, data, selected };
  }, shallowEqual);
  const [scrollView, setScrollView] = useState<ScrollView | null>(null);
  const isUpright = useIsUpright();
  const padding = props.flush ? styles.flush : [styles.content, isUpright && styles.narrow];

  if (slice.loading) {
    return (
      <View style={[styles.pane, styles.center]}>
        <TaveText>Loading</TaveText>
      </View>
    );
  }
  const list = props.dataOverride ?? props.data ?? slice.data ?? [];
  const records = (section ? list.flatMap((entry) => (entry as { data: Row[] }).data) : list) as Row[];
  const record = slice.selected == null || isValidating ? undefined : records.find(({ ID }) => ID === slice.selected);
  if (!record) return <View style={[styles.pane, styles.center]}>{renderEmpty()}</View>;

  // Another record starts afresh, at its top: nothing typed for the last one may stay.
  const key = String(record.ID);
  const content = <Fragment key={key}>{renderElement(record, scrollView)}</Fragment>;
  if (!scrollEnabled) return <View style={[styles.pane, padding]}>{content}</View>;
  const Pane = notAware ? ScrollView : KeyboardScrollView;
  return (
    <Pane key={key} ref={setScrollView} style={styles.pane} contentContainerStyle={padding}>
      {content}
      <View style={styles.end} />
    </Pane>
  );
}

const styles = StyleSheet.create({
  pane: { flex: 1, borderRadius: RADIUS, backgroundColor: WHITE },
  center: { alignItems: "center", justifyContent: "center" },
  content: { flexGrow: 1, paddingVertical: 40, paddingHorizontal: 64 },
  flush: { overflow: "hidden" },
  narrow: { paddingHorizontal: 20 },
  end: { height: PAGE_END },
});

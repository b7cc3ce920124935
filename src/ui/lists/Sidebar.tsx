import { useFocusEffect } from "@react-navigation/native";
import type { FlashListProps, FlashListRef } from "@shopify/flash-list";
import {
  type ReactNode,
  type Ref,
  type RefObject,
  useCallback,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useReducer,
  useRef,
  useState,
} from "react";
import { Image, ScrollView, StyleSheet, View } from "react-native";
import { useDispatch, useSelector, useStore } from "react-redux";
import { appWindow } from "@/platform/window";
import {
  emptySearch,
  getListSlice,
  ListPager,
  type ListSliceName,
  type PagedList,
} from "@/store/actions/lists/pageList";
import type { Section } from "@/store/listSlice";
import { type RootState, updateSlice } from "@/store/reducer";
import { ignore } from "@/values/ignore";
import { TaveButton } from "../buttons/TaveButton";
import { Touchable } from "../buttons/Touchable";
import { COLORS, WHITE } from "../colors";
import { useIsNarrow } from "../layout/windowShape";
import { RADIUS, SPACE, TOUCH } from "../sizes";
import { TaveText } from "../text/TaveText";
import { List } from "./List";
import { NotLoaded } from "./Loading";
import { SideHeader } from "./SideHeader";
import { useReconnect } from "./useReconnect";

/** What a screen may ask of its side list. */
export interface SidebarHandle {
  /** Asks for the next page. */
  loadData(): void;
  scrollToItem(record: ListRecord): void;
}

interface ListRecord {
  ID: unknown;
}

type ListProps = Omit<FlashListProps<unknown>, "data" | "renderItem" | "onRefresh">;

interface Props<Row extends ListRecord> extends ListProps {
  /** The list that it shows, shared with the search bar and the detail pane. */
  sliceName: ListSliceName;
  /** The back office's path of its pages. */
  route?: string;
  renderItem: (record: Row, color: string, index: number, isSelected: boolean) => ReactNode;
  /** The rows, or sections of them, where the screen has them: nothing is asked for. */
  data?: readonly object[];
  /** What those answer: for another one the list begins at its top again. */
  question?: string | boolean;
  /** Takes that question back when nothing answers it. Without this, the search of the slice is emptied. */
  onReset?: () => void;
  /** The list has sections. Paged ones are made of groups of records: see the next two. */
  section?: boolean;
  /** Adds a record to its group. */
  sectionReduce?: (groups: Record<string, Row[]>, record: Row) => Record<string, Row[]>;
  /** Makes a section of a group. */
  sectionMap?: (records: Row[]) => Section<Row>;
  renderHeader?: (section: Section<Row>) => ReactNode;
  /** Each page comes oldest first. */
  reverseData?: boolean;
  /** The slice keeps its sections in `listData`, apart from the records in `data`. */
  useListData?: boolean;
  /** A title, or something in its place. */
  header?: ReactNode;
  /** Above the rows. */
  toggle?: ReactNode;
  /** Below them. */
  footer?: ReactNode;
  filterData?(list: readonly object[]): readonly object[];
  /** Takes the place of choosing the record. */
  onClick?: (record: Row) => void;
  onClickSoft?: (record: Row) => void;
  ignoreClick?: boolean;
  /** A search leaves the list as it is. */
  ignoreReset?: boolean;
  /** Others replace the rows, too, as `onRefresh` may: paging goes on below the last one. */
  followsRows?: boolean;
  /** Pulling the list down calls it. */
  onRefresh?: () => Promise<unknown>;
  isValidating?: boolean;
  /** Given while the screen's own rows could not be loaded: the list says so, and offers this. */
  onRetry?: () => void;
  ref?: Ref<SidebarHandle>;
}

/** A row, or the header of the section below it. */
type Entry<Row> = { row: Row } | { header: Section<Row> };

/** The list at the side of a screen: given by the screen, or paged from the back office into its slice. */
export function Sidebar<Row extends ListRecord>(props: Props<Row>) {
  const { sliceName, route, renderItem, data, section, sectionReduce, sectionMap, renderHeader, ...rest } = props;
  const { reverseData, useListData, header, toggle, filterData, onClick, onClickSoft, ignoreClick, ...others } = rest;
  const { ignoreReset, followsRows, onRefresh, isValidating, footer, question, onReset, ...more } = others;
  const { onRetry, ref, ...listProps } = more;

  const dispatch = useDispatch();
  const slice = useSelector((state: RootState) => getListSlice(state, sliceName));
  const pager = usePager(slice, {
    sliceName,
    route: route ?? "",
    isGiven: data !== undefined,
    reverseData,
    useListData,
    ignoreReset,
    followsRows,
    toSections:
      section && sectionReduce && sectionMap
        ? (records) => Object.values((records as Row[]).reduce(sectionReduce, {})).map((group) => sectionMap(group))
        : undefined,
  });

  const loaded = data ?? slice.listData ?? slice.data ?? none;
  const shown = useMemo(() => (filterData ? filterData(loaded) : loaded), [loaded, filterData]);
  const total = section ? (shown as Section<Row>[]).reduce((sum, { data }) => sum + 1 + data.length, 0) : shown.length;

  // The list lays out every entry that it gets, drawn or not: of many thousands it gets more as they are scrolled to.
  const [reach, setReach] = useState(FIRST_REACH);
  const list = useRef<FlashListRef<Entry<Row>>>(null);
  const kept = useKeptBehind(list);
  const count = Math.min(kept ?? reach, total);
  // Remembered, because the list asks for more with every new list that it gets.
  const reached = useMemo(
    () =>
      section
        ? flatten(shown as Section<Row>[], count)
        : shown.slice(0, count).map((row): Entry<Row> => ({ row: row as Row })),
    [shown, count, section],
  );
  const reachFurther = () => (count === total ? pager.loadData() : setReach(2 * reach));

  useImperativeHandle(ref, () => ({
    loadData: () => void pager.loadData(),
    scrollToItem: ({ ID }) => {
      const index = reached.findIndex((entry) => "row" in entry && entry.row.ID === ID);
      if (index >= 0) list.current?.scrollToIndex({ index, animated: true });
    },
  }));

  // The best answer to a search stands first.
  useOnChange([slice.search, slice.filter, question], () => {
    setReach(FIRST_REACH);
    if (list.current?.getAbsoluteLastScrollOffset()) list.current.scrollToOffset({ offset: 0, animated: false });
  });

  const [isRefreshing, setRefreshing] = useState(false);
  const refresh = async () => {
    setRefreshing(true);
    await onRefresh?.().then(() => pager.resume(), ignore);
    setRefreshing(false);
  };

  const choose = (record: Row) => {
    if (onClick) return onClick(record);
    dispatch(updateSlice({ [sliceName]: { loading: true } }));
    onClickSoft?.(record);
    dispatch(updateSlice({ [sliceName]: { loading: false, selected: record.ID } }));
  };

  const renderRow = (row: Row, index: number) => {
    const isSelected = row.ID === slice.selected;
    const color = isSelected ? WHITE : COLORS.TEXT_LIGHT_BLACK;
    const style = [styles.row, isSelected && styles.selected];
    const content = renderItem(row, color, index, isSelected);
    if (ignoreClick) return <View style={style}>{content}</View>;
    return (
      <Touchable aria-selected={isSelected} style={style} onPress={() => choose(row)}>
        {content}
      </Touchable>
    );
  };

  const refreshing = isRefreshing || pager.isLoading;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a key that is typed in the search bar must not redraw it
  const rows = useMemo(
    () => (
      <List
        {...(listProps as object)}
        ref={list}
        data={reached}
        question={question}
        maintainVisibleContentPosition={SHOWS_NEW_ROWS}
        keyExtractor={keyOf}
        getItemType={typeOf}
        renderItem={({ item, index }) =>
          "row" in item ? renderRow(item.row, index) : <View style={styles.section}>{renderHeader?.(item.header)}</View>
        }
        onEndReached={kept === null ? reachFurther : undefined}
        onEndReachedThreshold={0.5}
        {...(onRefresh && { onRefresh: refresh, refreshing })}
      />
    ),
    [props, reached, kept, slice.selected, refreshing],
  );

  const renderBody = () => {
    const isLoading = isValidating || (pager.isLoading && loaded.length === 0);
    if (isLoading || onRetry || (total === 0 && pager.hasFailed)) {
      return (
        <View style={styles.loading}>
          <NotLoaded loading={{ hasFailed: !isLoading, load: onRetry ?? (() => pager.reset()) }} what="The list" />
        </View>
      );
    }
    if (total === 0) return <NoResults onReset={onReset ?? (() => dispatch(emptySearch(sliceName, slice)))} />;
    return rows;
  };

  return (
    <View style={useIsNarrow() ? styles.above : styles.beside}>
      {typeof header === "string" ? <SideHeader title={header} /> : header}
      <View style={styles.box}>
        {toggle}
        {renderBody()}
        {footer}
      </View>
    </View>
  );
}

const none: object[] = [];
const FIRST_REACH = 500;
/** Keeping its place, the list would hide a row that is added at its top above its edge. */
const SHOWS_NEW_ROWS = { disabled: true };

/**
 * How many entries the list keeps while its screen is behind another: enough to stay where it is. Null in front. A
 * browser gives hidden rows no height, so that all would be in sight, and the end be reached again with every page.
 */
function useKeptBehind(list: RefObject<{ getAbsoluteLastScrollOffset(): number } | null>) {
  const [kept, setKept] = useState<number | null>(null);
  useFocusEffect(
    useCallback(() => {
      setKept(null);
      return () => {
        const bottom = (list.current?.getAbsoluteLastScrollOffset() ?? 0) + appWindow.size().window.height;
        setKept(Math.ceil(bottom / TOUCH));
      };
    }, [list]),
  );
  return kept;
}

/** Keeps a list loaded: afresh each time its screen comes into view, and whenever what it is searched for changes. */
function usePager({ search, filter, sync }: ReturnType<typeof getListSlice>, paged: PagedList) {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const store = useStore<RootState>();
  const [pager] = useState(() => new ListPager(store, paged, redraw));
  pager.list = paged;

  useLayoutEffect(() => {
    if (!pager.list.isGiven) pager.clear(); // before the rows of the last visit are seen
    return () => pager.stop();
  }, [pager]);
  useFocusEffect(
    useCallback(() => {
      if (!pager.list.isGiven) pager.reset();
    }, [pager]),
  );
  useOnChange([search, filter], () => pager.searchAgain());
  useOnChange([sync], () => pager.reset());
  useReconnect(() => pager.retry());
  return pager;
}

function useOnChange(values: unknown[], react: () => void) {
  const last = useRef(values);
  useEffect(() => {
    if (values.every((value, index) => value === last.current[index])) return;
    last.current = values;
    react();
  });
}

const flatten = <Row,>(sections: Section<Row>[], count: number): Entry<Row>[] =>
  sections.flatMap((header) => [{ header }, ...header.data.slice(0, count).map((row) => ({ row }))]).slice(0, count);

const typeOf = (entry: Entry<unknown>) => ("row" in entry ? "row" : "header");

/** A row may be a list of records that belong together. */
const keyOf = <Row extends ListRecord>(entry: Entry<Row>) => {
  if ("header" in entry) return `section ${entry.header.key ?? entry.header.title}`;
  return String([entry.row].flat()[0]?.ID);
};

const NoResults = ({ onReset }: { onReset: () => void }) => (
  <ScrollView contentContainerStyle={styles.empty}>
    <TaveText style={styles.emptyTitle}>No Results</TaveText>
    <TaveText style={styles.emptyText}>
      Your search did not find any results. Either widen your filter or search again
    </TaveText>
    <Image source={require("../../../assets/images/ticket/search.png")} style={styles.picture} resizeMode="contain" />
    <TaveButton alt onPress={onReset}>
      Reset Search
    </TaveButton>
  </ScrollView>
);

const styles = StyleSheet.create({
  beside: { width: 330, marginRight: SPACE.L },
  above: { height: "40%", marginBottom: SPACE.L },
  box: { flex: 1, borderRadius: RADIUS, overflow: "hidden", backgroundColor: WHITE },
  row: {
    height: 82,
    paddingHorizontal: 20,
    justifyContent: "center",
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
    backgroundColor: WHITE,
  },
  selected: { backgroundColor: COLORS.ACCENT },
  section: {
    height: 52,
    paddingHorizontal: 20,
    justifyContent: "center",
    backgroundColor: COLORS.NON_ACTIVE,
  },
  loading: { flex: 1, alignItems: "center", justifyContent: "center", padding: SPACE.XL },
  empty: { flexGrow: 1, padding: 24 },
  emptyTitle: { fontSize: 28, textAlign: "center", marginTop: 16 },
  emptyText: { fontSize: 16, fontWeight: "400", textAlign: "center", marginTop: 8, color: COLORS.TEXT_DARK_GRAY },
  picture: { flexGrow: 1, flexBasis: 0, width: "100%", marginVertical: 24 },
});

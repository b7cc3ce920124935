import type { FlashListRef } from "@shopify/flash-list";
import { useDeferredValue, useEffect, useMemo, useRef, useState } from "react";
import { type StyleProp, StyleSheet, useWindowDimensions, View, type ViewStyle } from "react-native";
import { Touchable } from "../buttons/Touchable";
import { COLORS, WHITE } from "../colors";
import { Sheet } from "../dialogs/Sheet";
import { useKeyboard } from "../layout/useKeyboard";
import { List } from "../lists/List";
import { RADIUS, SPACE, TOUCH } from "../sizes";
import { Icon } from "../text/Icon";
import { TaveText } from "../text/TaveText";
import { SearchBox } from "./SearchBox";

interface Item<Value> {
  label: string;
  /** What the button says once it is chosen, where that is not the label. */
  button?: string;
  value: Value;
}

interface Props<Value> {
  items: readonly Item<Value>[];
  value: Value;
  onChange: (value: Value) => void;
  /** What it is called; shown while the value is null. */
  placeholder: string;
  /** For long lists: lets the user type a part of a label. */
  searchPlaceholder?: string;
  /** For a choice of several: the list stays open, and `onChange` gets each item that is tapped. */
  several?: { chosen: readonly Value[]; text: string };
  /** Opens above, where there is room. */
  upward?: boolean;
  /** How many show before the list scrolls. */
  rows?: number;
  style?: StyleProp<ViewStyle>;
}

/** A choice from a list that opens below it, or above it near the window's end, over whatever lies there. */
export function Dropdown<Value>(props: Props<Value>) {
  const { items, value, onChange, placeholder, searchPlaceholder, several, upward, rows = MOST_ROWS, style } = props;
  const button = useRef<View>(null);
  const sheet = useRef<Sheet>(null);
  const [isOpen, setOpen] = useState(false);
  const [box, setBox] = useState<Box | null>(null);
  const chosen = useMemo(() => (value === null ? null : items.find((item) => item.value === value)), [items, value]);
  const keyboard = useKeyboard().height;
  const windowWidth = useWindowDimensions().width;
  const place = usePlace(box, heightOf(items, rows) + (searchPlaceholder ? SEARCH_HEIGHT : 0), keyboard, upward);

  const measure = () =>
    button.current?.measureInWindow((left, top, width, height) => setBox({ left, top, width, height }));
  // biome-ignore lint/correctness/useExhaustiveDependencies: the button's dialog moves with the keyboard and the window
  useEffect(() => {
    if (isOpen) measure();
  }, [keyboard, windowWidth]);

  const open = () => {
    setOpen(true);
    setBox(null);
    measure();
    sheet.current?.open();
  };
  const choose = (picked: Value) => {
    if (!several) sheet.current?.close();
    onChange(picked);
  };
  return (
    <View style={[styles.place, style]}>
      <Touchable ref={button} aria-expanded={isOpen} aria-label={placeholder} onPress={open} style={styles.button}>
        <TaveText numberOfLines={2} style={[styles.label, !chosen && !several?.chosen.length && styles.placeholder]}>
          {several?.text ?? chosen?.button ?? chosen?.label ?? placeholder}
        </TaveText>
        <Icon name={isOpen ? "chevron-up" : "chevron-down"} size={16} color={COLORS.TEXT_DARK_GRAY} />
      </Touchable>
      {/* On a sheet of its own: no pane that scrolls cuts it off, and no later panel covers it. */}
      <Sheet
        ref={sheet}
        anchor="center"
        animated={false}
        backdropOpacity={0}
        onClosed={() => setOpen(false)}
        style={[styles.list, place]}
      >
        {() => <OpenList {...props} rows={rows} onChange={choose} />}
      </Sheet>
    </View>
  );
}

/** Keeps what is typed to itself: a letter draws the search alone, and the list follows. */
function OpenList<Value>(props: Props<Value> & { rows: number }) {
  const { items, value, onChange, placeholder, searchPlaceholder, several, rows } = props;
  const list = useRef<FlashListRef<Item<Value>>>(null);
  const [search, setSearch] = useState("");
  const part = useDeferredValue(search.trim().toLowerCase());
  const listed = useMemo(
    () => (part ? items.filter(({ label }) => label.toLowerCase().includes(part)) : items),
    [items, part],
  );
  // The list lays out every item that it gets, at each letter: of thousands it gets more as they are scrolled to.
  const [reach, setReach] = useState(FIRST_REACH);
  const reached = useMemo(() => listed.slice(0, reach), [listed, reach]);
  const searchFor = (text: string) => {
    setSearch(text);
    setReach(FIRST_REACH);
    list.current?.scrollToOffset({ offset: 0, animated: false });
  };
  const rowsInReach = useMemo(
    () => (
      <List
        ref={list}
        data={reached}
        question={part}
        maintainVisibleContentPosition={FROM_THE_TOP}
        onEndReached={() => reach < listed.length && setReach(2 * reach)}
        keyExtractor={(item) => String(item.value)}
        keyboardShouldPersistTaps="always"
        ListEmptyComponent={
          <TaveText style={styles.nothing}>{part ? "Nothing is found." : "Nothing to choose from"}</TaveText>
        }
        renderItem={({ item }) => {
          const isChosen = several ? several.chosen.includes(item.value) : item.value === value;
          return (
            <Touchable
              role={several ? "checkbox" : "radio"}
              aria-checked={isChosen}
              onPress={() => onChange(item.value)}
              style={[styles.row, isChosen && styles.chosen]}
            >
              <TaveText numberOfLines={2} style={styles.label}>
                {item.label}
              </TaveText>
              {several && isChosen && <Icon name="check" size={16} color={COLORS.ACCENT} />}
            </Touchable>
          );
        }}
      />
    ),
    [reached, listed, reach, part, several, value, onChange],
  );
  return (
    <>
      {searchPlaceholder ? (
        <SearchBox m={SPACE.S} value={search} onChange={searchFor} placeholder={searchPlaceholder} />
      ) : null}
      <View role={several ? "group" : "radiogroup"} aria-label={placeholder} style={{ height: heightOf(listed, rows) }}>
        {rowsInReach}
      </View>
    </>
  );
}

const heightOf = ({ length }: readonly unknown[], rows: number) => Math.min(Math.max(length, 1), rows) * ROW;

/** Where the button lies in the window. */
interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** Where a list of this height is seen whole, also above the keyboard. */
function usePlace(button: Box | null, height: number, keyboard: number, upward = false): ViewStyle {
  const window = useWindowDimensions();
  if (!button) return { opacity: 0 };
  const lowest = window.height - keyboard - height - SPACE.S;
  const below = button.top + button.height + SPACE.XS;
  const above = button.top - SPACE.XS - height;
  return {
    left: button.left,
    width: button.width,
    top: below <= lowest && !(upward && above >= SPACE.S) ? below : Math.max(SPACE.S, Math.min(above, lowest)),
  };
}

const FIRST_REACH = 100;
/** Keeping its place, the list would hide what a shorter search adds above the first row. */
const FROM_THE_TOP = { disabled: true };
const ROW = 48;
const MOST_ROWS = 5.5;
const SEARCH_HEIGHT = TOUCH + 2 * SPACE.S;

const styles = StyleSheet.create({
  place: { height: TOUCH },
  button: {
    flex: 1,
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.S,
    paddingHorizontal: SPACE.L,
    borderWidth: 1,
    borderRadius: RADIUS,
    borderColor: COLORS.BORDER,
    backgroundColor: WHITE,
  },
  label: { flex: 1, fontSize: 18, lineHeight: 20, fontWeight: "500" }, // two lines fit: choices may differ at their ends
  placeholder: { color: COLORS.TEXT_DARK_GRAY },
  list: { position: "absolute" },
  row: { height: ROW, flexDirection: "row", alignItems: "center", paddingHorizontal: SPACE.L },
  chosen: { backgroundColor: COLORS.NON_ACTIVE },
  nothing: { height: ROW, lineHeight: ROW, paddingHorizontal: SPACE.L, fontSize: 18, color: COLORS.TEXT_DARK_GRAY },
});

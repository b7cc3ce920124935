import { FlashList } from "@shopify/flash-list";
import { useEffect, useMemo, useState } from "react";
import { type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import { onBackButton } from "@/platform/backButton";
import { Touchable } from "../buttons/Touchable";
import { COLORS } from "../colors";
import { RADIUS, SPACE, TOUCH } from "../sizes";
import { Icon } from "../text/Icon";
import { TaveText } from "../text/TaveText";
import { SearchBox } from "./SearchBox";

interface Item<Value> {
  label: string;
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
  style?: StyleProp<ViewStyle>;
}

/** A choice from a list that opens below it, over whatever lies there. */
export function Dropdown<Value>(props: Props<Value>) {
  const { items, value, onChange, placeholder, searchPlaceholder, style } = props;
  const [isOpen, setOpen] = useState(false);
  const [search, setSearch] = useState("");
  const chosen = useMemo(() => (value === null ? null : items.find((item) => item.value === value)), [items, value]);
  const listed = useMemo(() => {
    const part = search.trim().toLowerCase();
    return part ? items.filter(({ label }) => label.toLowerCase().includes(part)) : items;
  }, [items, search]);

  const toggle = () => {
    setOpen(!isOpen);
    setSearch("");
  };
  useEffect(() => {
    if (!isOpen) return;
    return onBackButton(() => {
      setOpen(false);
      return true;
    });
  }, [isOpen]);
  const choose = (item: Item<Value>) => {
    toggle();
    onChange(item.value);
  };
  return (
    <View style={[styles.place, isOpen && styles.above, style]}>
      <Touchable aria-expanded={isOpen} aria-label={placeholder} onPress={toggle} style={styles.button}>
        <TaveText numberOfLines={1} style={[styles.label, !chosen && styles.placeholder]}>
          {chosen?.label ?? placeholder}
        </TaveText>
        <Icon name={isOpen ? "chevron-up" : "chevron-down"} size={16} color={COLORS.TEXT_DARK_GRAY} />
      </Touchable>
      {isOpen && (
        <>
          <Touchable still aria-hidden tabIndex={-1} onPress={toggle} style={styles.around} />
          <View style={styles.list}>
            {searchPlaceholder && (
              <SearchBox m={8} value={search} onChange={setSearch} placeholder={searchPlaceholder} />
            )}
            <View role="radiogroup" style={{ height: Math.min(listed.length * ROW, MOST_ROWS * ROW) }}>
              <FlashList
                data={listed}
                keyExtractor={(item) => String(item.value)}
                keyboardShouldPersistTaps="always"
                renderItem={({ item }) => (
                  <Touchable
                    role="radio"
                    aria-checked={item.value === value}
                    onPress={() => choose(item)}
                    style={[styles.row, item.value === value && styles.chosen]}
                  >
                    <TaveText numberOfLines={1} style={styles.label}>
                      {item.label}
                    </TaveText>
                  </Touchable>
                )}
              />
            </View>
          </View>
        </>
      )}
    </View>
  );
}

const ROW = 48;
const MOST_ROWS = 5.5;
const FAR = 4000;

const styles = StyleSheet.create({
  place: { height: TOUCH },
  above: { zIndex: 1 },
  button: {
    flex: 1,
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.S,
    paddingHorizontal: SPACE.L,
    borderWidth: 1,
    borderRadius: RADIUS,
    borderColor: COLORS.BORDER,
    backgroundColor: "white",
  },
  label: { flex: 1, fontSize: 18, fontWeight: "500" },
  placeholder: { color: COLORS.TEXT_DARK_GRAY },
  around: { position: "absolute", inset: -FAR },
  list: {
    position: "absolute",
    top: TOUCH + SPACE.XS,
    left: 0,
    right: 0,
    overflow: "hidden",
    borderRadius: RADIUS,
    backgroundColor: "white",
    boxShadow: "0 4px 24px rgba(0, 0, 0, 0.25)",
  },
  row: { height: ROW, flexDirection: "row", alignItems: "center", paddingHorizontal: SPACE.L },
  chosen: { backgroundColor: COLORS.NON_ACTIVE },
});

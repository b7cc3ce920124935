/*
 * Draws a row of tabs inside a horizontal scroll view and reports taps through `onChange`. Which
 * tab is current is the caller's to keep, so a tap marks nothing here until the new `value` comes
 * back as a prop. That change redraws the tabs and then runs the effect, which measures the
 * current tab within the row and scrolls the strip to it.
 */
import { useEffect, useRef } from "react";
import { ScrollView, type StyleProp, StyleSheet, type TextStyle, View } from "react-native";
import { Touchable } from "../buttons/Touchable";
import { COLORS, WHITE } from "../colors";
import { SPACE } from "../sizes";
import { TaveText } from "../text/TaveText";

export interface Tab<Value = number> {
  label: string;
  /**
   * Compared with `===` to find the current tab, and turned into a string for the row's key: 1 and
   * "1" in one strip would clash.
   */
  value: Value;
}

interface Props<Value> {
  tabs: Tab<Value>[];
  value: Value;
  onChange: (value: Value) => void;
  tabStyle?: StyleProp<TextStyle>;
  /** The first begins, and the last ends, with what lies below. */
  flush?: boolean;
}

/** How much of the tab before the current one stays in view. */
const PEEK = 120;

/** A row of large tabs that scrolls sideways where they don't fit, and follows the current one. */
export function TabStrip<Value>({ tabs, value, onChange, tabStyle, flush }: Props<Value>) {
  const strip = useRef<ScrollView>(null);
  const row = useRef<View>(null);
  // Given only to the tab whose value equals `value`, so it has moved on to the new tab by the
  // time the effect runs. If no tab matches it is null, and the strip stays where it is.
  const current = useRef<View>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of the tab is what moves the strip
  useEffect(() => {
    if (!row.current) return;
    // Measured against the row, x doesn't depend on how far the strip is scrolled. A tab at 500
    // scrolls it to 380; one at 80 would give -40, which becomes 0.
    current.current?.measureLayout(row.current, (x) => strip.current?.scrollTo({ x: Math.max(0, x - PEEK) }));
  }, [value]);
  return (
    <ScrollView
      ref={strip}
      horizontal
      keyboardShouldPersistTaps="always"
      showsHorizontalScrollIndicator={false}
      role="tablist"
      style={styles.strip}
      contentContainerStyle={styles.content}
    >
      <View ref={row} collapsable={false} style={[styles.tabs, flush && styles.flush]}>
        {tabs.map((tab) => {
          const isCurrent = tab.value === value;
          return (
            <Touchable
              key={String(tab.value)}
              ref={isCurrent ? current : undefined}
              role="tab"
              aria-selected={isCurrent}
              onPress={() => onChange(tab.value)}
              style={[styles.tab, isCurrent && styles.currentTab]}
            >
              <TaveText
                numberOfLines={tabs.length === 1 ? 2 : 1}
                style={[styles.label, isCurrent && styles.currentLabel, tabs.length === 1 && styles.title, tabStyle]}
              >
                {tab.label}
              </TaveText>
            </Touchable>
          );
        })}
      </View>
    </ScrollView>
  );
}

/**
 * Each tab has the bottom border, in WHITE until it is current, so that choosing one changes a
 * colour and not the height.
 */
const styles = StyleSheet.create({
  strip: {
    flexGrow: 0,
    flexShrink: 0,
    marginTop: 30,
    marginBottom: 20,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
  content: { flexGrow: 1 },
  tabs: { flexGrow: 1, flexDirection: "row", paddingHorizontal: SPACE.XL, gap: 40 },
  flush: { paddingHorizontal: 0 },
  tab: { flexGrow: 1, borderBottomWidth: 4, borderColor: WHITE },
  currentTab: { borderColor: COLORS.ACCENT },
  label: { maxWidth: 420, fontSize: 28, fontWeight: "600", marginBottom: SPACE.L, color: COLORS.TEXT_LIGHT_GRAY },
  title: { maxWidth: 540 },
  currentLabel: { color: COLORS.TEXT_LIGHT_BLACK },
});

import { ScrollView, type StyleProp, StyleSheet, type TextStyle } from "react-native";
import { Touchable } from "../buttons/Touchable";
import { COLORS } from "../colors";
import { SPACE } from "../sizes";
import { TaveText } from "../text/TaveText";

export interface Tab<Value = number> {
  label: string;
  value: Value;
}

interface Props<Value> {
  tabs: Tab<Value>[];
  value: Value;
  onChange: (value: Value) => void;
  tabStyle?: StyleProp<TextStyle>;
}

/** A row of large tabs that scrolls sideways where they don't fit. */
export const TabStrip = <Value,>({ tabs, value, onChange, tabStyle }: Props<Value>) => (
  <ScrollView
    horizontal
    keyboardShouldPersistTaps="always"
    showsHorizontalScrollIndicator={false}
    role="tablist"
    style={styles.strip}
    contentContainerStyle={styles.tabs}
  >
    {tabs.map((tab) => {
      const isCurrent = tab.value === value;
      return (
        <Touchable
          key={String(tab.value)}
          role="tab"
          aria-selected={isCurrent}
          onPress={() => onChange(tab.value)}
          style={[styles.tab, isCurrent && styles.currentTab]}
        >
          <TaveText numberOfLines={1} style={[styles.label, isCurrent && styles.currentLabel, tabStyle]}>
            {tab.label}
          </TaveText>
        </Touchable>
      );
    })}
  </ScrollView>
);

const styles = StyleSheet.create({
  strip: { flexGrow: 0, marginTop: 30, marginBottom: 20, borderBottomWidth: 1, borderColor: COLORS.BORDER },
  tabs: { flexGrow: 1, paddingHorizontal: SPACE.XL, gap: 40 },
  tab: { flexGrow: 1, borderBottomWidth: 4, borderColor: "white" },
  currentTab: { borderColor: COLORS.ACCENT },
  label: { fontSize: 28, fontWeight: "600", marginBottom: SPACE.L, color: COLORS.TEXT_LIGHT_GRAY },
  currentLabel: { color: COLORS.TEXT_LIGHT_BLACK },
});

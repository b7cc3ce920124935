// What the staff's lists are drawn from.
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { BackgroundScreen } from "@/ui/layout/BackgroundScreen";
import { RADIUS, SPACE, TOUCH } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

export const ListScreen = ({ children }: { children: ReactNode }) => (
  <BackgroundScreen containerStyle={styles.screen}>{children}</BackgroundScreen>
);

interface ToggleProps<Value> {
  choices: [value: Value, label: string][];
  value: Value;
  /** Gets the tapped one, also when that is the chosen one. */
  onPress: (value: Value) => void;
}

/** Chooses what the list shows. */
export const SideToggle = <Value,>({ choices, value, onPress }: ToggleProps<Value>) => (
  <View style={styles.toggleBox}>
    <View role="tablist" style={styles.toggle}>
      {choices.map(([each, label]) => (
        <Touchable
          key={label}
          role="tab"
          aria-selected={each === value}
          onPress={() => onPress(each)}
          style={[styles.segment, each === value && styles.chosen]}
        >
          <TaveText style={[styles.segmentLabel, each === value && styles.chosenLabel]}>{label}</TaveText>
        </Touchable>
      ))}
    </View>
  </View>
);

interface RowProps {
  title: string;
  color?: string;
  /** At the right end of the first line, and of the second. */
  tag?: ReactNode;
  end?: ReactNode;
  /** The second line. */
  children: ReactNode;
}

export const SideRow = ({ title, color = COLORS.TEXT_LIGHT_BLACK, tag, end, children }: RowProps) => (
  <View style={styles.lines}>
    <View style={styles.line}>
      <TaveText numberOfLines={1} style={[styles.title, { color }]}>
        {title}
      </TaveText>
      {tag}
    </View>
    <View style={styles.line}>
      <TaveText numberOfLines={1} style={[styles.detail, { color }]}>
        {children}
      </TaveText>
      {end}
    </View>
  </View>
);

const styles = StyleSheet.create({
  screen: { flexDirection: "row" },
  toggleBox: { padding: SPACE.M, borderBottomWidth: 1, borderColor: COLORS.BORDER },
  toggle: { flexDirection: "row", borderRadius: RADIUS, backgroundColor: COLORS.NON_ACTIVE },
  segment: { flexGrow: 1, height: TOUCH, alignItems: "center", justifyContent: "center", borderRadius: RADIUS },
  chosen: { backgroundColor: COLORS.ACCENT },
  segmentLabel: { fontSize: 16, fontWeight: "600" },
  chosenLabel: { color: WHITE },
  lines: { gap: SPACE.XS },
  line: { flexDirection: "row", alignItems: "center", gap: SPACE.S },
  title: { flex: 1, fontSize: 20 },
  detail: { flex: 1, fontSize: 16, fontWeight: "400" },
});

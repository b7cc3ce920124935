import { memo, useState } from "react";
import { type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import { Touchable } from "@/ui/buttons/Touchable";
import { BACKGROUND_GRAY, COLORS, LINE_WHITE } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";

type Layout = "ABC" | "123" | "HASH";

/** Three rows of characters, the key before the third, and those on either side of the last row. */
const LAYOUTS: Record<Layout, { rows: [string, string, string]; first: string; left: string; right: string }> = {
  ABC: { rows: ["QWERTYUIOP", "ASDFGHJKL", "ZXCVBNM"], first: "@", left: "123", right: "#+=" },
  "123": { rows: ["1234567890", `@#$*()'"`, "%-+=/;:"], first: "#+=", left: "ABC", right: "#+=" },
  HASH: { rows: ["1234567890", "_^[]{}<>", "|~…\\!?"], first: "123", left: "ABC", right: "123" },
};

/** The keys that type nothing, and the layout that each brings. */
const SWITCHES: Record<string, Layout> = { ABC: "ABC", "123": "123", "#+=": "HASH" };

/** The display's own keyboard: the tablet's would lead a customer into its settings. It edits a text at its end. */
export const Keyboard = memo(({ onEdit }: { onEdit: (edit: (text: string) => string) => void }) => {
  const [layout, setLayout] = useState<Layout>("ABC");
  const { rows, first, left, right } = LAYOUTS[layout];
  const type = (character: string) => onEdit((text) => text + character);
  const key = (label: string, style?: StyleProp<ViewStyle>) => {
    const other = SWITCHES[label];
    const press = () => (other ? setLayout(other) : type(label));
    return <Letter label={label} onPress={press} style={[style, other && styles.quiet]} />;
  };
  const letters = (row: string) =>
    [...row].map((label) => <Letter key={label} label={label} onPress={() => type(label)} />);
  return (
    <View style={styles.keyboard}>
      <View style={styles.row}>{letters(rows[0])}</View>
      <View style={[styles.row, styles.indented]}>{letters(rows[1])}</View>
      <View style={styles.row}>
        {key(first, styles.wide)}
        {letters(rows[2])}
        <Letter
          label="Delete"
          icon="backspace"
          onPress={() => onEdit((text) => text.slice(0, -1))}
          style={[styles.wide, styles.quiet]}
        />
      </View>
      <View style={styles.row}>
        {key(left, styles.wide)}
        <Letter label="Space" onPress={() => type(" ")} style={styles.space} />
        {key(",", styles.mark)}
        {key(".", styles.mark)}
        {key(right, styles.wide)}
      </View>
    </View>
  );
});

interface LetterProps {
  label: string;
  /** Drawn in place of the label. */
  icon?: string;
  style?: StyleProp<ViewStyle>;
  onPress: () => void;
}

/** All have one purpose: two quick taps on neighbouring keys are two letters. */
const Letter = ({ label, icon, style, onPress }: LetterProps) => (
  <Touchable aria-label={label} purpose="letter" onPress={onPress} style={[styles.key, style]}>
    {icon ? (
      <Icon name={icon} size={26} color={COLORS.TEXT_LIGHT_BLACK} />
    ) : (
      <TaveText style={[styles.label, label.length > 1 && styles.word]}>{label}</TaveText>
    )}
  </Touchable>
);

const styles = StyleSheet.create({
  keyboard: { flexShrink: 1, height: 360, gap: SPACE.M },
  row: { flex: 1, flexDirection: "row", gap: SPACE.M },
  indented: { paddingHorizontal: "5%" },
  key: {
    flex: 1,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 2,
    borderRadius: 6,
    borderColor: LINE_WHITE,
  },
  wide: { flex: 1.55 },
  mark: { flex: 1.2 },
  space: { flex: 5 },
  quiet: { backgroundColor: BACKGROUND_GRAY },
  label: { fontSize: 30, fontWeight: "500" },
  word: { fontSize: 24 },
});

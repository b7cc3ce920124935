/*
 * Draws one segment for each choice and marks the one that equals `value`. It keeps no choice
 * itself: a tap hands the segment's value to `onPress`, and the mark moves once the caller passes
 * a new `value`.
 */
import { StyleSheet, View } from "react-native";
import { Touchable } from "../buttons/Touchable";
import { COLORS, WHITE } from "../colors";
import { RADIUS, SPACE, TOUCH } from "../sizes";
import { TaveText } from "../text/TaveText";

interface Props<Value> {
  /**
   * The label is also the key, so no two choices may share one. Values are compared with `===`: an
   * object must be the very same one to show as chosen.
   */
  choices: [value: Value, label: string][];
  value: Value;
  /** Gets the tapped one, also when that is the chosen one. */
  onPress: (value: Value) => void;
}

/** Chooses what a side list shows. */
export const SideToggle = <Value,>({ choices, value, onPress }: Props<Value>) => (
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

/**
 * Segments grow from the width of their labels: with 100 points to spare, two of them get 50 each
 * on top of their own.
 */
const styles = StyleSheet.create({
  toggleBox: { padding: SPACE.M, borderBottomWidth: 1, borderColor: COLORS.BORDER },
  toggle: { flexDirection: "row", borderRadius: RADIUS, backgroundColor: COLORS.NON_ACTIVE },
  segment: { flexGrow: 1, height: TOUCH, alignItems: "center", justifyContent: "center", borderRadius: RADIUS },
  chosen: { backgroundColor: COLORS.ACCENT },
  segmentLabel: { fontSize: 16, fontWeight: "600" },
  chosenLabel: { color: WHITE },
});

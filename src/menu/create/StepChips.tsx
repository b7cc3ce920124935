/*
 * Draws the row of numbered chips above a wizard's page. `StepChips` holds no state: each chip's
 * look follows from comparing its place with `current`, a place counted from 0. The names serve as
 * React keys too, so no two steps may share one.
 */
import { StyleSheet, View } from "react-native";
import { COLORS, WHITE } from "@/ui/colors";
import { useIsNarrow } from "@/ui/layout/windowShape";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";

/** The steps of a wizard: those that are passed, the one that shows, and those to come. */
export function StepChips({ names, current }: { names: string[]; current: number }) {
  const isNarrow = useIsNarrow();
  const chips = names.map((name, step) => {
    // With three names and `current` 1, step 0 gets a filled circle with a check, step 1 an accent
    // "2" and the underline, step 2 a gray "3". A narrow window leaves only step 1 its written
    // name; the others keep theirs as `aria-label`.
    const isReached = step <= current;
    const color = isReached ? COLORS.ACCENT : COLORS.BUTTON_DISABLED;
    return (
      <View key={name} role="listitem" aria-label={name} style={[styles.chip, step === current && styles.current]}>
        <View style={[styles.circle, { borderColor: color }, step < current && styles.passed]}>
          {step < current ? (
            <Icon name="check" size={14} color={WHITE} aria-label="Done" />
          ) : (
            <TaveText style={[styles.text, { color }]}>{step + 1}</TaveText>
          )}
        </View>
        {(step === current || !isNarrow) && (
          <TaveText style={[styles.text, { color: isReached ? COLORS.ACCENT : COLORS.TEXT_DARK_GRAY }]}>
            {name.toUpperCase()}
          </TaveText>
        )}
      </View>
    );
  });
  return (
    <View role="list" style={styles.chips}>
      {chips}
    </View>
  );
}

const styles = StyleSheet.create({
  chips: { flex: 1, flexDirection: "row", gap: SPACE.L },
  chip: {
    flexGrow: 1,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: SPACE.M,
    paddingTop: SPACE.L + 4,
    paddingBottom: SPACE.L,
    borderBottomWidth: 4,
    borderColor: "transparent",
  },
  current: { borderColor: COLORS.ACCENT },
  circle: { width: 34, height: 34, alignItems: "center", justifyContent: "center", borderWidth: 2, borderRadius: 17 },
  passed: { backgroundColor: COLORS.ACCENT },
  text: { fontSize: 16 },
});

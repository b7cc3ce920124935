/*
 * Shows the choices as checkbox rows and keeps the picked values as an array in one form field.
 * The component has no state of its own: a press works out a new array from the one in the form
 * and writes it back, and the next render marks the rows from it.
 */
import { StyleSheet, View } from "react-native";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import type { Choice } from "@/ui/fields/choices";
import { entryOf } from "@/ui/fields/formState";
import { ModalElement } from "@/ui/fields/ModalElement";
import { RADIUS, SPACE, TOUCH } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toggled } from "@/values/lists";
import type { Bound } from "./bound";

/** A form field that holds any number of choices, in the order in which they were made. */
export function MultiSelectModalPicker({ data, ...frame }: Bound & { label: string; data: readonly Choice[] }) {
  const { options, name } = frame;
  // A field with no entry yet counts as nothing chosen. The cast isn't checked at run time, so the
  // field must hold numbers.
  const chosen = (entryOf(options.values, name) ?? []) as number[];
  const toggle = (value: number) => options.setFieldValue(name, toggled(chosen, value));
  return (
    <ModalElement simple {...frame}>
      <View style={styles.rows}>
        {data.map(({ value, label }) => {
          // Compared strictly: with [3, 1] held, the rows of values 3 and 1 are marked, but the
          // rows stay in the order of data.
          const isChosen = chosen.includes(value);
          return (
            <Touchable
              key={value}
              role="checkbox"
              aria-checked={isChosen}
              onPress={() => toggle(value)}
              style={[styles.row, isChosen && styles.chosen]}
            >
              <TaveText style={[styles.label, isChosen && styles.chosenLabel]}>{label}</TaveText>
            </Touchable>
          );
        })}
      </View>
    </ModalElement>
  );
}

const styles = StyleSheet.create({
  rows: { flex: 1, gap: SPACE.S },
  row: {
    minHeight: TOUCH,
    justifyContent: "center",
    paddingHorizontal: SPACE.L,
    borderWidth: 1,
    borderRadius: RADIUS,
    borderColor: COLORS.BORDER,
  },
  chosen: { borderColor: COLORS.ACCENT, backgroundColor: COLORS.ACCENT },
  label: { fontSize: 18, fontWeight: "500", color: COLORS.TEXT_DARK_GRAY },
  chosenLabel: { color: WHITE },
});

/*
 * Lays choices out as a grid of chips, one of which can be chosen. The chosen value comes from the
 * form's entry where `options` is given, and from `value` otherwise; it isn't kept here, so a tap
 * shows only once the form or the owner hands the new value back. `ModalSelector` works out rows
 * and places, and passes each entry to a `SelectorItem` inside the radio group of
 * `SelectorWrapper`.
 */
import type { ReactNode } from "react";
import { type StyleProp, StyleSheet, type TextStyle, View } from "react-native";
import { Touchable } from "../buttons/Touchable";
import { COLORS, WHITE } from "../colors";
import { SPACE } from "../sizes";
import { TaveText } from "../text/TaveText";
import { entryOf } from "./formState";
import { ModalElement, type ModalElementProps } from "./ModalElement";

interface Choice<Value> {
  label: string;
  /**
   * Compared with `===`: a number doesn't match its text, and an object matches only itself.
   */
  value: Value;
  /** A small sign behind the label. */
  mark?: ReactNode;
}

interface Props<Value, Entry extends Choice<Value>> extends Omit<ModalElementProps, "children"> {
  data: readonly Entry[];
  /** The chosen one, where no form holds it. */
  value?: unknown;
  /**
   * Runs after the form is written, if there is one, and also when the chip tapped is the chosen
   * one already.
   */
  onChange?: (value: Value, entry: Entry) => void;
  /** Chips in a row. */
  columns?: number;
  /** Completes the last row with blank chips. */
  fill?: boolean;
  textStyle?: StyleProp<TextStyle>;
}

/** A grid of chips to choose one from. */
export function ModalSelector<Value, Entry extends Choice<Value>>(props: Props<Value, Entry>) {
  const { data, value, onChange, columns = 3, fill, textStyle, ...frame } = props;
  const { options, name = "" } = frame;
  // With a form, `value` is ignored, even if the form has no such entry.
  const chosen = options ? entryOf(options.values, name) : value;
  const choose = (entry: Entry) => {
    options?.setFieldValue(name, entry.value);
    onChange?.(entry.value, entry);
  };
  // The index of each row's first entry: 7 entries in 3 columns make 3 rows, which begin at 0, 3
  // and 6. Without data there are no rows.
  const rows = Array.from({ length: Math.ceil(data.length / columns) }, (_, row) => row * columns);
  const places = Array.from({ length: columns }, (_, place) => place);
  return (
    <ModalElement simple {...frame}>
      <SelectorWrapper label={frame.label}>
        {rows.map((first) => (
          <View key={first} style={styles.row}>
            {places.map((place) => {
              // Undefined past the end of the data: with 7 entries, the last row begins at 6 and
              // its place 1 asks for index 7.
              const entry = data[first + place];
              // A place without a choice keeps the chips of a short row as wide as the others.
              if (!entry) return <View key={place} style={[styles.place, fill && styles.blank]} />;
              return (
                <SelectorItem
                  key={place}
                  label={entry.label}
                  mark={entry.mark}
                  isChosen={entry.value === chosen}
                  onPress={() => choose(entry)}
                  textStyle={textStyle}
                />
              );
            })}
          </View>
        ))}
      </SelectorWrapper>
    </ModalElement>
  );
}

const SelectorWrapper = ({ label, children }: { label: string; children: ReactNode }) => (
  <View style={styles.grid} role="radiogroup" aria-label={label}>
    {children}
  </View>
);

interface ItemProps {
  label: string;
  mark?: ReactNode;
  isChosen: boolean;
  onPress: () => void;
  textStyle?: StyleProp<TextStyle>;
}

/**
 * `textStyle` comes last, so a colour in it also replaces the white of a chosen label.
 */
const SelectorItem = ({ label, mark, isChosen, onPress, textStyle }: ItemProps) => (
  <Touchable
    role="radio"
    aria-checked={isChosen}
    onPress={onPress}
    style={[styles.place, styles.chip, isChosen && styles.chosen]}
  >
    <TaveText style={[styles.label, isChosen && styles.chosenLabel, textStyle]}>{label}</TaveText>
    {mark}
  </Touchable>
);

/**
 * The transparent border of `place` takes up the same room as the coloured one of a chip, so empty
 * places and chips measure alike.
 */
const styles = StyleSheet.create({
  grid: { flex: 1, gap: SPACE.M },
  row: { flexDirection: "row", gap: SPACE.M },
  place: {
    flex: 1,
    alignItems: "center",
    justifyContent: "center",
    paddingVertical: 16,
    paddingHorizontal: 24,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: "transparent",
  },
  blank: { backgroundColor: WHITE },
  chip: { flexDirection: "row", gap: SPACE.M, backgroundColor: COLORS.NON_ACTIVE, borderColor: COLORS.BORDER },
  chosen: { backgroundColor: COLORS.ACCENT, borderColor: COLORS.ACCENT },
  label: { flexShrink: 1, fontSize: 24, fontWeight: "400", textAlign: "center" },
  chosenLabel: { color: WHITE },
});

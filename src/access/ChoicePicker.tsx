/*
 * Renders a row with the current choice that unfolds into a list, which can be searched. The
 * parent owns the value: a tap on a choice reports it through onChange and folds the list, and the
 * row changes when the new value comes back. Whether the list is open and what is searched for
 * stay in here.
 */
import { useState } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { SearchBox } from "@/ui/fields/SearchBox";
import { searchItems } from "@/ui/lists/searchItems";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";

interface Props<Value> {
  label: string;
  choices: { label: string; value: Value }[];
  /**
   * With null, or a value that no choice has, the row stays without a label.
   */
  value: Value | null;
  onChange: (value: Value) => void;
  /**
   * Has an effect from six choices on; five fit without scrolling.
   */
  searchable?: boolean;
}

const ROW = 56;

/** Shows the choice; a tap unfolds the list of all. Half a row shows at its end while there are more. */
export function ChoicePicker<Value extends string | number>(props: Props<Value>) {
  const { label, choices, value, onChange, searchable = false } = props;
  const [isOpen, setOpen] = useState(false);
  const [search, setSearch] = useState("");
  const isEmpty = choices.length === 0;
  // Narrows the list alone. The row above looks its label up in all choices, so it keeps it while
  // a search hides the chosen one.
  const listed = search ? searchItems(choices, search) : choices;
  // Clears the search as well, so the list unfolds in full next time.
  const choose = (chosen: Value) => {
    onChange(chosen);
    setOpen(false);
    setSearch("");
  };
  return (
    <View style={styles.box}>
      <Touchable
        style={styles.row}
        aria-label={label}
        aria-expanded={isOpen}
        disabled={isEmpty}
        onPress={() => setOpen(!isOpen)}
      >
        <TaveText style={[styles.text, isEmpty && styles.none]}>
          {isEmpty ? "Nothing to choose from" : choices.find((choice) => choice.value === value)?.label}
        </TaveText>
        <Icon name={isOpen ? "chevron-up" : "chevron-down"} size={16} color={COLORS.TEXT_LIGHT_BLACK} />
      </Touchable>
      {isOpen && (
        <View style={styles.list}>
          {searchable && choices.length > 5 && (
            <SearchBox m={12} py={12} placeholder="Search" value={search} onChange={setSearch} />
          )}
          <ScrollView style={styles.choices} nestedScrollEnabled keyboardShouldPersistTaps="handled">
            {listed.map((choice) => (
              <Touchable
                key={choice.value}
                role="option"
                aria-selected={choice.value === value}
                style={styles.row}
                onPress={() => choose(choice.value)}
              >
                <TaveText style={[styles.text, choice.value === value && styles.chosen]}>{choice.label}</TaveText>
                {choice.value === value && <Icon name="check" size={16} color={COLORS.ACCENT} />}
              </Touchable>
            ))}
          </ScrollView>
          {listed.length === 0 && <TaveText style={styles.noResults}>No Results</TaveText>}
        </View>
      )}
    </View>
  );
}

/**
 * The list is at most 5.5 × 56 = 308 high, which cuts the sixth row in half. Rows have a minimum
 * height, so a long label can make one taller.
 */
const styles = StyleSheet.create({
  box: { borderWidth: 1, borderColor: COLORS.BORDER, borderRadius: 12 },
  row: {
    minHeight: ROW,
    paddingVertical: 4,
    paddingHorizontal: 20,
    flexDirection: "row",
    alignItems: "center",
    gap: 16,
  },
  list: { borderTopWidth: 1, borderColor: COLORS.BORDER },
  choices: { maxHeight: 5.5 * ROW },
  text: { flex: 1, fontSize: 18, fontWeight: "500" },
  chosen: { color: COLORS.ACCENT },
  noResults: { padding: 20, paddingTop: 8, fontSize: 18, fontWeight: "500", color: COLORS.TEXT_DARK_GRAY },
  none: { color: COLORS.TEXT_DARK_GRAY },
});

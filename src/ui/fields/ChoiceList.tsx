import { useMemo } from "react";
import { StyleSheet, View } from "react-native";
import { COLORS } from "../colors";
import { SPACE, TOUCH } from "../sizes";
import { Icon } from "../text/Icon";
import { TaveText } from "../text/TaveText";
import type { Choice } from "./choices";
import { Dropdown } from "./Dropdown";

/** The ids that pass a filter. None: all do. */
export type Chosen = (number | string)[];

interface Props {
  /** What the picker is called. */
  label: string;
  /** Stands for the empty list, and for one that names only what is gone: "All Categories". */
  all: string;
  /** Of several with one value, the last names it. */
  choices: Choice[];
  /** Those of them that can be added, where not all can. */
  offered?: Choice[];
  /** With it they can be searched, however few they are. */
  searchPlaceholder?: string;
  /** One that isn't among the choices has no row, and stays. */
  chosen: Chosen;
  onChange: (change: (chosen: Chosen) => Chosen) => void;
}

/** From so many choices on they can be searched. */
const MANY = 12;
const ALL = -1;

/** A picker that adds to a filter, above a row for each thing in it. */
export function ChoiceList({ label, all, choices, offered = choices, searchPlaceholder, chosen, onChange }: Props) {
  const names = useMemo(() => new Map<unknown, string>(choices.map((one) => [one.value, one.label])), [choices]);
  const items = useMemo(() => {
    const places = offered.flatMap((one, at) => (chosen.includes(one.value) ? [] : [{ label: one.label, value: at }]));
    return [{ label: all, value: ALL }, ...places];
  }, [all, offered, chosen]);
  const named = chosen.filter((id) => names.has(id));
  const without = (id: unknown) => (ids: Chosen) => ids.filter((other) => other !== id);
  const add = (at: number | null) => {
    const id = offered[at ?? ALL]?.value;
    onChange((ids) => (id === undefined ? [] : [...without(id)(ids), id]));
  };
  return (
    <View>
      <Dropdown<number | null>
        items={items}
        value={null}
        onChange={add}
        placeholder={label}
        searchPlaceholder={searchPlaceholder ?? (offered.length > MANY ? "Search" : undefined)}
      />
      {named.length === 0 && (
        <View style={styles.row}>
          <TaveText style={styles.name}>{all}</TaveText>
        </View>
      )}
      {named.map((id) => (
        <View key={id} style={styles.row}>
          <TaveText style={styles.name}>{names.get(id)}</TaveText>
          <Icon name="times" label={`Remove ${names.get(id)}`} {...cross} onTouch={() => onChange(without(id))} />
        </View>
      ))}
    </View>
  );
}

const cross = { size: 18, color: COLORS.TEXT_DARK_GRAY, width: TOUCH, height: TOUCH };

const styles = StyleSheet.create({
  row: {
    minHeight: TOUCH,
    flexDirection: "row",
    alignItems: "center",
    paddingLeft: SPACE.L,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
  name: { flex: 1, fontSize: 18, fontWeight: "400" },
});

/*
 * Ties a dropdown to one form field: it reads the field's entry from the form's values and writes
 * the picked value straight back under the same name.
 */
import { StyleSheet } from "react-native";
import { Dropdown } from "@/ui/fields/Dropdown";
import { entryOf } from "@/ui/fields/formState";
import { ModalElement } from "@/ui/fields/ModalElement";
import { type Bound, type Choice, fieldStyles } from "./bound";

export interface ModalDropdownProps extends Bound {
  label: string;
  placeholder?: string;
  data: readonly Choice[];
}

/** A form field that is chosen from a list. */
export function ModalDropdown({ data, placeholder, containerStyle, ...frame }: ModalDropdownProps) {
  // What is left after the list, placeholder and style goes on to ModalElement; a caller's
  // containerStyle comes last and so can override the usual top margin.
  const { options, name, label } = frame;
  return (
    <ModalElement simple {...frame} containerStyle={[fieldStyles.field, containerStyle]}>
      <Dropdown
        items={data}
        value={entryOf(options.values, name) ?? null}
        onChange={(value) => options.setFieldValue(name, value)}
        placeholder={placeholder ?? label}
        style={styles.dropdown}
      />
    </ModalElement>
  );
}

const styles = StyleSheet.create({ dropdown: { flex: 1, height: 55 } });

/*
 * Joins a dropdown list to one entry of a form. The value shown is read from the form on each
 * render and a choice goes straight back through `setFieldValue`, so nothing is kept here; the
 * frame around it draws the label and the error.
 */
import { StyleSheet } from "react-native";
import { SPACE } from "../sizes";
import { Dropdown } from "./Dropdown";
import { entryOf, type FormState } from "./formState";
import { ModalElement, type ModalElementProps } from "./ModalElement";

interface Props extends Pick<ModalElementProps, "label" | "flex" | "containerStyle"> {
  options: FormState;
  name: string;
  placeholder?: string;
  data: readonly { value: number; label: string }[];
}

/** A form field that is chosen from a list. */
export function ModalDropdown({ data, placeholder, containerStyle, ...frame }: Props) {
  // These stay in `frame` as well, since ModalElement needs them for its label and its error line.
  const { options, name, label } = frame;
  return (
    <ModalElement simple {...frame} containerStyle={[styles.field, containerStyle]}>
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

const styles = StyleSheet.create({ field: { marginTop: SPACE.XL }, dropdown: { flex: 1, height: 55 } });

/*
 * Draws a birthday switch and, while it is on, a link that shows the date and opens the date
 * dialog. It keeps neither value itself: both go to the parent through the callbacks and come back
 * as props.
 */
import { useRef } from "react";
import { StyleSheet, View } from "react-native";
import { TextLink } from "@/ui/buttons/TextLink";
import { DatePickerModal } from "@/ui/pickers/DatePickerModal";
import { ProductSetting } from "@/ui/settings/ProductSetting";
import { SPACE } from "@/ui/sizes";

/** What a form keeps of a birthday. */
export interface Birthday {
  /**
   * Can be null while addBirthDate is true: the switch is on, but no date has been picked yet.
   */
  birthDateUTC: Date | null;
  addBirthDate: boolean;
}

export const NO_BIRTHDAY: Birthday = { birthDateUTC: null, addBirthDate: false };

interface Props extends Birthday {
  onBirthDateChange: (date: Date) => void;
  onAddBirthDateChange: (isOn: boolean) => void;
}

/** Whether a customer tells their birthday, and which. */
export function BirthDatePicker({ birthDateUTC, addBirthDate, onBirthDateChange, onAddBirthDateChange }: Props) {
  const dialog = useRef<DatePickerModal>(null);
  // A null or undefined answer from the dialog leaves the date as it was. The test is `!= null`
  // because time 0, the start of 1970, is a date like any other.
  const choose = async () => {
    const time = await dialog.current?.open(birthDateUTC?.getTime() ?? null);
    if (time != null) onBirthDateChange(new Date(time));
  };
  // addBirthDate is still the old value on both lines, so the dialog opens only when the switch
  // goes on.
  const toggle = () => {
    onAddBirthDateChange(!addBirthDate);
    if (!addBirthDate) choose();
  };
  // The dialog stands outside the condition, so its ref is already set when toggle opens it before
  // the parent has redrawn.
  return (
    <View style={styles.picker}>
      <ProductSetting label="Add Birthday" value={addBirthDate} onPress={toggle} containerStyle={styles.switch} />
      {addBirthDate && (
        <TextLink onPress={choose}>{birthDateUTC?.toLocaleDateString() ?? "Select Birth Date"}</TextLink>
      )}
      <DatePickerModal ref={dialog} title="Select Birth Date" />
    </View>
  );
}

const styles = StyleSheet.create({ picker: { marginTop: SPACE.XL }, switch: { marginBottom: 0 } });

import { StyleSheet, View } from "react-native";
import type { Flag } from "@/records/common";
import type { Device } from "@/records/shop";
import { TaveButton } from "@/ui/buttons/TaveButton";
import type { Chosen } from "@/ui/fields/ChoiceList";
import { toChoices } from "@/ui/fields/choices";
import { Dropdown } from "@/ui/fields/Dropdown";
import { ModalText } from "@/ui/fields/ModalText";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import type { LabelPrinter } from "../../labels/labelDriver";
import { LABEL_SIZES } from "../../labels/labelSizes";
import { NONE, PrinterItem } from "../fields";
import { SEPARATE_ITEMS } from "../legacy/options";
import { FormBlock, TicketFilter } from "../TicketFilter";

export interface LabelPrinterValues {
  name: string;
  device: number | null;
  printProducts: Flag;
  autoCut: Flag;
  rotateLabel: Flag;
  labelSize: number;
  printCategories: Chosen;
  printTypes: Chosen;
}

interface Props {
  printer: LabelPrinter;
  devices: Device[];
  values: LabelPrinterValues;
  onChange: (change: Partial<LabelPrinterValues>) => void;
  save: { onPress: () => void; loading: boolean };
  remove: { onPress: () => void; loading: boolean };
}

const switches = [
  ["printProducts", ...SEPARATE_ITEMS],
  ["autoCut", "Auto Cut After Each Label", "Should the label printer auto cut each label after it prints"],
  ["rotateLabel", "Rotate label content", "Should the label contents be rotated 90 degrees"],
] as const;

const sizes = LABEL_SIZES.map(([label], value) => ({ label, value }));

export const LabelPrinterForm = ({ printer, devices, values, onChange, save, remove }: Props) => (
  <>
    <KeyboardScrollView contentContainerStyle={styles.form}>
      <TaveText role="heading">
        {printer.ipAddress} - {printer.modelName}
      </TaveText>
      <ModalText
        label="Name Printer"
        placeholder="Coffee Label Printer"
        value={values.name}
        onChangeText={(name) => onChange({ name })}
        onSubmitEditing={save.onPress}
        containerStyle={styles.name}
      />
      <FormBlock
        title="Host Device"
        description="Select the device you want to be in charge of printing from. This device must be open in order to print labels so pick an active device."
      >
        <Dropdown
          items={[NONE, ...toChoices(devices)]}
          value={values.device}
          onChange={(device) => onChange({ device })}
          placeholder="Select Device"
        />
      </FormBlock>
      {switches.map(([key, label, description]) => (
        <PrinterItem
          key={key}
          {...{ label, description }}
          value={values[key]}
          onChange={() => onChange({ [key]: !values[key] })}
        />
      ))}
      <FormBlock title="Label Size">
        <Dropdown
          items={sizes}
          value={values.labelSize}
          onChange={(labelSize) => onChange({ labelSize })}
          placeholder="Select a label size"
        />
      </FormBlock>
      <TicketFilter
        by="category"
        chosen={values.printCategories}
        onChange={(printCategories) => onChange({ printCategories })}
      />
      <TicketFilter by="order type" chosen={values.printTypes} onChange={(printTypes) => onChange({ printTypes })} />
    </KeyboardScrollView>
    <View style={styles.buttons}>
      <TaveButton {...save}>{printer.id === undefined ? "Setup Printer" : "Save Printer"}</TaveButton>
      {printer.id !== undefined && (
        <TaveButton remove {...remove}>
          Delete Printer
        </TaveButton>
      )}
    </View>
  </>
);

const styles = StyleSheet.create({
  form: { padding: SPACE.XL, paddingTop: SPACE.XS },
  name: { marginTop: SPACE.L, marginBottom: SPACE.XL },
  buttons: { gap: SPACE.M, paddingHorizontal: SPACE.XL, paddingTop: SPACE.M, paddingBottom: SPACE.L },
});

// What the forms of printers and readers are made of, beside the kit.
import { StyleSheet } from "react-native";
import { device } from "@/platform/device";
import { DEVICE_TYPES, type Device } from "@/records/shop";
import { getStore } from "@/running";
import { TaveButton } from "@/ui/buttons/TaveButton";
import type { Choice } from "@/ui/fields/choices";
import { ProductSetting } from "@/ui/settings/ProductSetting";
import { SPACE } from "@/ui/sizes";

export const NONE: Choice<number | null> = { label: "None", value: null };

export const activeRegisters = (devices: Device[]): Device[] =>
  devices.filter(({ TYPE, STATUS }) => TYPE === DEVICE_TYPES.REGISTER && Number(STATUS) === 1);

export const withoutReaders = (devices: Device[]): Device[] =>
  devices.filter(({ TYPE }) => TYPE !== DEVICE_TYPES.READER);

/** What a new printer starts with: who sets it up stands beside it. */
export const thisDevice = (): number | undefined => getStore()?.getState().shop.device?.ID;

/** For a field that takes an address. The keypads for numbers have a comma in many languages, and no point. */
export const ADDRESS_FIELD = {
  keyboardType: device.os === "android" ? "phone-pad" : "numbers-and-punctuation",
  autoCorrect: false,
  autoCapitalize: "none",
} as const;

/** For a field at the top, or below something that keeps its own distance. */
export const NO_TOP_MARGIN = { marginTop: 0 };

interface PrinterItemProps {
  label: string;
  description: string;
  value: unknown;
  onChange?: () => void;
  disabled?: boolean;
}

/** One option of a printer. */
export const PrinterItem = ({ onChange, ...row }: PrinterItemProps) => (
  <ProductSetting {...row} onPress={() => onChange?.()} />
);

/** Takes away the record that is being edited. */
export const RemoveButton = (props: { loading: boolean; onPress: () => void; children: string }) => (
  <TaveButton remove {...props} containerStyle={styles.remove} />
);

const styles = StyleSheet.create({ remove: { marginBottom: SPACE.XL } });

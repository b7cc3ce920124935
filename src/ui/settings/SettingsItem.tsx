import { useEffect, useState } from "react";
import { StyleSheet, View } from "react-native";
import type { SettingKey } from "@/records/settings";
import { numberToBoolean } from "@/values/flags";
import { Switch } from "../fields/Switch";
import { SettingsLabel } from "./SettingsRow";
import { useSetting } from "./useSetting";

interface Props<OfDevice extends boolean> {
  text: string;
  description?: string;
  /** The setting it shows and saves. */
  iKey?: SettingKey<OfDevice>;
  /** Of this device instead of the location. */
  device?: OfDevice;
  /** Awaited before a save. */
  preToggle?: () => unknown;
  /** Called after a save. */
  onToggled?: () => void;
  /** What shows with `onPress` or `onForce`, which take the place of a setting. */
  value?: unknown;
  /** Is asked for the other position; the switch moves once `value` does. */
  onPress?: (isOn: boolean) => void;
  /** Hears that the switch was turned. */
  onForce?: (isOn: boolean) => void;
  disabled?: boolean;
  /** What screen readers call a switch without a text. */
  label?: string;
}

/** A row of a settings page with its switch. */
export function SettingsItem<OfDevice extends boolean = false>({
  text,
  description,
  disabled,
  label = text,
  ...props
}: Props<OfDevice>) {
  const [isOn, toggle] = usePosition(props);
  return (
    <View style={styles.row}>
      <SettingsLabel label={text} description={description} style={styles.text} />
      <Switch label={label} value={isOn} disabled={disabled} onPress={toggle} />
    </View>
  );
}

export type SwitchRow<OfDevice extends boolean = false> = readonly [
  key: SettingKey<OfDevice>,
  text: string,
  description?: string,
];

/** Several switches of the location, or of this device, from a table. */
export const SettingsItems = <OfDevice extends boolean = false>({
  rows,
  device,
}: {
  rows: readonly SwitchRow<OfDevice>[];
  device?: OfDevice;
}) =>
  rows.map(([key, text, description]) => (
    <SettingsItem key={key} iKey={key} device={device} text={text} description={description} />
  ));

/** Where the switch stands, and what a tap on it does. */
function usePosition<OfDevice extends boolean>({
  iKey,
  device,
  preToggle,
  onToggled,
  value,
  onPress,
  onForce,
}: Omit<Props<OfDevice>, "text">) {
  const [stored, save] = useSetting(iKey ?? "", device);
  const given = value === true || numberToBoolean(value);
  const [forced, setForced] = useState(given);
  useEffect(() => setForced(given), [given]);

  if (onForce) {
    const turn = () => {
      setForced(!forced);
      onForce(!forced);
    };
    return [forced, turn] as const;
  }
  if (onPress) return [Boolean(value), () => onPress(!value)] as const;

  const isOn = numberToBoolean(stored);
  const toggle = async () => {
    await preToggle?.();
    if (await save(isOn ? "0" : "1")) onToggled?.();
  };
  return [isOn, toggle] as const;
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", marginBottom: 24 },
  text: { flex: 1, marginRight: 24 },
});

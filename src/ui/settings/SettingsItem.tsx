import { useEffect, useState } from "react";
import { StyleSheet, View } from "react-native";
import { useDispatch, useSelector } from "react-redux";
import { systemAlert } from "@/platform/alert";
import { saveSettings } from "@/store/actions/session/saveSettings";
import type { Dispatch, RootState } from "@/store/reducer";
import { numberToBoolean } from "@/values/flags";
import { COLORS } from "../colors";
import { Switch } from "../fields/Switch";
import { MarlText } from "../text/MarlText";

interface Props {
  text: string;
  description?: string;
  /** The setting it shows and saves. */
  iKey?: string;
  /** Of this device instead of the location. */
  device?: boolean;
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
}

/** A row of a settings page with its switch. */
export function SettingsItem({ text, description, disabled, ...props }: Props) {
  const [isOn, toggle] = usePosition(props);
  return (
    <View style={styles.row}>
      <View style={styles.text}>
        <MarlText dm style={styles.label}>
          {text}
        </MarlText>
        {description ? (
          <MarlText dm style={styles.description}>
            {description}
          </MarlText>
        ) : null}
      </View>
      <Switch label={text} value={isOn} disabled={disabled} onPress={toggle} />
    </View>
  );
}

/** Where the switch stands, and what a tap on it does. */
function usePosition({ iKey = "", device, preToggle, onToggled, value, onPress, onForce }: Omit<Props, "text">) {
  const dispatch = useDispatch<Dispatch>();
  const stored = useSelector(({ shop }: RootState) => (device ? shop.deviceSettings : shop.settings)[iKey]);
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
  const save = async () => {
    await preToggle?.();
    try {
      await dispatch(saveSettings(device ? "device" : "location", { [iKey]: isOn ? "0" : "1" }));
    } catch {
      return systemAlert("ERROR");
    }
    onToggled?.();
  };
  return [isOn, save] as const;
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", marginBottom: 24 },
  text: { flex: 1, marginRight: 24 },
  label: { fontSize: 18, color: COLORS.TEXT_LIGHT_BLACK },
  description: { fontSize: 14, color: COLORS.TEXT_LIGHT_GRAY },
});

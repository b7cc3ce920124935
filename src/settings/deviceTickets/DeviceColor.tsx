/*
 * Lets the user pick this device's colour from a fixed row of squares. A press marks the square at
 * once through local state while the save is dispatched; afterwards the mark follows the stored
 * setting again.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { useDispatch } from "react-redux";
import { DEVICE_COLORS } from "@/backoffice/constants";
import { saveDeviceColor } from "@/store/actions/settings/deviceColor";
import type { Dispatch } from "@/store/reducer";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { SettingsRow } from "@/ui/settings/SettingsRow";
import { tellError } from "@/ui/settings/tellError";
import { useSetting } from "@/ui/settings/useSetting";
import { RADIUS, SPACE, TOUCH } from "@/ui/sizes";

/** The colour in which kitchen screens show what this device is making. */
export function DeviceColor() {
  const dispatch = useDispatch<Dispatch>();
  const [stored] = useSetting("DEVICE_COLOR", true);
  // The colour whose save is under way, or null when the stored one is to be shown.
  const [saving, setSaving] = useState<string | null>(null);
  const choose = async (color: string) => {
    setSaving(color);
    await dispatch(saveDeviceColor(color)).catch(tellError);
    // Only the latest choice may clear the mark. Press red, then blue: when red's save ends,
    // `latest` is blue and stays; when blue's ends, it becomes null. A failed save gets here too,
    // since `tellError` has handled it, and the mark falls back to the stored colour.
    setSaving((latest) => (latest === color ? null : latest));
  };
  return (
    <SettingsRow label="Device Color">
      <View role="radiogroup" aria-label="Device Color" style={styles.colors}>
        {DEVICE_COLORS.map((color) => {
          // `??` gives the pending colour precedence, so exactly the pressed square is marked
          // before the store has caught up.
          const isMarked = color === (saving ?? stored);
          return (
            <Touchable
              key={color}
              role="radio"
              aria-label={color}
              aria-checked={isMarked}
              onPress={() => choose(color)}
              style={[styles.square, { backgroundColor: color }, isMarked && styles.marked]}
            />
          );
        })}
      </View>
    </SettingsRow>
  );
}

const styles = StyleSheet.create({
  colors: { flexDirection: "row", flexWrap: "wrap", gap: SPACE.M },
  square: { width: TOUCH + SPACE.XS, height: TOUCH + SPACE.XS, borderRadius: RADIUS },
  marked: { borderWidth: 4, borderColor: COLORS.ACCENT },
});

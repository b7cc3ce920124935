import { type StyleProp, StyleSheet, type ViewStyle } from "react-native";
import { COLORS } from "@/ui/colors";
import type { FormState } from "@/ui/fields/formState";
import { SPACE } from "@/ui/sizes";

/** A control that shows and writes one field of a form. */
export interface Bound {
  options: FormState;
  name: string;
  flex?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
}

export const fieldStyles = StyleSheet.create({
  field: { marginTop: SPACE.XL },
  /** Fields side by side. */
  pair: { flexDirection: "row", gap: SPACE.XL },
  divider: { height: 1, marginVertical: SPACE.XL, backgroundColor: COLORS.BORDER },
});

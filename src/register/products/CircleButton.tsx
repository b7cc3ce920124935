import { StyleSheet } from "react-native";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, SHADOWS, WHITE } from "@/ui/colors";
import { Spinner } from "@/ui/layout/Spinner";
import { Icon } from "@/ui/text/Icon";

interface Props {
  icon: string;
  /** What it does, for screen readers. */
  label?: string;
  loading?: boolean;
  onPress: () => void;
}

/** A round button that floats over a page. */
export const CircleButton = ({ icon, label, loading, onPress }: Props) => (
  <Touchable aria-label={label} aria-busy={loading} onPress={onPress} style={styles.circle}>
    {loading ? <Spinner color={WHITE} size={26} /> : <Icon name={icon} size={26} color={WHITE} />}
  </Touchable>
);

export const styles = StyleSheet.create({
  circle: {
    width: 60,
    height: 60,
    borderRadius: 30,
    alignItems: "center",
    justifyContent: "center",
    backgroundColor: COLORS.ACCENT,
    boxShadow: SHADOWS.FLOATING_BUTTON,
  },
});

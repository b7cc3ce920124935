import { StyleSheet } from "react-native";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { COLORS } from "@/ui/colors";

interface Props {
  icon: string;
  /** What it does, for screen readers. */
  label: string;
  onPress: () => void;
}

/** A white square as high as the button beside it. */
export const OutlinedSquare = (props: Props) => (
  <SquareButton white buttonSize={58} iconSize={22} iconColor={COLORS.ACCENT} style={styles.square} {...props} />
);

const styles = StyleSheet.create({ square: { borderWidth: 2, borderColor: COLORS.ACCENT } });

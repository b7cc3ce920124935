import { StyleSheet, View, type ViewProps } from "react-native";
import { SHADOWS, WHITE } from "../colors";
import { RADIUS } from "../sizes";

interface Props extends ViewProps {
  /** A fainter shadow, and no room inside. */
  light?: boolean;
  /** An orange shadow, and no room inside. */
  alt?: boolean;
}

/** A white card with a shadow. */
export const ShadowBox = ({ light, alt, style, ...props }: Props) => (
  <View {...props} style={[styles.card, alt ? styles.alt : light ? styles.light : styles.usual, style]} />
);

const styles = StyleSheet.create({
  card: { marginTop: 12, borderRadius: RADIUS, backgroundColor: WHITE },
  usual: { paddingVertical: 30, paddingHorizontal: 28, boxShadow: SHADOWS.BOX },
  light: { boxShadow: SHADOWS.LIGHT_BOX },
  alt: { boxShadow: SHADOWS.ORANGE_BOX },
});

/*
 * Stacks a heading, a text, a picture and a row of buttons, centred in the pane. It keeps no
 * state: what the buttons do is up to the caller, who passes them as children.
 */
import type { ReactNode } from "react";
import { Image, type ImageSourcePropType, StyleSheet, View } from "react-native";
import { COLORS } from "../colors";
import { SPACE } from "../sizes";
import { TaveText } from "../text/TaveText";

interface Props {
  title: string;
  text: string;
  picture: ImageSourcePropType;
  /** Buttons. */
  children?: ReactNode;
}

/** What a detail pane says about its screen while no record is chosen. */
export const EmptyPane = ({ title, text, picture, children }: Props) => (
  <View style={styles.pane}>
    <TaveText role="heading" style={styles.title}>
      {title}
    </TaveText>
    <TaveText style={styles.text}>{text}</TaveText>
    <Image source={picture} aria-hidden resizeMode="contain" style={styles.picture} />
    <View style={styles.buttons}>{children}</View>
  </View>
);

/**
 * The picture may shrink below its 240 points where the pane is short of height, and `contain`
 * then keeps its proportions. Buttons that don't fit beside each other wrap onto another line.
 */
const styles = StyleSheet.create({
  pane: { flexShrink: 1, width: "100%", alignItems: "center", padding: SPACE.XL },
  title: { fontSize: 36, textAlign: "center" },
  text: { marginTop: SPACE.S, fontSize: 20, fontWeight: "400", textAlign: "center", color: COLORS.TEXT_DARK_GRAY },
  picture: { flexShrink: 1, width: 360, height: 240, marginVertical: SPACE.XXL },
  buttons: {
    alignSelf: "stretch",
    flexDirection: "row",
    flexWrap: "wrap",
    justifyContent: "center",
    gap: SPACE.L,
  },
});

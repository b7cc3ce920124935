import { useState } from "react";
import { type GestureResponderEvent, StyleSheet, useWindowDimensions, View } from "react-native";
import Svg, { Path } from "react-native-svg";
import { PillButton } from "@/ui/buttons/PillButton";
import { BLACK, COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

/** A pad to sign on, and "Confirm". Nobody reads or keeps what is drawn. */
export const SignatureBox = ({ onTouch }: { onTouch: () => void }) => (
  <View style={styles.box}>
    <SignaturePad />
    <TaveText style={styles.caption}>Write your text signatures</TaveText>
    <PillButton label="Confirm" width={280} py={16} onTouch={onTouch} />
  </View>
);

function SignaturePad() {
  const width = useWindowDimensions().width - 200;
  const [path, setPath] = useState("");
  const draw =
    (command: (point: string) => string) =>
    ({ nativeEvent: { locationX, locationY } }: GestureResponderEvent) =>
      setPath((drawn) => drawn + command(`${locationX.toFixed(1)} ${locationY.toFixed(1)}`));
  return (
    <View
      role="img"
      aria-label="Signature pad"
      pointerEvents="box-only" // a touch is measured from the pad's corner, whatever is drawn under the finger
      onStartShouldSetResponder={() => true}
      onResponderTerminationRequest={() => false}
      onResponderGrant={draw((point) => `M${point}l0.1 0`)} // a tap leaves a dot
      onResponderMove={draw((point) => `L${point}`)}
      style={[styles.pad, { width }]}
    >
      <Svg width="100%" height="100%">
        <Path d={path} fill="none" stroke={BLACK} strokeWidth={4} strokeLinecap="round" strokeLinejoin="round" />
      </Svg>
    </View>
  );
}

/** In a browser, a finger that signs must neither scroll the page nor select its text. */
const holdsFinger = { touchAction: "none", userSelect: "none" } as object;

const styles = StyleSheet.create({
  box: { flex: 1, alignItems: "center", justifyContent: "center" },
  pad: {
    ...holdsFinger,
    height: 300,
    flexShrink: 1,
    overflow: "hidden",
    borderWidth: 1,
    borderRadius: 24,
    borderColor: COLORS.TEXT_GRAY,
  },
  caption: { marginVertical: SPACE.XL, fontSize: 20, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
});

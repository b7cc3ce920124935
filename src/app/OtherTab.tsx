import { useEffect, useState } from "react";
import { StyleSheet } from "react-native";
import { Logo } from "@/access/Logo";
import { launchScreen } from "@/platform/launchScreen";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS, WHITE } from "@/ui/colors";
import { Center } from "@/ui/layout/Center";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

/** In place of the app, where it runs in another tab already. */
export function OtherTab({ onTakeOver }: { onTakeOver: () => void }) {
  const [isTaken, setTaken] = useState(false);
  useEffect(() => launchScreen.hide(), []);
  const takeOver = () => {
    setTaken(true);
    onTakeOver();
  };
  return (
    <Center flex background={WHITE}>
      <Logo />
      <TaveText role="heading" style={styles.title}>
        The app is open in another tab
      </TaveText>
      <TaveText style={styles.line}>
        Only one tab can run it, or offline orders would get lost. If you use it here, the other tab stops, and a cart
        that is open there is gone.
      </TaveText>
      <TaveButton loading={isTaken} onPress={takeOver} containerStyle={styles.button}>
        Use It Here
      </TaveButton>
    </Center>
  );
}

const styles = StyleSheet.create({
  title: { marginTop: SPACE.XXL, fontSize: 32, textAlign: "center" },
  line: {
    maxWidth: 600,
    margin: SPACE.L,
    fontSize: 20,
    lineHeight: 30,
    fontWeight: "400",
    textAlign: "center",
    color: COLORS.TEXT_DARK_GRAY,
  },
  button: { width: 240, marginTop: SPACE.L },
});

import { Image, StyleSheet, View } from "react-native";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Center } from "@/ui/layout/Center";
import { SPACE } from "@/ui/sizes";
import { Header } from "./frame/Header";
import { Notice } from "./frame/Notice";

/** In the place of a report that the employee may not see. */
export const NoAccess = ({ onLeave }: { onLeave: () => void }) => (
  <>
    <Header onClose={onLeave} />
    <Center flex>
      <Image source={require("../../assets/images/reports/noAccess.png")} aria-hidden style={styles.picture} />
      <Notice title="You don't have access" text="The account associated with this number doesn’t have access." />
    </Center>
    <View style={styles.bottom}>
      <TaveButton onPress={onLeave}>Re-enter PIN</TaveButton>
    </View>
  </>
);

const styles = StyleSheet.create({
  picture: { width: 80, height: 80 },
  bottom: { padding: SPACE.XL },
});

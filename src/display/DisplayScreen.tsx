import { Image, StyleSheet, View } from "react-native";
import { VERSION } from "@/backoffice/config";
import { getObjectImage } from "@/backoffice/images";
import { device } from "@/platform/device";
import type { Patron } from "@/records/customers";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, GRAY, PALE_ACCENT } from "@/ui/colors";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { AnsweringScreen } from "./AnsweringScreen";
import { displayNavigate } from "./displayNavigate";
import { Choices, Failure, Page, texts } from "./parts";
import { greetedOf, pointsWordOf, withSale } from "./sale";

/** While nothing is rung up: invites the customer to sign in, or greets one who has. */
class DisplayScreen extends AnsweringScreen {
  override render() {
    const { display } = this.props;
    const location = display.initial?.location;
    const patron = greetedOf(display);
    const picture = { uri: getObjectImage({ ICON: location?.ICON || null }, "ICON", "appicon.png") };
    return (
      <Page style={styles.page}>
        <View style={styles.location}>
          <Icon name="store" size={22} color={COLORS.ACCENT} />
          <TaveText numberOfLines={1} style={styles.name}>
            {location?.NAME}
          </TaveText>
        </View>
        <TaveText role="heading" style={texts.title}>{`Log in or sign up to earn ${pointsWordOf(display)}`}</TaveText>
        <View style={styles.middle}>
          <Image source={picture} resizeMode="contain" resizeMethod="resize" aria-hidden style={styles.picture} />
        </View>
        <Failure>{this.state.failure}</Failure>
        {patron ? this.renderGreeting(patron) : <Invitation />}
        <TaveText style={styles.version}>{`Version: ${VERSION}`}</TaveText>
      </Page>
    );
  }

  /** A tap on it signs them out. */
  private renderGreeting({ FULL_NAME, POINTS }: Patron) {
    return (
      <Touchable onPress={() => this.answer("patron", null)} style={styles.greeting}>
        <TaveText numberOfLines={2} style={styles.welcome}>{`Welcome back ${FULL_NAME ?? ""}`}</TaveText>
        <TaveText style={texts.note}>{`You have ${POINTS ?? 0} ${pointsWordOf(this.props.display)}`}</TaveText>
      </Touchable>
    );
  }
}

const Invitation = () => (
  <>
    <Choices>
      <DisplayLoginButton>Log in</DisplayLoginButton>
      <DisplayLoginButton>Sign up</DisplayLoginButton>
    </Choices>
    <TaveText style={styles.maker}>Powered by Tavero</TaveText>
  </>
);

/** The keypad finds out which of the two it is. */
const DisplayLoginButton = ({ children }: { children: string }) => (
  <Touchable onPress={() => displayNavigate("Phone", { mode: "Cart" })} style={styles.button}>
    <TaveText style={styles.buttonLabel}>{children}</TaveText>
  </Touchable>
);

const PICTURE = device.os === "android" ? 200 : 250;

const styles = StyleSheet.create({
  page: { alignItems: "center" },
  location: { flexDirection: "row", alignItems: "center", gap: SPACE.M, maxWidth: "100%", marginBottom: SPACE.L },
  name: { flexShrink: 1, fontSize: 26, color: COLORS.ACCENT },
  middle: { flex: 1, justifyContent: "center", paddingTop: SPACE.XXL },
  picture: { width: PICTURE, height: PICTURE, flexShrink: 1 },
  greeting: {
    width: "100%",
    maxWidth: 920,
    gap: SPACE.XS,
    padding: 28,
    borderRadius: RADIUS,
    backgroundColor: PALE_ACCENT,
  },
  welcome: { fontSize: 36, textAlign: "center" },
  button: {
    flex: 1,
    height: 100,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 2,
    borderRadius: 4,
    borderColor: COLORS.ACCENT,
  },
  buttonLabel: { fontSize: 32, color: COLORS.ACCENT },
  maker: { fontSize: 18, fontWeight: "400", color: GRAY },
  version: {
    position: "absolute",
    right: SPACE.L,
    bottom: SPACE.M,
    fontSize: 12,
    fontWeight: "400",
    color: COLORS.TEXT_GRAY,
  },
});

export default withSale(DisplayScreen);

/*
 * Takes a phone number, asks the back office to text a code to it, and moves on to the code page.
 * The corner button and the keyboard's submit key both lead to the same send step, which checks
 * the number, makes the request and turns a failure into a message. What the request returns goes
 * into the store together with the number before the page changes. The answer may come after the
 * user has left, so the page checks that it still has the focus before it acts on one.
 */
import type { NativeStackScreenProps } from "@react-navigation/native-stack";
import { Component, createRef } from "react";
import { StyleSheet } from "react-native";
import { BACKDOOR_PHONE_NUMBER, SUPPORT_TEXT_NUMBER } from "@/backoffice/constants";
import { request } from "@/backoffice/request";
import { refusalCode } from "@/backoffice/transport";
import { systemAlert } from "@/platform/alert";
import { device } from "@/platform/device";
import type { EntryRoutes } from "@/records/routes";
import { getStore } from "@/running";
import { updateUnique } from "@/store/slices/entry";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { ModalTextInput } from "@/ui/fields/ModalTextInput";
import { Spinner } from "@/ui/layout/Spinner";
import { Icon } from "@/ui/text/Icon";
import { isValidPhone } from "@/values/phone";
import { ErrorLine, SignInPage } from "./SignInPage";

interface State {
  /** As typed, with its mask. */
  text: string;
  /**
   * Goes before the reason in the route's params, which shows only while this is empty.
   */
  error: string;
  /**
   * Set by the first change and never reset, so the send button stays even when the field is
   * emptied again.
   */
  isChanged: boolean;
  isLoading: boolean;
}

type Props = NativeStackScreenProps<EntryRoutes, "Phone">;

/** Asks for the account's phone number, and sends a code there. */
export default class PhoneScreen extends Component<Props, State> {
  override state: State = { text: "", error: "", isChanged: false, isLoading: false };
  private readonly field = createRef<ModalTextInput>();
  /**
   * Returned by addListener; calling it removes the focus listener.
   */
  private stopListening?: () => void;

  override componentDidMount() {
    // Also on the way back from the code page.
    this.stopListening = this.props.navigation.addListener("focus", () => this.field.current?.focus());
  }

  override componentWillUnmount() {
    this.stopListening?.();
  }

  private readonly sendPhone = async () => {
    const { navigation } = this.props;
    // Without this, an old reason from the route would show again as soon as the page's own error
    // is cleared.
    navigation.setParams({ reason: undefined });
    // The mask goes before the check: "(999) 999-9999" becomes "9999999999", and with the leading
    // 1 below, "19999999999".
    const digits = this.state.text.replace(/\D/g, "");
    if (!isValidPhone(digits)) return this.setState({ error: "Please input a valid phone number." });
    const phone = `1${digits}`;
    if (BACKDOOR_PHONE_NUMBER && phone === BACKDOOR_PHONE_NUMBER) return this.askForCode(phone, null);
    // The submit key still works while the spinner turns; a second press must not start a second
    // request.
    if (this.state.isLoading) return;
    this.setState({ isLoading: true, error: "" });
    try {
      const unique = await request<string>("login/initiate", "POST", { PHONE: phone, OS: device.os });
      // Somebody who went back while the request ran must not be pulled forward to the code page.
      if (navigation.isFocused()) this.askForCode(phone, unique);
    } catch (failure) {
      if (!navigation.isFocused()) return; // the user has gone back
      // This refusal gets a dialog, since trying again won't help until the user has sent a text
      // themselves.
      if (refusalCode(failure) === "PHONE_UNSUBSCRIBED") {
        const message = `Phone number unsubscribed from text messages. Please text START to ${SUPPORT_TEXT_NUMBER} to continue with login.`;
        systemAlert("Login Error", message);
      } else {
        this.setState({ error: "We could not contact this phone. Try again later." });
      }
    } finally {
      // Also runs after the early return above. The page stays mounted beneath the code page, so a
      // spinner left on would still turn, and block sending, on the way back.
      this.setState({ isLoading: false });
    }
  };

  /**
   * The store is updated first, so that the number and its identifier are there when the code page
   * first renders.
   */
  private askForCode(phone: string, unique: string | null) {
    getStore()!.dispatch(updateUnique({ phone, unique }));
    this.props.navigation.navigate("Token");
  }

  override render() {
    const { text, isChanged, isLoading } = this.state;
    const error = this.state.error || this.props.route.params?.reason;
    return (
      <SignInPage
        title="Enter your phone number"
        line="We’ll text you a code to verify your phone"
        onBack={() => this.props.navigation.goBack()}
        corner={
          isChanged && (
            <Touchable style={styles.next} aria-label="Send code" onPress={this.sendPhone}>
              {isLoading ? <Spinner size={24} color={WHITE} /> : <Icon name="arrow-right" size={26} color={WHITE} />}
            </Touchable>
          )
        }
      >
        <ModalTextInput
          ref={this.field}
          label="Phone number"
          hideHeader
          type="phone"
          placeholder="(999) 999-9999"
          keyboardType="phone-pad"
          autoCorrect={false}
          autoCapitalize="none"
          value={text}
          onChangeText={(changed) => this.setState({ text: changed, isChanged: true })}
          blurOnSubmit={false}
          onSubmitEditing={this.sendPhone}
        />
        {error ? <ErrorLine>{error}</ErrorLine> : null}
      </SignInPage>
    );
  }
}

const styles = StyleSheet.create({
  next: {
    width: 72,
    height: 72,
    borderRadius: 36,
    alignItems: "center",
    justifyContent: "center",
    backgroundColor: COLORS.ACCENT,
  },
});

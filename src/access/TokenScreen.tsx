/*
 * Signs the user in with a six-digit code, typed by hand or picked out of an incoming text
 * message. Both ways end in `check`, which dispatches the login and then leads on to "Setup",
 * stays here with an error, or returns to "Phone" with a reason. While the store has a phone
 * number, the page also offers the code by email, and keeps the `unique` that comes back for the
 * login in the entry slice.
 */
import type { NativeStackScreenProps } from "@react-navigation/native-stack";
import { Component, type ComponentRef, createRef } from "react";
import { StyleSheet } from "react-native";
import { connect } from "react-redux";
import { logConsole } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { isRefusal } from "@/backoffice/transport";
import { systemAlert } from "@/platform/alert";
import { onTextMessage } from "@/platform/smsCode";
import type { EntryRoutes } from "@/records/routes";
import { getContentContainer } from "@/running";
import { executeLogin } from "@/store/actions/session/session";
import type { Dispatch, RootState } from "@/store/reducer";
import { updateUnique } from "@/store/slices/entry";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { MarlText } from "@/ui/text/MarlText";
import { CodeField } from "./CodeField";
import { ErrorLine, SignInPage } from "./SignInPage";

interface State {
  code: string;
  error: string;
  isChecking: boolean;
}

type Props = NativeStackScreenProps<EntryRoutes, "Token"> & Pick<RootState, "entry"> & { dispatch: Dispatch };

/** Asks for the code of the text message. */
class TokenScreen extends Component<Props, State> {
  override state: State = { code: "", error: "", isChecking: false };
  private readonly field = createRef<ComponentRef<typeof CodeField>>();
  private stopWaiting?: () => void;
  /** The last digit, the "done" key and a text message may each ask for the check. */
  private isChecking = false;

  override componentDidMount() {
    this.stopWaiting = onTextMessage((text) => {
      // Takes the first six digits in a row: "Your code is 482913" gives 482913. A message without
      // such a run is ignored.
      const code = /\d{6}/.exec(text)?.[0];
      if (code) this.check(code);
    });
  }

  override componentWillUnmount() {
    this.stopWaiting?.();
  }

  /**
   * Asks for the check at each change: "48291" is turned away as too short, and the sixth digit
   * sets it off without a button.
   */
  private type(code: string) {
    this.setState({ code });
    this.check(code);
  }

  private async check(code: string) {
    if (code.length < 6 || this.isChecking) return;
    // The plain field is the lock, because `setState` may take effect later and would let a second
    // call through. The state of the same name only shows the loading.
    this.isChecking = true;
    this.field.current?.blur();
    this.setState({ code, error: "", isChecking: true });
    const { navigation, dispatch } = this.props;
    try {
      await dispatch(executeLogin(code));
      // The user may have gone back during the login, and must not be pulled on to the setup then.
      if (navigation.isFocused()) getContentContainer()?.navigate("Setup");
      this.setState({ code: "" }); // it counts only once, and "Back" leads here again
    } catch (failure) {
      logConsole("Refused", failure);
      // The `finally` block runs on this way out too, so the lock is released.
      if (!navigation.isFocused()) return; // the user has gone back by themselves
      // Matches a failure whose text is exactly the key. A thrown string "CODE_INVALID" does; an
      // `Error` with that message reads "Error: CODE_INVALID" and doesn't.
      const error = errors[String(failure)];
      if (!error) return navigation.popTo("Phone", { reason: isRefusal(failure) ? NOT_ACCEPTED : NOT_CHECKED });
      // Emptied for a fresh try, and the focus returns because the check took it away at its
      // start.
      this.setState({ code: "", error });
      this.field.current?.focus();
    } finally {
      this.isChecking = false;
      this.setState({ isChecking: false });
    }
  }

  private readonly sendEmailToken = async () => {
    // Held for the whole request, so that the answer is stored with the number it was asked for,
    // even if the store has another by then.
    const { phone } = this.props.entry;
    // Started here but awaited only below, so the alert doesn't wait for the back office. A
    // failure appears afterwards as the error line.
    const answer = request<string | null>("login/initiate/email", "POST", { PHONE: phone });
    this.field.current?.focus(); // the alert gives the keyboard back to where it was
    systemAlert("Email Sent!");
    try {
      const unique = await answer;
      // Without a value in the answer, the stored one stays as it was.
      if (unique) this.props.dispatch(updateUnique({ phone, unique }));
    } catch {
      this.setState({ error: "We could not send the email. Try again later." });
    }
  };

  override render() {
    const { code, error, isChecking } = this.state;
    return (
      <SignInPage
        title="What’s the code?"
        line="We need to verify the code sent to you"
        onBack={() => this.props.navigation.goBack()}
      >
        <CodeField
          ref={this.field}
          label="Code"
          length={6}
          value={code}
          onChange={(changed) => this.type(changed)}
          onSubmit={() => this.check(code)}
          isLoading={isChecking}
        />
        {this.props.entry.phone && (
          <Touchable style={styles.email} onPress={this.sendEmailToken}>
            <MarlText dm style={styles.emailText}>
              Didn't receive token? Send via email.
            </MarlText>
          </Touchable>
        )}
        {error !== "" && <ErrorLine>{error}</ErrorLine>}
      </SignInPage>
    );
  }
}

/** What keeps the user on this page. Any other failure leads back to the phone number, for a new code. */
const errors: Record<string, string | undefined> = {
  CODE_INVALID: "The code you entered was invalid",
  INSUFFICIENT_PERMISSION: "You don't have permission to access this app",
};

/**
 * Two texts, because a refusal by the back office and a check that never came about are different
 * news to the user.
 */
const NOT_ACCEPTED = "That code was not accepted. Please send a new one.";
const NOT_CHECKED = "We could not check the code. Please send a new one.";

const styles = StyleSheet.create({
  email: { alignSelf: "flex-start", justifyContent: "center", minHeight: 44, marginTop: 12 },
  emailText: { fontSize: 16, fontWeight: "500", color: COLORS.ACCENT },
});

// Not `setupReduxConnection`: it would bring every action of the app into the first page that a browser loads.
export default connect(({ entry }: RootState) => ({ entry }))(TokenScreen);

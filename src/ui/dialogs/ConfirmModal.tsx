/*
 * Asks a yes-or-no question, or just tells something, and gives the outcome as a boolean promise.
 * `open` sets the texts and waits for the `QuestionSheet`, which the buttons close with their
 * answer through `close`. Texts given to `open` go before those in the props, so one mounted
 * dialog can serve several questions.
 */
import { createRef, PureComponent } from "react";
import { Image, type ImageSourcePropType, StyleSheet, View } from "react-native";
import { TaveButton } from "../buttons/TaveButton";
import { COLORS } from "../colors";
import { Icon } from "../text/Icon";
import { TaveText } from "../text/TaveText";
import { QuestionSheet } from "./QuestionSheet";

interface Props {
  /** Where `open` gives none. */
  title?: string;
  message?: string;
  /** Only tells something: one button, "Confirm" unless `yes` says otherwise. */
  alert?: boolean;
  /** What the buttons say. */
  yes?: string;
  no?: string;
  /** Without the large glyph. */
  hideLogo?: boolean;
  icon?: string;
  /** In the place of the glyph. */
  picture?: ImageSourcePropType;
  /** Closed without an answer, the question stays open: its promise never settles. */
  onlyAnswers?: boolean;
  /**
   * Added to the least height, which is 340, or 240 with `hideLogo`: 60 more makes 400 or 300.
   * Longer content can still grow past it.
   */
  extraHeight?: number;
  backdropPressToClose?: boolean;
}

interface State {
  /**
   * Null, or an empty text, falls back to the prop of the same name.
   */
  title: string | null;
  message: string | null;
}

/** Asks a question that takes "Yes" or "No". */
export class ConfirmModal extends PureComponent<Props, State> {
  private readonly sheet = createRef<QuestionSheet<boolean>>();

  override state: State = { title: null, message: null };

  /** Resolves with true for "Yes", and with false for anything else, unless only answers count. */
  open = async (title: string | null = null, message: string | null = null) => {
    // Sets both texts each time, so a message from an earlier question doesn't linger when the
    // next one gives none.
    this.setState({ title, message });
    // Without a mounted sheet there is nothing to wait for, and the answer is false at once.
    return (await this.sheet.current?.open()) ?? false;
  };

  /**
   * Called with nothing it answers "No". The single button of an `alert` also passes false, so a
   * caller can't take true as a sign that the message was read.
   */
  close = (answer = false) => this.sheet.current?.close(answer);

  override render() {
    const { alert, hideLogo, icon = "exclamation-circle", extraHeight = 0, backdropPressToClose } = this.props;
    // The default of `yes` depends on `alert`, so `alert` has to be read from the props first.
    const { picture, onlyAnswers, yes = alert ? "Confirm" : "Yes", no = "No" } = this.props;
    const title = this.state.title || this.props.title;
    // A title or message that is missing in both places is left out of the dialog altogether.
    const message = this.state.message || this.props.message;
    // A picture shows even with `hideLogo`, which then still picks the smaller text styles and the
    // lower height. With `onlyAnswers` the sheet gets undefined as its `noAnswer`, not false,
    // which keeps a mere closing apart from a "No".
    return (
      <QuestionSheet
        ref={this.sheet}
        noAnswer={onlyAnswers ? undefined : false}
        isMessage={alert}
        backdropPressToClose={backdropPressToClose}
        label={title}
        style={[styles.sheet, { minHeight: (hideLogo ? 240 : 340) + extraHeight }]}
      >
        {picture ? (
          <Image source={picture} aria-hidden style={styles.picture} />
        ) : (
          !hideLogo && <Icon name={icon} solid size={96} color={COLORS.ORANGE} />
        )}
        {title && <TaveText style={hideLogo ? styles.smallTitle : styles.title}>{title}</TaveText>}
        {message && <TaveText style={hideLogo ? styles.smallMessage : styles.message}>{message}</TaveText>}
        {alert ? (
          <View style={styles.buttons}>
            <TaveButton onPress={() => this.close(false)}>{yes}</TaveButton>
          </View>
        ) : (
          <View style={styles.buttons}>
            <TaveButton alt flex onPress={() => this.close(false)} containerStyle={styles.button}>
              {no}
            </TaveButton>
            <TaveButton flex onPress={() => this.close(true)} containerStyle={styles.button}>
              {yes}
            </TaveButton>
          </View>
        )}
      </QuestionSheet>
    );
  }
}

const styles = StyleSheet.create({
  sheet: { padding: 32, justifyContent: "center" },
  picture: { width: 96, height: 96, alignSelf: "center" },
  title: { marginTop: 24, fontSize: 32, textAlign: "center" },
  message: { marginTop: 12, fontSize: 20, fontWeight: "400", textAlign: "center" },
  smallTitle: { fontSize: 24, textAlign: "center" },
  smallMessage: { marginTop: 16, marginHorizontal: 32, fontSize: 18, fontWeight: "400", textAlign: "center" },
  buttons: { flexDirection: "row", justifyContent: "center", gap: 16, marginTop: 32 },
  button: { paddingVertical: 18 },
});

import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS, PILLAR_BUTTON } from "@/ui/colors";
import { QuestionSheet } from "@/ui/dialogs/QuestionSheet";
import { ModalTextInput } from "@/ui/fields/ModalTextInput";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

/** Seconds until the name is taken as it is. */
const PATIENCE = 10;

interface State {
  name: string;
  /** Seconds since the name was offered; null once somebody has begun to change it. */
  countdown: number | null;
}

/** Offers the name on a card as the ticket's name. Unless somebody steps in, it is taken after 10 seconds. */
export class CardHolderModal extends Component<object, State> {
  private readonly sheet = createRef<QuestionSheet<string | null>>();
  private timer: ReturnType<typeof setInterval> | undefined;
  private elapsed = 0;

  override state: State = { name: "", countdown: 0 };

  /** Resolves with the name, or with null for none. It asks once: a second request gets no answer. */
  open = async (name: string): Promise<string | null> => {
    if (this.state.name) return new Promise<never>(() => {});
    this.timer = setInterval(this.tick, 1000);
    this.setState({ name });
    return (await this.sheet.current?.open()) ?? null;
  };

  close = (name: string | null) => {
    clearInterval(this.timer);
    this.sheet.current?.close(name);
  };

  private tick = () => {
    this.elapsed++;
    if (this.elapsed >= PATIENCE) this.close(this.state.name);
    else this.setState({ countdown: this.elapsed });
  };

  private edit = (name: string) => {
    clearInterval(this.timer);
    this.setState({ name, countdown: null });
  };

  override componentWillUnmount() {
    clearInterval(this.timer);
  }

  override render() {
    const { name, countdown } = this.state;
    return (
      <QuestionSheet ref={this.sheet} noAnswer={null} label="Add Ticket Name" style={styles.sheet}>
        <TaveText style={styles.title}>Add Ticket Name</TaveText>
        <TaveText style={styles.question}>
          Would you like to set <TaveText style={styles.name}>{name}</TaveText> as the order name?
        </TaveText>
        <ModalTextInput value={name} onChangeText={this.edit} label="Ticket name" placeholder="Name" hideHeader />
        <View style={styles.countdown}>
          {countdown !== null && (
            <>
              <View style={styles.clock}>
                <View style={[styles.elapsed, { height: `${(countdown / PATIENCE) * 100}%` }]} />
              </View>
              <TaveText style={styles.note}>Autosaving name in {PATIENCE - countdown} seconds.</TaveText>
            </>
          )}
        </View>
        <View style={styles.buttons}>
          <TaveButton
            flex
            onPress={() => this.close(null)}
            containerStyle={styles.cancel}
            textStyle={styles.cancelLabel}
          >
            Cancel
          </TaveButton>
          <TaveButton flex onPress={() => this.close(name)}>
            Use Name
          </TaveButton>
        </View>
      </QuestionSheet>
    );
  }
}

const styles = StyleSheet.create({
  sheet: { height: 340, padding: SPACE.XL },
  title: { fontSize: 28, textAlign: "center" },
  question: { marginTop: SPACE.S, fontSize: 18, fontWeight: "400", textAlign: "center" },
  name: { fontSize: 18 },
  countdown: { flex: 1, flexDirection: "row", alignItems: "center", justifyContent: "center", gap: SPACE.S },
  clock: {
    width: 20,
    height: 20,
    borderRadius: 10,
    borderWidth: 2,
    borderColor: COLORS.ACCENT,
    overflow: "hidden",
    justifyContent: "flex-end",
  },
  elapsed: { backgroundColor: COLORS.ACCENT },
  note: { fontSize: 16, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
  buttons: { flexDirection: "row", gap: SPACE.L },
  cancel: { borderColor: PILLAR_BUTTON, backgroundColor: PILLAR_BUTTON },
  cancelLabel: { color: COLORS.TEXT_LIGHT_BLACK },
});

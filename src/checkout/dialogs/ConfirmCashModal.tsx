import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { COLORS } from "@/ui/colors";
import { Icon } from "@/ui/Icon";
import { Sheet } from "@/ui/Sheet";
import { SPACE } from "@/ui/sizes";
import { TaveButton } from "@/ui/TaveButton";
import { TaveText } from "@/ui/TaveText";

interface Props {
  title: string;
  message: string;
  /** There is no screen yet where a drawer could be set up. */
  hideSetup?: boolean;
}

/** Warns that cash is about to be taken without an open drawer. */
export class ConfirmCashModal extends Component<Props> {
  private readonly sheet = createRef<Sheet>();
  private settle = (_answer: boolean) => {};

  /** Resolves with true for "Setup Drawer", and with false for anything else. */
  open = () => {
    this.sheet.current?.open();
    return new Promise<boolean>((resolve) => {
      this.settle = resolve;
    });
  };

  close = (answer = false) => {
    this.sheet.current?.close();
    this.settle(answer);
  };

  override render() {
    const { title, message, hideSetup } = this.props;
    return (
      <Sheet
        ref={this.sheet}
        anchor="center"
        width={600}
        animated={false}
        onClosed={() => this.settle(false)}
        label={title}
        style={styles.sheet}
      >
        <Icon name="money-bill-wave" size={96} color={COLORS.ORANGE} />
        <TaveText style={styles.title}>{title}</TaveText>
        <TaveText style={styles.message}>{message}</TaveText>
        <View style={styles.buttons}>
          <TaveButton alt flex onPress={() => this.close(false)} containerStyle={styles.button}>
            Ignore Warning
          </TaveButton>
          {!hideSetup && (
            <TaveButton flex onPress={() => this.close(true)} containerStyle={styles.button}>
              Setup Drawer
            </TaveButton>
          )}
        </View>
      </Sheet>
    );
  }
}

const styles = StyleSheet.create({
  sheet: { padding: SPACE.XXL },
  title: { marginTop: SPACE.XL, fontSize: 32, textAlign: "center" },
  message: { marginTop: SPACE.M, fontSize: 20, fontWeight: "400", textAlign: "center" },
  buttons: { flexDirection: "row", gap: SPACE.L, marginTop: SPACE.XXL },
  button: { paddingVertical: 18 },
});

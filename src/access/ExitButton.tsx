import { Component, createRef } from "react";
import { StyleSheet } from "react-native";
import { Touchable } from "@/ui/buttons/Touchable";
import { PinModal } from "@/ui/dialogs/PinModal";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";

interface Props {
  /** What is asked for, and what it may be; without pins everybody may leave. */
  label: string;
  pins: string[];
  onExit: () => void;
}

/** The way out of a mode that customers use, in the corner of its screen. */
export class ExitButton extends Component<Props> {
  private readonly pin = createRef<PinModal>();

  private readonly press = () => {
    if (this.props.pins.length === 0) this.props.onExit();
    else void this.pin.current?.open("Exit");
  };

  private readonly submit = (pin: string, close: () => void, setError: (message: string) => void) => {
    if (!this.props.pins.includes(pin)) return setError("Pin is invalid");
    close();
    this.props.onExit();
  };

  override render() {
    return (
      <>
        <Touchable style={styles.exit} onPress={this.press}>
          <TaveText>Exit</TaveText>
        </Touchable>
        <PinModal ref={this.pin} label={this.props.label} onSubmit={this.submit} />
      </>
    );
  }
}

const styles = StyleSheet.create({
  exit: { position: "absolute", top: SPACE.S, left: SPACE.S, padding: SPACE.M },
});

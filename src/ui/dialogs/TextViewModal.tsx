import { Component, createRef } from "react";
import { Dimensions, ScrollView, StyleSheet } from "react-native";
import { PillButton } from "../buttons/PillButton";
import { BLUE_GRAY_DARK, LIGHTER_BACKGROUND } from "../colors";
import { RADIUS } from "../sizes";
import { WrenText } from "../text/WrenText";
import { Modal } from "./Modal";
import { SheetColumn } from "./SheetColumn";

/** Shows a longer text to read. */
export class TextViewModal extends Component<object, { label: string; text: string }> {
  private readonly sheet = createRef<Modal>();

  override state = { label: "Notes", text: "" };

  open(label: string, text: string) {
    this.setState({ label: label || "Notes", text });
    this.sheet.current?.open();
  }

  override render() {
    const { label, text } = this.state;
    return (
      <Modal ref={this.sheet} height={Dimensions.get("window").height - 150} header={{ label }} hideBorder backTimes>
        <SheetColumn flex>
          <ScrollView style={styles.box} contentContainerStyle={styles.text}>
            <WrenText size={16} height={24} color={BLUE_GRAY_DARK}>
              {text}
            </WrenText>
          </ScrollView>
          <PillButton my={16} label="Dismiss" onTouch={() => this.sheet.current?.close()} />
        </SheetColumn>
      </Modal>
    );
  }
}

const styles = StyleSheet.create({
  box: { borderRadius: RADIUS, backgroundColor: LIGHTER_BACKGROUND },
  text: { padding: 16 },
});

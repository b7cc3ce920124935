import { Component, createRef } from "react";
import { PillButton } from "../buttons/PillButton";
import { Modal } from "../dialogs/Modal";
import { SheetColumn } from "../dialogs/SheetColumn";
import { Picker } from "./Picker";
import type { PickerOptions } from "./pickerWheels";

/** Asks for a value on wheels. */
export class PickerModal extends Component<PickerOptions, { value: unknown }> {
  private readonly sheet = createRef<Modal>();
  private resolve: (value: unknown) => void = () => {};

  override state = { value: null };

  /** Resolves with the value that "Done" confirms, or with null. Untouched, that is the value given, as it came. */
  open(value: unknown = null): Promise<unknown> {
    this.setState({ value });
    this.sheet.current?.open();
    return new Promise((resolve) => {
      this.resolve = resolve;
    });
  }

  private readonly confirm = () => {
    this.resolve(this.state.value);
    this.sheet.current?.close();
  };

  override render() {
    return (
      <Modal ref={this.sheet} label="Choose a value" height={270} onClose={() => this.resolve(null)}>
        <SheetColumn>
          <Picker {...this.props} value={this.state.value} onChange={(value) => this.setState({ value })} />
          <PillButton mt={16} label="Done" onTouch={this.confirm} />
        </SheetColumn>
      </Modal>
    );
  }
}

/*
 * Shows a message or a question in a centred sheet and reports the outcome through a promise.
 * `open` stores how to settle that promise, and the buttons, the sheet's `onClosed` and
 * `UntilAskerLeaves` all end in `answer`. That one settles it, closes the sheet and, given an id,
 * takes the dialog out of the store.
 */
import { Component, createRef } from "react";
import { StyleSheet } from "react-native";
import { getStore } from "@/running";
import { removeModal } from "@/store/slices/layout";
import { PillButton } from "../buttons/PillButton";
import { BLUE_GRAY } from "../colors";
import { WrenText } from "../text/WrenText";
import { Sheet } from "./Sheet";
import { UntilAskerLeaves } from "./UntilLock";

export interface AlertModalProps {
  label: string;
  description: string;
  /** A question: "Confirm" and "Cancel" instead of "Continue". */
  isConfirm?: boolean;
  /** Its place in the store's list of dialogs. */
  id?: string;
}

/** A message that waits to be read, or a question. */
export class AlertModal extends Component<AlertModalProps> {
  private readonly sheet = createRef<Sheet>();
  /**
   * Does nothing until `open` has put a promise behind it, so an early `answer` is harmless to it.
   */
  private settle = (_isConfirmed: boolean) => {};

  /** Resolves for "Confirm", and fails however else it closes. */
  open = () => {
    this.sheet.current?.open();
    return new Promise<void>((resolve, reject) => {
      // Rejects without a reason. A plain message ends this way as well, since "Continue" answers
      // false, so callers have to handle the rejection.
      this.settle = (isConfirmed) => (isConfirmed ? resolve() : reject());
    });
  };

  private answer(isConfirmed: boolean) {
    const { id } = this.props;
    // Has to come before closing: `onClosed` answers false, and a promise keeps its first outcome,
    // so a "Confirm" already settled here can't be turned into a refusal.
    this.settle(isConfirmed);
    this.sheet.current?.close();
    if (id) getStore()?.dispatch(removeModal({ id }));
  }

  override render() {
    const { label, description, isConfirm } = this.props;
    return (
      <Sheet
        ref={this.sheet}
        anchor="center"
        inset={{ left: 200, right: 200 }}
        backdropOpacity={0.6}
        animated={false}
        isMessage={!isConfirm}
        onClosed={() => this.answer(false)}
        label={label}
        style={styles.sheet}
      >
        {isConfirm && <UntilAskerLeaves end={() => this.answer(false)} />}
        <WrenText size={17} height={28} text="center" semiBold>
          {label}
        </WrenText>
        <WrenText mt={16} mb={24} size={14} height={20} text="center" color={BLUE_GRAY}>
          {description}
        </WrenText>
        <PillButton mt={8} label={isConfirm ? "Confirm" : "Continue"} onTouch={() => this.answer(isConfirm === true)} />
        {isConfirm && <PillButton mt={8} label="Cancel" onTouch={() => this.answer(false)} />}
      </Sheet>
    );
  }
}

const styles = StyleSheet.create({ sheet: { padding: 20 } });

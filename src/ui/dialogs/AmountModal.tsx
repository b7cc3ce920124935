import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { FormButtons } from "../buttons/FormButtons";
import { isBarcode, TOO_MUCH } from "../fields/isBarcode";
import { ModalText } from "../fields/ModalText";
import { SPACE } from "../sizes";
import { TaveText } from "../text/TaveText";
import { Sheet } from "./Sheet";
import { UntilLock } from "./UntilLock";

interface AmountQuestion {
  title: string;
  /** Of the field. */
  label: string;
  placeholder: string;
  /** The field fills up with cents from the right, as in $1.25; otherwise it takes any number. */
  dollars?: boolean;
  /** What the field starts with. */
  value?: string;
  submitText?: string;
  /** Says what is wrong with the text; the dialog then stays open. */
  check?: (text: string) => string | false | null | undefined;
  /** Gets the text as it stands in the field. */
  onSubmit: (text: string) => void;
  /** For an amount that is there already: takes it away. */
  remove?: { text: string; onPress: () => void };
}

/** Asks for one amount: a weight, a discount, a fee. */
export class AmountModal extends Component<object, { question: AmountQuestion | null; text: string }> {
  private readonly sheet = createRef<Sheet>();
  private readonly field = createRef<ModalText>();

  override state = { question: null as AmountQuestion | null, text: "" };

  open = (question: AmountQuestion) => {
    this.setState({ question, text: question.value ?? "" });
    this.sheet.current?.open();
  };

  close = () => this.sheet.current?.close();

  private readonly submit = () => {
    const { question, text } = this.state;
    const error = isBarcode(text) ? TOO_MUCH : question?.check?.(text);
    if (error) return this.askAgain(error);
    this.close();
    question?.onSubmit(text);
  };

  private askAgain(error: string) {
    this.field.current?.setError(error);
    this.field.current?.blur(); // so that the focus selects the text, and the next one takes its place
    this.field.current?.focus();
  }

  private readonly remove = () => {
    this.close();
    this.state.question?.remove?.onPress();
  };

  override render() {
    return (
      <Sheet ref={this.sheet} anchor="center" width={600} animated={false} label={this.state.question?.title}>
        {() => this.state.question && this.renderQuestion(this.state.question)}
      </Sheet>
    );
  }

  private renderQuestion({ title, label, placeholder, dollars, submitText = "Add", remove }: AmountQuestion) {
    return (
      <View style={styles.content}>
        {/* A PIN may have allowed the discount that is asked for. */}
        <UntilLock end={this.close} />
        <TaveText style={styles.title}>{title}</TaveText>
        <ModalText
          ref={this.field}
          label={label}
          placeholder={placeholder}
          dollars={dollars}
          keyboardType="decimal-pad"
          autoFocus
          blurOnSubmit={false}
          value={this.state.text}
          onChangeText={(text) => {
            this.field.current?.clearError();
            this.setState({ text });
          }}
          onSubmitEditing={this.submit}
        />
        <FormButtons
          submitText={submitText}
          onSubmit={this.submit}
          onCancel={this.close}
          remove={remove && { text: remove.text, onPress: this.remove }}
        />
      </View>
    );
  }
}

const styles = StyleSheet.create({
  content: { padding: SPACE.XXL },
  title: { fontSize: 26 },
});

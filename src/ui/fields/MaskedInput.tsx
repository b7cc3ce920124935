import { Component, createRef } from "react";
import { StyleSheet, TextInput, type TextInputProps } from "react-native";
import { chooseOnTap, chooseText, keepCaret, moveCaret } from "@/platform/caret";
import { noteSignOfLife } from "@/store/signsOfLife";
import { type Mask, maskDollars } from "@/values/masks";
import { COLORS } from "../colors";
import { textStyle } from "../fonts";

export interface MaskedInputProps extends Omit<TextInputProps, "value"> {
  /** Also a number, as records hold it. Left out, the input keeps its text itself. */
  value?: unknown;
  mask?: Mask;
  /** Whether a tap chooses the text, to be typed over: without a word, that of a number. */
  selectTextOnFocus?: boolean;
}

/** Longer than a key is down. */
const KEY_MS = 500;

/** The one text input under all fields: shows and hands over its text as the mask writes it. */
export class MaskedInput extends Component<MaskedInputProps, { text: string }> {
  private readonly input = createRef<TextInput>();
  private lastSubmit = 0;

  override state = { text: "" };

  focus = () => this.input.current?.focus();
  blur = () => this.input.current?.blur();

  getText = () => {
    const { value = this.state.text, mask } = this.props;
    const text = String(value ?? "");
    return mask ? mask(text) : text;
  };

  private readonly change = (typed: string) => {
    const { mask, onChangeText } = this.props;
    noteSignOfLife(); // a tablet's keyboard lies beside the app, which feels none of its touches
    const text = mask ? mask(typed) : typed;
    this.lastSubmit = 0;
    if (text !== typed) keepCaret(this.input.current, this.getText(), text);
    this.setState({ text });
    onChangeText?.(text);
  };

  /** On Android the Enter of a keypad submits as it goes down, and again as it comes up; held, it submits on and on. */
  private readonly submit: TextInputProps["onSubmitEditing"] = (event) => {
    const isSamePress = Math.abs(Date.now() - this.lastSubmit) < KEY_MS;
    this.lastSubmit = Date.now();
    if (!isSamePress) this.props.onSubmitEditing?.(event);
  };

  /** Money fills up from the right, wherever the finger came down. All of it may be chosen, to be typed over. */
  private readonly keepCaretRight: TextInputProps["onSelectionChange"] = ({ nativeEvent: { selection } }) => {
    const { length } = this.getText();
    const isFine = selection.end >= length && (selection.start === 0 || selection.start >= length);
    if (!isFine) moveCaret(this.input.current, length);
  };

  private readonly chooseAll = () => chooseText(this.input.current, this.getText().length);

  override render() {
    const { mask, style, selectTextOnFocus = isNumber(this.props), ...props } = this.props;
    return (
      <TextInput
        placeholderTextColor={COLORS.TEXT_DARK_GRAY}
        onSelectionChange={mask === maskDollars ? this.keepCaretRight : undefined}
        {...props}
        {...(selectTextOnFocus && chooseOnTap(this.chooseAll, props.onFocus))}
        ref={this.input}
        value={this.getText()}
        onChangeText={this.change}
        onSubmitEditing={this.submit}
        style={textStyle(styles.input, style)}
      />
    );
  }
}

/** Amounts and counts are typed anew, not mended. What has another mask, such as a phone number, is long enough to be. */
const isNumber = ({ mask, keyboardType, secureTextEntry }: MaskedInputProps): boolean =>
  mask === maskDollars ||
  (!mask && !secureTextEntry && (keyboardType === "number-pad" || keyboardType === "decimal-pad"));

// A browser draws its own ring around what has the focus, unless the style is another than "auto".
const styles = StyleSheet.create({ input: { outlineStyle: "solid", outlineWidth: 0 } });

import { Component, createRef, type ReactNode } from "react";
import { StyleSheet } from "react-native";
import { maskDollars } from "@/values/masks";
import { decimalToDollars, isTooMuch } from "@/values/money";
import { TOO_MUCH } from "./isBarcode";
import { MaskedInput, type MaskedInputProps } from "./MaskedInput";
import { ModalElement, type ModalElementProps } from "./ModalElement";

export interface LabelledInputProps extends ModalElementProps, Omit<MaskedInputProps, "children" | "mask"> {
  /** Before and after the text, in its box. The children come last. */
  leftAccessory?: ReactNode;
  rightAccessory?: ReactNode;
}

interface State {
  isFocused: boolean;
  /** What is typed where no amount is as large: the form has nothing of it. Null: what is there will do. */
  excess: string | null;
}

/** A text input in the frame of a form field. The kinds differ in their masks, and in who keeps the text. */
export abstract class LabelledInput<Props extends LabelledInputProps> extends Component<Props, State> {
  private readonly frame = createRef<ModalElement>();
  private readonly input = createRef<MaskedInput>();

  override state: State = { isFocused: false, excess: null };

  focus = () => this.input.current?.focus();
  blur = () => this.input.current?.blur();
  setError = (error: string) => this.frame.current?.setError(error);
  clearError = () => this.frame.current?.clearError();

  /** It says that what was typed is too much, and its owner has an empty text. */
  get isRefusing(): boolean {
    return this.state.excess !== null;
  }

  override componentWillUnmount() {
    if (this.isRefusing) this.tellForm(null);
  }

  /** Where an amount may be left empty, 0 would be saved. */
  private tellForm(problem: string | null) {
    this.props.options?.refuse?.(this.props.name ?? "", problem);
  }

  /** Of a masked field: a phone number as it is stored, "1" and its digits; of any other its digits. */
  getRawValue = () => (this.isPhone() ? "1" : "") + (this.input.current?.getText() ?? "").replace(/\D/g, "");

  protected abstract isPhone(): boolean;
  /** What this kind adds to the props, for its input and for its frame. */
  protected abstract inputProps(): MaskedInputProps;
  protected frameProps(): Partial<ModalElementProps> {
    return {};
  }

  private readonly change = (text: string) => {
    const { mask, onChangeText = this.props.onChangeText } = this.inputProps();
    const isExcess = mask === maskDollars && isTooMuch(decimalToDollars(text));
    this.setState({ excess: isExcess ? text : null });
    this.tellForm(isExcess ? TOO_MUCH : null);
    onChangeText?.(isExcess ? "" : text);
  };

  /** The next one finds an empty field, and still reads why. */
  private clearExcess() {
    if (this.state.excess !== null) this.setState({ excess: "" });
  }

  override render() {
    const { leftAccessory, rightAccessory, children, disabled, onFocus, onBlur, onSubmitEditing, ...props } =
      this.props;
    const { style, value = props.value, ...input } = this.inputProps();
    const { isFocused, excess } = this.state;
    const problem = excess === null ? null : TOO_MUCH;
    return (
      <ModalElement {...props} disabled={disabled} {...this.frameProps()} ref={this.frame} {...{ isFocused, problem }}>
        {leftAccessory}
        <MaskedInput
          placeholder="Test Placeholder"
          aria-label={props.label}
          {...props}
          {...input}
          ref={this.input}
          value={excess ?? value}
          onChangeText={this.change}
          onSubmitEditing={excess === null ? onSubmitEditing : () => this.clearExcess()}
          editable={!disabled}
          onFocus={(event) => {
            this.setState({ isFocused: true });
            onFocus?.(event);
          }}
          onBlur={(event) => {
            this.setState({ isFocused: false });
            this.clearExcess();
            onBlur?.(event);
          }}
          style={[styles.input, !leftAccessory && styles.left, !(rightAccessory || children) && styles.right, style]}
        />
        {rightAccessory}
        {children}
      </ModalElement>
    );
  }
}

// The input reaches to the edges of its grey box: a tap anywhere in the box begins to type.
const styles = StyleSheet.create({
  input: { flex: 1, minWidth: 0, paddingVertical: 16, marginVertical: -16 },
  left: { paddingLeft: 32, marginLeft: -32 },
  right: { paddingRight: 32, marginRight: -32 },
});

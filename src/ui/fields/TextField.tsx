import { Component, createRef } from "react";
import { StyleSheet, type TextInputProps } from "react-native";
import { maskPhone } from "@/values/masks";
import { WrenText, type WrenTextProps } from "../text/WrenText";
import { MaskedInput } from "./MaskedInput";

interface TextFieldProps extends Omit<WrenTextProps, "component" | "textProps" | "children"> {
  value?: string;
  /** Gets the text as shown, with a mask's brackets and hyphens. */
  onChange?: (text: string) => void;
  placeholder?: string;
  placeholderColor?: string;
  multiline?: boolean;
  readOnly?: boolean;
  mask?: "phone";
  /** Stands for the digits of an empty masked field that has no placeholder. */
  fill?: string;
  keyboard?: TextInputProps["keyboardType"];
  returnKey?: TextInputProps["returnKeyType"];
  onSubmit?: () => void;
  onFocus?: (isFocused: boolean) => void;
  correct?: boolean;
  capitalize?: TextInputProps["autoCapitalize"];
  /** For screen readers; the placeholder when there is none. */
  label?: string;
}

/** A text input without a frame, styled by short props. */
export class TextField extends Component<TextFieldProps> {
  private readonly input = createRef<WrenText>();

  focus = () => this.input.current?.focus();

  override render() {
    const {
      value = "",
      onChange,
      placeholder,
      placeholderColor,
      multiline,
      readOnly,
      mask,
      fill,
      keyboard,
      ...rest
    } = this.props;
    const { returnKey, onSubmit, onFocus, correct, capitalize, label = placeholder, style, ...box } = rest;
    const hint = placeholder ?? (mask && fill && "(999) 999-9999".replaceAll("9", fill));
    return (
      <WrenText
        {...box}
        ref={this.input}
        style={[styles.input, style]}
        component={MaskedInput}
        textProps={{
          value,
          multiline,
          readOnly,
          mask: mask && maskPhone,
          placeholder: hint,
          ...(placeholderColor && { placeholderTextColor: placeholderColor }),
          "aria-label": label,
          onChangeText: onChange,
          keyboardType: keyboard ?? (mask && "phone-pad"),
          returnKeyType: returnKey,
          onSubmitEditing: onSubmit && (() => onSubmit()),
          onFocus: () => onFocus?.(true),
          onBlur: () => onFocus?.(false),
          autoCorrect: correct,
          autoCapitalize: capitalize,
        }}
      />
    );
  }
}

// Takes taps above and below its line, too.
const styles = StyleSheet.create({ input: { paddingVertical: 12, marginVertical: -12 } });

/*
 * Draws the frame that form inputs sit in: a header row, an optional description, a box around the
 * children and a line for the error. The owner of the input passes `isFocused` and `problem` down
 * as props, while `setError` and `clearError` are called through a ref and change the only state
 * held here. On each render the flags pick a wrapper and a box, and FormError gets the error text,
 * falling back to the form's own error for `name`.
 */
import { Component, type ReactNode } from "react";
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewProps, type ViewStyle } from "react-native";
import { COLORS } from "../colors";
import { RADIUS } from "../sizes";
import { TaveText } from "../text/TaveText";
import { FormError } from "./FormError";
import type { FormState } from "./formState";

export interface ModalElementProps {
  label: string;
  labelStyle?: StyleProp<TextStyle>;
  hideHeader?: boolean;
  /** At the right end of the label's row. */
  actionButton?: ReactNode;
  description?: string;
  /** The input without its grey box. */
  simple?: boolean;
  /**
   * Only greys the box: whoever renders the input inside has to make it uneditable.
   */
  disabled?: boolean;
  flex?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
  /** Of the box around the input. */
  textInputStyle?: StyleProp<ViewStyle>;
  name?: string;
  options?: FormState;
  children?: ReactNode;
}

/** Of the input inside. */
interface InputState {
  isFocused?: boolean;
  /** Why what is typed won't do, whatever the form says. */
  problem?: string | null;
}

/** The frame of a form field: its label, a description, the box with the input, and what is wrong with it. */
export class ModalElement extends Component<ModalElementProps & InputState, { error: string | null }> {
  override state = { error: null };

  /** Shows until `clearError()`, whatever the form says. */
  setError = (error: string) => this.setState({ error });
  clearError = () => this.setState({ error: null });

  override render() {
    const { label, labelStyle, hideHeader, actionButton, description, simple, disabled, flex } = this.props;
    const { containerStyle, textInputStyle, name, options, isFocused, problem, children } = this.props;
    // Hiding the header also drops the wrapper's top margin of 32. An action button still gets its
    // row then, just without the label beside it.
    const Wrapper = hideHeader ? SimpleWrapper : ElementWrapper;
    const Box = simple ? SimpleChild : StyledChild;
    // Of the errors, `problem` comes before the one from `setError`, and both before the form's.
    // Null or undefined is what lets the next one through.
    return (
      <Wrapper style={[containerStyle, flex && styles.flex]}>
        {hideHeader && !actionButton ? null : (
          <View style={styles.header}>
            {!hideHeader && <TaveText style={[styles.label, labelStyle]}>{label}</TaveText>}
            {actionButton}
          </View>
        )}
        {description && <TaveText style={styles.description}>{description}</TaveText>}
        <Box style={[styles.box, disabled && styles.disabled, isFocused && !simple && styles.focused, textInputStyle]}>
          {children}
        </Box>
        <FormError name={name} options={options} error={problem ?? this.state.error} />
      </Wrapper>
    );
  }
}

/**
 * The caller's style stands last in the array and wins: a `containerStyle` with `marginTop: 0`
 * takes away the 32.
 */
const ElementWrapper = (props: ViewProps) => <View {...props} style={[styles.wrapper, props.style]} />;
const SimpleWrapper = (props: ViewProps) => <View {...props} />;
const SimpleChild = (props: ViewProps) => <View {...props} style={[styles.simpleChild, props.style]} />;
const StyledChild = (props: ViewProps) => <View {...props} style={[styles.styledChild, props.style]} />;

/**
 * `box` reaches `styledChild` through `props.style`, so its radius replaces the 8 there, and
 * `disabled` likewise replaces the background.
 */
const styles = StyleSheet.create({
  wrapper: { marginTop: 32 },
  flex: { flex: 1 },
  header: { flexDirection: "row", alignItems: "center", justifyContent: "space-between" },
  label: { fontWeight: "500" },
  description: { fontSize: 14, color: COLORS.TEXT_LIGHT_GRAY },
  simpleChild: { marginTop: 16, flexDirection: "row" },
  styledChild: {
    marginTop: 16,
    paddingVertical: 16,
    paddingHorizontal: 32,
    flexDirection: "row",
    backgroundColor: COLORS.BACKGROUND,
    borderRadius: 8,
  },
  box: { alignItems: "center", borderRadius: RADIUS },
  disabled: { backgroundColor: COLORS.BUTTON_DISABLED },
  focused: { outlineWidth: 2, outlineColor: COLORS.ACCENT, outlineStyle: "solid" },
});

// The fields into which answers are typed.
import { Component } from "react";
import { StyleSheet, View } from "react-native";
import type { ChecklistItem } from "@/records/checklists";
import { COLORS } from "@/ui/colors";
import { NOT_SAVED_YET } from "@/ui/fields/FormError";
import { MaskedInput } from "@/ui/fields/MaskedInput";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { type Alert, tell } from "../common/tellFailure";

interface FieldProps {
  /** The stored answer. */
  value: string;
  /** Resolves with whether it was saved. Without it the field only shows. */
  onSubmit?: (text: string) => Promise<boolean>;
}

export const NumberField = ({ item: { NAME, MINIMUM, MAXIMUM }, ...field }: FieldProps & { item: ChecklistItem }) => {
  const check = (text: string): Alert | null => {
    const whole = Number.parseInt(text, 10);
    if (!isNumber(text)) return ["Invalid Number", "Please enter a valid number"];
    if (MINIMUM != null && whole < MINIMUM) return `Please select a number greater than or equal to ${MINIMUM}`;
    if (MAXIMUM != null && whole > MAXIMUM) return `Please select a number less than or equal to ${MAXIMUM}`;
    return null;
  };
  return <AnswerField {...field} label={NAME} placeholder="Enter Number" checkNumber={check} />;
};

export const TemperatureField = ({ item, ...field }: FieldProps & { item: ChecklistItem }) => (
  <AnswerField
    {...field}
    label={item.NAME}
    placeholder="Enter Temperature"
    checkNumber={(text) => (isNumber(text) ? null : ["Invalid Temperature", "Please enter a valid temperature"])}
  />
);

export const ShortLongField = ({ label, isLong, ...field }: FieldProps & { label: string; isLong: boolean }) => (
  <AnswerField {...field} label={label} placeholder={isLong ? "Enter Long Answer Here" : "Enter Short Answer Here"} />
);

/** However long: a meter may have eight digits. */
const isNumber = (text: string) => /^-?(\d+\.?\d*|\.\d+)$/.test(text.trim());

interface Props extends FieldProps {
  label: string;
  placeholder: string;
  /** Makes it a field for a number, and says what is wrong with one. */
  checkNumber?: (text: string) => Alert | null;
}

interface State {
  text: string;
  isFocused: boolean;
  /** The text that is on its way, or has arrived. */
  submitted: string | null;
}

/** Sends its text once typing ends. A number is typed anew each time; a text is changed. */
class AnswerField extends Component<Props, State> {
  /** The last text that was sent or refused: the keyboard's "done" leaves the field, too. */
  private last: string | null = null;

  override state: State = { text: this.props.value, isFocused: false, submitted: null };

  override componentDidUpdate({ value }: Props) {
    const { text, isFocused, submitted } = this.state;
    const isTyping = isFocused && text !== value && text !== submitted; // another register's answer doesn't take it away
    if (value !== this.props.value && !isTyping) this.showStored();
  }

  private showStored() {
    this.setState({ text: this.props.value, submitted: null });
  }

  private readonly enter = () => {
    this.last = null;
    const isNumber = this.props.checkNumber && this.props.onSubmit;
    this.setState(({ text }) => ({ isFocused: true, text: isNumber ? "" : text }));
  };

  private readonly leave = () => {
    const { text, submitted } = this.state;
    if (text !== this.last && text !== (submitted ?? this.props.value)) this.submit();
    this.setState(({ text, submitted }, { checkNumber, value }) => ({
      isFocused: false,
      text: checkNumber ? (submitted ?? value) : text,
    }));
  };

  private readonly submit = async () => {
    const { checkNumber, value, onSubmit } = this.props;
    const { text } = this.state;
    if (!onSubmit || (!text.trim() && (checkNumber || !value))) return;
    this.last = text;
    const problem = checkNumber?.(text);
    if (problem) return tell(problem);
    this.setState({ submitted: text });
    if ((await onSubmit(text)) || this.state.submitted !== text) return;
    if (checkNumber) this.showStored();
    else this.setState({ submitted: null }); // it was more work, and stays to be sent again
  };

  override render() {
    const { label, placeholder, checkNumber, value, onSubmit } = this.props;
    const { text, isFocused, submitted } = this.state;
    const isUnsent = !isFocused && text !== (submitted ?? value);
    return (
      <View style={[styles.box, checkNumber && styles.narrow, isFocused && onSubmit && styles.focused]}>
        <TaveText numberOfLines={1} style={[styles.floating, isUnsent && styles.unsent]}>
          {isUnsent ? NOT_SAVED_YET : text ? placeholder : " "}
        </TaveText>
        {onSubmit ? (
          <MaskedInput
            aria-label={label}
            placeholder={placeholder}
            keyboardType={checkNumber ? "numeric" : "default"} // the decimal keypad has no minus, and a freezer needs it
            returnKeyType="done"
            value={text}
            onChangeText={(text) => this.setState({ text })}
            onFocus={this.enter}
            onBlur={this.leave}
            onSubmitEditing={this.submit}
            style={[styles.input, checkNumber && !text && styles.hint, !text && !isUnsent && styles.centered]}
          />
        ) : (
          <TaveText style={styles.input}>{text}</TaveText>
        )}
      </View>
    );
  }
}

const styles = StyleSheet.create({
  box: { borderWidth: 1, borderColor: COLORS.BORDER, borderRadius: RADIUS },
  narrow: { width: 150 },
  focused: { borderColor: COLORS.ACCENT },
  floating: {
    position: "absolute",
    top: 6,
    left: SPACE.M,
    fontSize: 12,
    fontWeight: "500",
    color: COLORS.TEXT_DARK_GRAY,
  },
  unsent: { color: COLORS.RED },
  input: {
    minHeight: 54,
    paddingTop: 22,
    paddingBottom: SPACE.S,
    paddingHorizontal: SPACE.M,
    fontSize: 18,
    fontWeight: "500",
  },
  // Without a text, no caption floats above it.
  centered: { paddingTop: 15, paddingBottom: 15 },
  hint: { fontSize: 14 },
});

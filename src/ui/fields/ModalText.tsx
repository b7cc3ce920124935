import { type Mask, maskAmexCard, maskCard, maskDollars, maskPattern, maskPhone, maskZipCode } from "@/values/masks";
import { Unsaved } from "../dialogs/Unsaved";
import { entryOf } from "./formState";
import { LabelledInput, type LabelledInputProps } from "./LabelledInput";
import type { MaskedInputProps } from "./MaskedInput";

interface Props extends LabelledInputProps {
  phone?: boolean;
  dollars?: boolean;
  /** For customers, who stand further away. */
  large?: boolean;
  /** Another mask, with its settings. */
  type?: "credit-card" | "datetime" | "custom" | "zip-code";
  mask?: { issuer?: "amex" | "visa-or-mastercard"; obfuscated?: false; format?: string; mask?: string };
}

/** A text field of a form: with `options` it shows and writes the form's entry `name`, as the text stands there. */
export class ModalText extends LabelledInput<Props> {
  /** What it held before anybody typed. A form knows that of its fields. */
  private before: unknown;

  protected override isPhone = () => this.props.phone === true && !this.props.dollars;

  protected override inputProps(): MaskedInputProps {
    const { options, name = "", value, onChangeText, phone, dollars, keyboardType } = this.props;
    return {
      value: options ? (entryOf(options.values, name) ?? "") : value,
      onChangeText: (text) => {
        this.before ??= value ?? "";
        onChangeText?.(text);
        options?.setFieldValue(name, text);
      },
      keyboardType: phone || dollars ? "number-pad" : keyboardType,
      mask: this.mask(),
      style: { fontSize: this.props.large ? 28 : 18 },
    };
  }

  override render() {
    const { options, value, secureTextEntry } = this.props;
    const isTyped = !options && !secureTextEntry && this.before !== undefined && value !== this.before;
    return (
      <>
        {super.render()}
        <Unsaved when={isTyped} />
      </>
    );
  }

  private mask(): Mask | undefined {
    const { phone, dollars, type, mask } = this.props;
    if (dollars) return maskDollars;
    if (phone) return maskPhone;
    if (type === "credit-card") return mask?.issuer === "amex" ? maskAmexCard : maskCard;
    if (type === "zip-code") return maskZipCode;
    if (type === "datetime") return maskPattern((mask?.format ?? "").replace(/[a-z]/gi, "9"));
    return mask?.mask ? maskPattern(mask.mask) : undefined;
  }
}

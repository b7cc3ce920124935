import { maskDollars, maskPhone } from "@/values/masks";
import { BLACK } from "../colors";
import { LabelledInput, type LabelledInputProps } from "./LabelledInput";
import type { MaskedInputProps } from "./MaskedInput";

interface Props extends LabelledInputProps {
  type?: "phone" | "dollars" | (string & {});
}

/** A labelled text field for search and entry boxes: the screen keeps the text. */
export class ModalTextInput extends LabelledInput<Props> {
  protected override isPhone = () => this.props.type === "phone";

  protected override inputProps(): MaskedInputProps {
    const { type, keyboardType = "default", returnKeyType = "done" } = this.props;
    return {
      mask: type === "phone" ? maskPhone : type === "dollars" ? maskDollars : undefined,
      maxLength: 64,
      selectTextOnFocus: type === "dollars", // a search goes on
      keyboardType,
      returnKeyType,
      style: { fontSize: 24, fontWeight: "400", color: BLACK },
    };
  }

  /** Without the grey of a disabled field. */
  protected override frameProps = () => ({ disabled: false });
}

import type { TextInputProps } from "react-native";
import { ModalText } from "@/ui/fields/ModalText";
import { type Bound, fieldStyles } from "./bound";

interface Props extends Bound, Pick<TextInputProps, "placeholder" | "multiline" | "keyboardType" | "aria-label"> {
  label: string;
  description?: string;
  /** Fills up from the right, and shows "$". */
  dollars?: boolean;
}

/** A form field that is typed. Its value is the text as it is shown. */
export const ModalTextField = ({ placeholder = "", containerStyle, ...props }: Props) => (
  <ModalText {...props} placeholder={placeholder} containerStyle={[fieldStyles.field, containerStyle]} />
);

import { TAVE_RED } from "../colors";
import { WrenText } from "../text/WrenText";
import { entryOf, type FormState } from "./formState";

interface Props {
  name?: string;
  options?: FormState;
  /** Shows whatever the form says. */
  error?: string | null;
}

/** For a text that only the keyboard's submit key saves: it looks saved. */
export const NOT_SAVED_YET = "Not saved yet: finish with the keyboard's Done key";

/** The line under a field that says what is wrong with it. */
export function FormError({ name, options, error }: Props) {
  const message = error || (options && entryOf(options.touched, name) && entryOf(options.errors, name));
  return message ? (
    <WrenText role="alert" size={16} height={20} semiBold color={TAVE_RED} mt={6}>
      {String(message)}
    </WrenText>
  ) : null;
}

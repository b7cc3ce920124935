/*
 * Shows a form's entry through ProductSetting and flips it on a press: a falsy entry becomes 1,
 * any other 0.
 */
import { ProductSetting, type ProductSettingProps } from "../settings/ProductSetting";
import { entryOf, type FormState } from "./formState";

interface Props extends Partial<ProductSettingProps> {
  name: string;
  options: FormState;
  label: string;
}

/** A switch for a form field that holds 0 or 1. */
export function ModalToggle({ name, options, ...props }: Props) {
  const value = entryOf(options.values, name);
  // The caller's props come last, so an `onPress` among them replaces the flip.
  return <ProductSetting value={value} onPress={() => options.setFieldValue(name, value ? 0 : 1)} {...props} />;
}

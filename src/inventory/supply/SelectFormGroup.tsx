import type { FormikProps } from "formik";
import type { ComponentProps } from "react";
import { ModalDropdown } from "@/ui/fields/ModalDropdown";

interface Props<Values> extends Omit<ComponentProps<typeof ModalDropdown>, "options"> {
  options: FormikProps<Values>;
  /** The other fields that a choice fills in. */
  onChangeSoft?: (value: number) => Partial<Values>;
}

/** A form's dropdown. All that a choice changes is set at once, so that the form is checked as it then stands. */
export function SelectFormGroup<Values extends object>({ options, onChangeSoft, ...props }: Props<Values>) {
  const setFieldValue = (name: string, value: unknown) =>
    options.setValues({ ...options.values, ...onChangeSoft?.(value as number), [name]: value });
  return <ModalDropdown {...props} options={{ ...options, setFieldValue }} />;
}

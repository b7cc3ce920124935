import type { FormikProps } from "formik";
import { memo, type ReactNode } from "react";
import type { OrderValues } from "./orderValues";

interface Props {
  options: FormikProps<OrderValues>;
  /** The fields that its content shows. */
  names: (keyof OrderValues)[];
  /** Whatever else its content depends on. */
  also?: unknown;
  children: ReactNode;
}

/** A part of the form that is drawn anew only for its own fields: a letter typed elsewhere costs it nothing. */
export const Watching = memo(
  ({ children }: Props) => children,
  ({ options: before, also }, { options: now, names, ...props }) =>
    also === props.also &&
    before.submitCount === now.submitCount &&
    names.every(
      (name) =>
        before.values[name] === now.values[name] &&
        before.errors[name] === now.errors[name] &&
        before.touched[name] === now.touched[name],
    ),
);

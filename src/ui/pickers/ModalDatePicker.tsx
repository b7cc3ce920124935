import { ModalElement, type ModalElementProps } from "../fields/ModalElement";
import { DatePicker, type DatePickerProps } from "./DatePicker";

type Props = Omit<ModalElementProps, "children"> & DatePickerProps;

/** A date or a time in the frame of a form field. */
export const ModalDatePicker = (props: Props) => (
  <ModalElement simple {...props}>
    <DatePicker aria-label={props.label} {...props} />
  </ModalElement>
);

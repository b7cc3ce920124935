/*
 * Turns rows of plain text into switches bound to one form.
 */
import type { FormState } from "@/ui/fields/formState";
import { ModalToggle } from "@/ui/fields/ModalToggle";

/**
 * The name picks the form field and is also the React key, so it mustn't repeat within one list.
 */
export type Toggle = [name: string, label: string, description: string];

/** Switches of a form, one under the other. */
export const Toggles = ({ options, rows }: { options: FormState; rows: Toggle[] }) =>
  rows.map(([name, label, description]) => (
    <ModalToggle key={name} options={options} name={name} label={label} description={description} />
  ));

export const ON_REGISTER: Toggle = [
  "pos",
  "Point of Sale Enabled",
  "Allow this product to display on the point of sale.",
];

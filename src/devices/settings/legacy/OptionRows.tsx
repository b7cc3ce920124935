/*
 * Draws one row for each option, showing the value stored under its flag; a touch reports the flag
 * with the reverse of that value, so a missing value turns to true.
 */
import type { LegacyPrinter } from "@/records/printers";
import { PrinterItem } from "../fields";
import type { Option } from "./options";

interface Props {
  options: Option[];
  values: Partial<Record<keyof LegacyPrinter, unknown>>;
  /** Without it they can only be read. */
  onChange?: (flag: string, isOn: boolean) => void;
}

export const OptionRows = ({ options, values, onChange }: Props) =>
  options.map(([flag, label, description]) => (
    <PrinterItem
      key={flag}
      label={label}
      description={description}
      value={values[flag]}
      disabled={!onChange}
      onChange={() => onChange?.(flag, !values[flag])}
    />
  ));

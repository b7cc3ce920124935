import type { Choice } from "@/ui/fields/choices";
import { Dropdown } from "@/ui/fields/Dropdown";
import { SettingsRow } from "@/ui/settings/SettingsRow";
import { toggled } from "@/values/lists";

interface Props {
  label: string;
  description?: string;
  data: Choice[];
  /** In the order chosen. One that isn't among the choices stays. */
  value: number[];
  onChange: (value: number[]) => void;
}

/** Several choices from a list that can be searched. */
export function TaveDropdown({ label, description, data, value, onChange }: Props) {
  const names = data.filter((choice) => value.includes(choice.value)).map((choice) => choice.label);
  return (
    <SettingsRow label={label} description={description}>
      <Dropdown<number | null>
        items={data}
        value={null}
        several={{ chosen: value, text: names.join(", ") || "Please select an item" }}
        onChange={(id) => onChange(toggled(value, id!))}
        placeholder={label}
        searchPlaceholder="Search"
        upward
      />
    </SettingsRow>
  );
}

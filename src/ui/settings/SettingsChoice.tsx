import type { SettingKey, SettingValue } from "@/records/settings";
import { Dropdown } from "../fields/Dropdown";
import { SettingsRow } from "./SettingsRow";
import { useSetting } from "./useSetting";

export interface Choice {
  label: string;
  /** Saved in the form that it has here. A stored number and its text count as the same choice. */
  value: SettingValue;
}

interface Props<OfDevice extends boolean> {
  /** The setting it shows and saves. */
  iKey: SettingKey<OfDevice>;
  /** Of this device instead of the location. */
  device?: OfDevice;
  choices: readonly Choice[];
  label?: string;
  description?: string;
  /** What the list is called while nothing is chosen; the label, where there is one. */
  placeholder?: string;
  /** The choice that shows while the key is unset or empty. */
  unset?: SettingValue;
  onSaved?: () => void;
}

/** A setting that is chosen from a list, and saved at once. */
export function SettingsChoice<OfDevice extends boolean = false>({
  iKey,
  device,
  choices,
  label,
  description,
  placeholder,
  unset,
  onSaved,
}: Props<OfDevice>) {
  const [stored, save] = useSetting(iKey, device);
  const shown = unset !== undefined && (stored ?? "") === "" ? unset : stored;
  const chosen = choices.findIndex(({ value }) => String(value) === String(shown));
  const choose = async (index: number) => {
    if (await save(choices[index]!.value)) onSaved?.();
  };
  return (
    <SettingsRow label={label} description={description}>
      <Dropdown
        placeholder={placeholder ?? label ?? ""}
        items={choices.map((choice, index) => ({ label: choice.label, value: index }))}
        value={chosen}
        onChange={choose}
      />
    </SettingsRow>
  );
}

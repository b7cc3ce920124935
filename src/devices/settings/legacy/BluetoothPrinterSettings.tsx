/*
 * Shows printer settings that are kept for the device: switches and a quote first, then three
 * lists that narrow what is printed. Each list goes through ListPanel, which reads the stored text
 * as a filter, hands it to a ChoiceList and writes the changed list back under the same key. The
 * categories and modifiers to choose from come from the menu in the store, the platforms from a
 * fixed list.
 */
import { useSelector } from "react-redux";
import { type SettingKey, type SettingValue, settingText } from "@/records/settings";
import type { RootState } from "@/store/reducer";
import { ChoiceList, type Chosen } from "@/ui/fields/ChoiceList";
import { type Choice, toChoices } from "@/ui/fields/choices";
import { SettingsField } from "@/ui/settings/SettingsField";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsItems, type SwitchRow } from "@/ui/settings/SettingsItem";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { useSaveSettings, useSetting } from "@/ui/settings/useSetting";
import { parseFilter } from "@/values/filter";
import { modifierChoices } from "../modifierChoices";

const switches: SwitchRow<true>[] = [
  ["RECEIPT_PRINTER", "Receipt Printer Connected"],
  ["RECEIPT_PRINT_TAB", "Print receipt on tab save"],
  ["RECEIPT_PRINT_ORDER", "Print receipt on order"],
  ["RECEIPT_PRINTER_MAKE", "Print receipt as make ticket"],
  ["RECEIPT_IGNORE_CUSTOMIZATION_NAME", "Make receipts ignore modifier name"],
];

/** By the codes of the older model. */
const platforms = ["Mobile", "Register", "Kiosk", "Web"].map((label, value) => ({ label, value }));

/** The rules of a device's own Bluetooth receipt printer. The menu doesn't list the page: nothing drives such a printer. */
export function BluetoothPrinterSettings() {
  const { categories, products } = useSelector(({ menu }: RootState) => menu);
  return (
    <SettingsGroup
      label="Bluetooth Printers"
      description="While we recommend using the ticket screens, you can enable device specific printer settings here."
    >
      <SettingsSection title="PLATFORM OPTIONS">
        <SettingsItems rows={switches} device />
        <SettingsField iKey="RECEIPT_QUOTE" label="Printer Quote" />
      </SettingsSection>
      <ListPanel
        title="Auto Print Printer Platforms"
        label="Select Platform(s)"
        all="All Platforms"
        iKey="RECEIPT_PRINT_PLATFORMS"
        choices={platforms}
      />
      <ListPanel
        title="Printer Print Categories"
        label="Select Category(s)"
        all="All Categories"
        iKey="RECEIPT_PRINT_CATEGORIES"
        choices={toChoices(categories)}
      />
      <ListPanel
        title="Printer Print Modifiers"
        label="Select Modifiers(s)"
        all="All Modifiers"
        iKey="RECEIPT_PRINT_CUSTOMIZATIONS"
        choices={modifierChoices(products)}
      />
    </SettingsGroup>
  );
}

/**
 * One list setting of the device in a section of its own. The rest of the props, label, all and
 * choices, go on to ChoiceList as they are.
 */
function ListPanel({
  title,
  iKey,
  ...list
}: {
  title: string;
  iKey: SettingKey<true>;
  label: string;
  all: string;
  choices: Choice[];
}) {
  const [stored] = useSetting(iKey, true);
  // Saving takes a function of the settings, so a change starts from what is stored by then and
  // not from the value last rendered. Otherwise the second of two quick removals would bring back
  // what the first took out.
  const save = useSaveSettings(true);
  const read = (value: SettingValue | undefined) => parseFilter(settingText(value));
  // No choice at all is stored as an asterisk, which stands for everything. From [0,2], removing 0
  // stores the text [2], and removing 2 as well stores the asterisk.
  const write = (chosen: Chosen) => (chosen.length ? JSON.stringify(chosen) : "*");
  return (
    <SettingsSection title={title}>
      <ChoiceList
        {...list}
        chosen={read(stored)}
        onChange={(change) => save((settings) => ({ [iKey]: write(change(read(settings[iKey]))) }))}
      />
    </SettingsSection>
  );
}

import { useMemo } from "react";
import { type SettingKey, type SettingValue, settingText } from "@/records/settings";
import { ChoiceList, type Chosen } from "@/ui/fields/ChoiceList";
import { toChoices } from "@/ui/fields/choices";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { useSaveSettings, useSetting } from "@/ui/settings/useSetting";
import { parseFilter } from "@/values/filter";

interface Named {
  ID: number;
  NAME: string;
}

interface Props {
  iKey: SettingKey<true>;
  title: string;
  description: string;
  /** What it is called to filter nothing. */
  all: string;
  label: string;
  searchPlaceholder?: string;
  /** What the stored ids may name. */
  records: Named[];
  /** Those of them that can be added. */
  offered?: Named[];
}

/** A setting that lists records. Ids that name none any more stay in it, unseen. */
export function TicketFilter({ iKey, title, description, records, offered, ...texts }: Props) {
  const [stored] = useSetting(iKey, true);
  const save = useSaveSettings(true);
  const choices = useMemo(() => toChoices(records), [records]);

  /** From the list as it is when the save's turn comes: the change before it may still be under way. */
  const change = (edit: (ids: Chosen) => Chosen) =>
    save((settings) => {
      const list = edit(idsIn(settings[iKey]));
      return { [iKey]: list.length > 0 ? JSON.stringify(list) : "*" };
    });

  return (
    <SettingsSection title={title} description={description}>
      <ChoiceList
        {...texts}
        choices={choices}
        offered={offered && toChoices(offered)}
        chosen={idsIn(stored)}
        onChange={change}
      />
    </SettingsSection>
  );
}

/** Some were saved as texts. */
const idsIn = (stored: SettingValue | undefined): Chosen => [
  ...new Set(parseFilter(settingText(stored)).map((id) => Number(id) || id)),
];

import { StyleSheet, View } from "react-native";
import { settingText } from "@/records/settings";
import { COLORS } from "@/ui/colors";
import { toChoices } from "@/ui/fields/choices";
import { Dropdown } from "@/ui/fields/Dropdown";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { useSaveSettings, useSetting } from "@/ui/settings/useSetting";
import { SPACE, TOUCH } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { parseFilter } from "@/values/filter";
import { parseIdDict } from "@/values/lists";

interface Named {
  ID: number;
  NAME: string;
}

interface Props {
  iKey: string;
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

type Ids = (number | string)[];

const ALL = "*";

/** A list of records that is added to from a drop-down. Ids that name none any more stay in it, unseen. */
export function TicketFilter({
  iKey,
  title,
  description,
  all,
  label,
  searchPlaceholder,
  records,
  offered = records,
}: Props) {
  const [stored] = useSetting(iKey, true);
  const save = useSaveSettings(true);
  const ids = parseFilter(settingText(stored));
  const byId = parseIdDict(records);
  const listed = new Set(ids.map(String));
  const items = [{ label: all, value: ALL }, ...toChoices(offered.filter(({ ID }) => !listed.has(String(ID))))];

  /** From the list as it is when the save's turn comes: the change before it may still be under way. */
  const change = (edit: (ids: Ids) => Ids) =>
    save((settings) => {
      const list = edit(parseFilter(settingText(settings[iKey])));
      return { [iKey]: list.length > 0 ? JSON.stringify(list) : ALL };
    });
  const add = (id: Ids[number] | null) =>
    change((list) => (id === null || id === ALL ? [] : [...without(list, id), id]));

  return (
    <SettingsSection title={title} description={description}>
      <Dropdown placeholder={label} searchPlaceholder={searchPlaceholder} items={items} value={null} onChange={add} />
      <View style={styles.list}>
        {ids.length === 0 && <Entry name={all} />}
        {[...listed].map((id) => {
          const record = byId[Number(id)];
          return record && <Entry key={id} name={record.NAME} onRemove={() => change((list) => without(list, id))} />;
        })}
      </View>
    </SettingsSection>
  );
}

const without = (ids: Ids, id: Ids[number]) => ids.filter((other) => String(other) !== String(id));

const Entry = ({ name, onRemove }: { name: string; onRemove?: () => void }) => (
  <View style={styles.entry}>
    <TaveText numberOfLines={2} style={styles.name}>
      {name}
    </TaveText>
    {onRemove && (
      <Icon
        name="times"
        size={18}
        color={COLORS.TICKET_BACK}
        width={TOUCH}
        height={TOUCH}
        label={`Remove ${name}`}
        onTouch={onRemove}
      />
    )}
  </View>
);

const styles = StyleSheet.create({
  list: { marginTop: SPACE.S },
  entry: { flexDirection: "row", alignItems: "center", minHeight: TOUCH, paddingLeft: SPACE.L },
  name: { flex: 1, fontSize: 18, fontWeight: "400" },
});

import { useEffect, useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import { useDispatch, useSelector } from "react-redux";
import { deleteGroup } from "@/backoffice/delivery";
import { systemAlert } from "@/platform/alert";
import type { DeliveryGroup, DeliveryOrder } from "@/records/delivery";
import { settingText } from "@/records/settings";
import { confirmAlert } from "@/store/confirmAlert";
import type { RootState } from "@/store/reducer";
import { updateDeliveryCard } from "@/store/slices/delivery";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { ModalText } from "@/ui/fields/ModalText";
import { useSetting } from "@/ui/settings/useSetting";
import { SPACE } from "@/ui/sizes";
import { ColumnHeads, ColumnRow, NoRows } from "@/ui/table/Columns";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { ignore } from "@/values/ignore";
import { whyNot } from "../messages";
import { GroupPill } from "./GroupPill";

/** The options of the dispatch screen: how long a delivery takes, and the groups that wait. */
export function DeliverySettingsCard({ orders }: { orders: DeliveryOrder[] }) {
  const dispatch = useDispatch();
  const groups = useSelector(({ delivery }: RootState) => delivery.groups);
  const [stored, save] = useSetting("DELIVERY_ESTIMATE");
  const [typed, setTyped] = useState<string | null>(null);
  const time = typed ?? settingText(stored); // the kitchen changes it, too
  const isOpen = useRef(true);
  useEffect(
    () => () => {
      isOpen.current = false;
    },
    [],
  );

  const saveSettings = async () => {
    if (!/^\d*$/.test(time)) return systemAlert("Invalid Number of Minutes", "Please enter whole minutes.");
    // A late answer would close the card that was opened since.
    if ((await save(time)) && isOpen.current) dispatch(updateDeliveryCard(null));
  };
  return (
    <>
      <View style={styles.top}>
        <TaveText style={styles.title}>Delivery Settings</TaveText>
        <TaveButton onPress={saveSettings}>Save</TaveButton>
      </View>
      <ModalText
        label="Delivery Estimate (minutes)"
        placeholder="Ex. 30"
        keyboardType="number-pad"
        value={time}
        onChangeText={setTyped}
      />
      <TaveText style={styles.heading}>Open Delivery Groups</TaveText>
      <View>
        <ColumnHeads cells={["Group Name", "Time created", "# orders", "Delete?"]} />
        {groups.length === 0 && <NoRows>No group is open.</NoRows>}
        {groups.map((group) => (
          <ColumnRow
            key={group.ID}
            cells={[
              <GroupPill key="name" group={group} />,
              dayjs(group.DATE_CREATED).format("h:mma MMM Do"),
              orders.filter(({ DELIVERY }) => DELIVERY.DELIVERY_GROUP_ID === group.ID).length,
              <Icon
                key="delete"
                name="trash-alt"
                size={20}
                color={COLORS.TICKET_BACK}
                label={`Delete ${group.NAME}`}
                onTouch={() => askToDelete(group)}
              />,
            ]}
          />
        ))}
      </View>
    </>
  );
}

const askToDelete = ({ ID, NAME }: DeliveryGroup) =>
  confirmAlert("Delete Group", `Are you sure you want to delete the ${NAME} delivery group?`).then(
    () => deleteGroup(ID).catch((failure) => showAlert(...whyNot(failure))),
    ignore,
  );

const styles = StyleSheet.create({
  top: { flexDirection: "row", alignItems: "center", justifyContent: "space-between" },
  title: { fontSize: 32 },
  heading: { marginTop: SPACE.L },
});

import { Component, createRef } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { hasId } from "@/store/changeList";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { NOT_REACHED } from "@/ui/dialogs/Submission";
import { TabModal } from "@/ui/dialogs/TabModal";
import { Dropdown } from "@/ui/fields/Dropdown";
import { SPACE, TOUCH } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { readDeviceFilter } from "./savedTickets";

const pick = ({ shop }: RootState) => ({ devices: shop.devices, filter: shop.deviceSettings.SAVED_TICKET_DEVICE_ID });

/** Chooses the devices whose saved tickets this one lists. Every change is saved at once. */
class FilterSavedTicketModal extends Component<ReturnType<typeof pick> & WithActions> {
  private readonly modal = createRef<TabModal>();

  open = () => this.modal.current?.open();

  private change(to: (ids: number[]) => number[]) {
    this.props.actions
      .saveSettings("device", (stored) => ({
        SAVED_TICKET_DEVICE_ID: JSON.stringify(to(readDeviceFilter(stored.SAVED_TICKET_DEVICE_ID))),
      }))
      .catch(() => showAlert("Filter Not Saved", NOT_REACHED));
  }

  private readonly add = (id: number | null) =>
    this.change((ids) => (id === ALL || id === null ? [] : [...new Set([...ids, id])]));

  override render() {
    return (
      <TabModal ref={this.modal} tabs={tabs} height={400}>
        {() => this.renderFilter()}
      </TabModal>
    );
  }

  private renderFilter() {
    const { devices, filter } = this.props;
    const ids = readDeviceFilter(filter);
    const others = devices.filter(({ ID }) => !ids.includes(ID)).map(({ ID, NAME }) => ({ label: NAME, value: ID }));
    return (
      <View style={styles.content}>
        <TaveText style={styles.text}>Select a device to filter:</TaveText>
        <Dropdown<number | null>
          items={[{ label: "All Devices", value: ALL }, ...others]}
          value={null}
          onChange={this.add}
          placeholder="Click to select"
        />
        <ScrollView contentContainerStyle={styles.rows}>
          {ids.length === 0 && <TaveText style={[styles.text, styles.all]}>Showing all Devices</TaveText>}
          {ids
            .flatMap((id) => devices.find(hasId(id)) ?? [])
            .map(({ ID, NAME }) => (
              <Touchable
                key={ID}
                aria-label={`Remove ${NAME}`}
                onPress={() => this.change((held) => held.filter((id) => id !== ID))}
                style={styles.row}
              >
                <TaveText numberOfLines={1} style={[styles.text, styles.name]}>
                  {NAME}
                </TaveText>
                <Icon name="times" size={18} color={COLORS.TEXT_DARK_GRAY} />
              </Touchable>
            ))}
        </ScrollView>
        <TaveButton onPress={() => this.modal.current?.close()}>Done</TaveButton>
      </View>
    );
  }
}

const tabs = [{ label: "Filter Saved Orders", value: 0 }];
/** No device has this id. */
const ALL = -1;

const styles = StyleSheet.create({
  content: { flex: 1, gap: SPACE.S, paddingHorizontal: SPACE.XL, paddingBottom: SPACE.XL },
  text: { fontSize: 18, fontWeight: "500" },
  rows: { flexGrow: 1 },
  all: { marginVertical: "auto", textAlign: "center", color: COLORS.TEXT_DARK_GRAY },
  row: {
    height: TOUCH,
    flexDirection: "row",
    alignItems: "center",
    paddingHorizontal: SPACE.L,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
  name: { flex: 1 },
});

export default setupReduxConnection(pick)(FilterSavedTicketModal);

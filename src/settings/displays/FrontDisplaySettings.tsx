import { Component, type ComponentRef, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { displays } from "@/backoffice/displays";
import type { FrontDisplay } from "@/records/shop";
import { hasId, remove, replace, upsert } from "@/store/changeList";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsItem } from "@/ui/settings/SettingsItem";
import { SPACE, TOUCH } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import DisplayModal from "./DisplayModal";

interface State {
  list: FrontDisplay[] | "loading" | "failed";
}

export class FrontDisplaySettings extends Component<object, State> {
  private readonly modal = createRef<ComponentRef<typeof DisplayModal>>();
  private asked: Promise<FrontDisplay[]> | undefined;

  override state: State = { list: "loading" };

  override componentDidMount() {
    this.load();
  }

  private readonly load = async () => {
    const asked = displays.list();
    this.asked = asked;
    this.setState({ list: "loading" });
    const list = await asked.catch(() => "failed" as const);
    if (asked === this.asked) this.setState({ list });
  };

  addState = (display: FrontDisplay) => this.change((list) => upsert(list, display));
  updateState = (ID: number, display: FrontDisplay) => this.change((list) => replace(list, { ...display, ID }));
  updateDelete = (ID: number) => this.change((list) => remove(list, hasId(ID)));

  /** A list that hasn't come may be from before the change: it is asked for anew. */
  private change(edit: (list: FrontDisplay[]) => FrontDisplay[]) {
    const { list } = this.state;
    if (Array.isArray(list)) this.setState({ list: edit(list) });
    else this.load();
  }

  override render() {
    return (
      <SettingsGroup label="Front Facing Displays" description="Setup a display that can be used during checkout.">
        <SettingsItem
          device
          iKey="IS_FRONT_FACING_HOST_DEVICE"
          text="Host Device"
          description="Is this device a host for a front facing display."
        />
        <View style={styles.row}>
          <TaveText style={[styles.heading, styles.wide]}>Paired Device</TaveText>
          <TaveText style={[styles.heading, styles.narrow]}>Status</TaveText>
          <TaveText style={[styles.heading, styles.wide]}>Last Updated</TaveText>
          <TaveText style={[styles.heading, styles.narrow]}>Settings</TaveText>
        </View>
        {this.renderList()}
        <TaveButton containerStyle={styles.make} onPress={() => this.modal.current?.open()}>
          Make Display
        </TaveButton>
        <DisplayModal
          ref={this.modal}
          addState={this.addState}
          updateState={this.updateState}
          updateDelete={this.updateDelete}
        />
      </SettingsGroup>
    );
  }

  private renderList() {
    const { list } = this.state;
    if (list === "loading") return <TaveText style={[styles.cell, styles.note]}>Loading</TaveText>;
    if (list === "failed") {
      return (
        <View style={styles.row}>
          <TaveText style={[styles.cell, styles.wide, styles.note]}>The displays could not be loaded.</TaveText>
          <TaveButton alt onPress={this.load}>
            Try Again
          </TaveButton>
        </View>
      );
    }
    return list.map((display) => (
      <View key={display.ID} style={styles.row}>
        <TaveText numberOfLines={2} style={[styles.cell, styles.wide]}>
          {display.DEVICE_NAME}
        </TaveText>
        <TaveText style={[styles.cell, styles.narrow]}>{display.ENABLED}</TaveText>
        <TaveText style={[styles.cell, styles.wide]}>{dayjs(display.DATE_UPDATED).format("MM/DD/YY h:mma")}</TaveText>
        <Icon
          name="pencil"
          size={18}
          color={COLORS.ACCENT}
          height={TOUCH}
          style={styles.narrow}
          label={`Edit display of ${display.DEVICE_NAME ?? "no device"}`}
          onTouch={() => this.modal.current?.open(display)}
        />
      </View>
    ));
  }
}

const styles = StyleSheet.create({
  row: {
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.M,
    paddingVertical: SPACE.S,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
  heading: { fontSize: 16 },
  cell: { fontSize: 18, fontWeight: "400" },
  wide: { flex: 1 },
  narrow: { width: 72, textAlign: "center" },
  note: { paddingVertical: SPACE.L, color: COLORS.TEXT_DARK_GRAY },
  make: { marginTop: SPACE.XXL },
});

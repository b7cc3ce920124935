import { Component, type ComponentRef, createRef } from "react";
import { StyleSheet } from "react-native";
import { displays } from "@/backoffice/displays";
import type { FrontDisplay } from "@/records/shop";
import { hasId, remove, replace, upsert } from "@/store/changeList";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { NotLoaded } from "@/ui/lists/Loading";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsItem } from "@/ui/settings/SettingsItem";
import { SPACE, TOUCH } from "@/ui/sizes";
import { ColumnHeads, ColumnRow, NoRows } from "@/ui/table/Columns";
import { Icon } from "@/ui/text/Icon";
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
        <ColumnHeads cells={["Paired Device", "Status", "Last Updated", "Settings"]} lastWidth={PENCILS} />
        {this.renderList()}
        <TaveButton containerStyle={styles.make} onPress={() => this.modal.current?.open()}>
          Make Display
        </TaveButton>
        <DisplayModal
          ref={this.modal}
          addState={this.addState}
          updateState={this.updateState}
          updateDelete={this.updateDelete}
          reload={this.load}
        />
      </SettingsGroup>
    );
  }

  private renderList() {
    const { list } = this.state;
    if (list === "loading") return <NoRows>Loading</NoRows>;
    if (list === "failed") return <NotLoaded loading={{ hasFailed: true, load: this.load }} what="The displays" />;
    if (list.length === 0) return <NoRows>None is set up yet.</NoRows>;
    return list.map((display) => {
      const { ID, DEVICE_NAME, ENABLED, DATE_UPDATED } = display;
      const edit = (
        <Icon
          name="pencil"
          size={18}
          color={COLORS.ACCENT}
          width={TOUCH}
          label={`Edit display of ${DEVICE_NAME ?? "no device"}`}
          onTouch={() => this.modal.current?.open(display)}
        />
      );
      return (
        <ColumnRow
          key={ID}
          cells={[DEVICE_NAME || "-", ENABLED, dayjs(DATE_UPDATED).format("MM/DD/YY h:mma"), edit]}
          lastWidth={PENCILS}
        />
      );
    });
  }
}

const PENCILS = 60;

const styles = StyleSheet.create({
  make: { marginTop: SPACE.XXL },
});

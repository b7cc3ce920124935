import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { notAnswered } from "@/devices/settings/failures";
import type { Dashboard } from "@/records/menu";
import { confirmAlert } from "@/store/confirmAlert";
import { type Connected, setupReduxConnection } from "@/store/setupReduxConnection";
import { MarlButton } from "@/ui/buttons/MarlButton";
import type { Sheet } from "@/ui/dialogs/Sheet";
import { SheetColumn } from "@/ui/dialogs/SheetColumn";
import { Submission } from "@/ui/dialogs/Submission";
import { ModalText } from "@/ui/fields/ModalText";
import { tellError } from "@/ui/settings/tellError";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { DashboardSheet } from "./DashboardSheet";

interface State {
  /** Null: a new one is being made. */
  item: Dashboard | null;
  name: string | null;
  type: number;
  icon: string | null;
}

/** Makes, renames or deletes a dashboard. */
class DashboardModalV2 extends Component<Connected, State> {
  private readonly sheet = createRef<Sheet>();
  private readonly saving = new Submission(this);
  private readonly deleting = new Submission(this);

  override state: State = { item: null, name: null, type: 0, icon: null };

  open = (item: Dashboard | null = null) => {
    this.saving.abandon();
    this.deleting.abandon();
    this.setState({ item, name: item?.NAME ?? null, type: item?.TYPE ?? 0, icon: item?.ICON ?? null });
    this.sheet.current?.open();
  };

  private readonly close = () => this.sheet.current?.close();

  private readonly save = () => {
    const { item, name, type, icon } = this.state;
    if (this.deleting.isBusy || this.missing) return;
    const { changeDashboard, createDashboard } = this.props.actions;
    const fields = { NAME: name!, TYPE: type, ICON: icon };
    this.saving.run({
      send: () => (item ? changeDashboard({ ID: item.ID, ...fields }) : createDashboard(fields)),
      done: this.close,
      failed: tellError,
      unanswered: item ? undefined : notAnswered("the dashboard"),
    });
  };

  private readonly remove = async () => {
    const { item } = this.state;
    if (!item || this.saving.isBusy || this.deleting.isBusy) return;
    const isSure = await confirmAlert("Delete Dashboard", "Are you sure you want to delete this dashboard?").catch(
      () => false,
    );
    if (isSure)
      this.deleting.run({ send: () => this.props.actions.deleteDashboard(item), done: this.close, failed: tellError });
  };

  /** What the main button asks for while it can't save. */
  private get missing(): string | null {
    const { name, type, icon } = this.state;
    if (!name?.trim()) return "Input Name";
    return type === 1 && icon === null ? "Input Icon" : null;
  }

  override render() {
    const { item, name } = this.state;
    const title = item ? "Edit Dashboard" : "Create Dashboard";
    const { DELETE, DISABLED, DEFAULT } = MarlButton.TYPES;
    return (
      <DashboardSheet ref={this.sheet} height={525} label={title}>
        {() => (
          <SheetColumn px={20} pt={SPACE.XXL}>
            <View style={styles.header}>
              <TaveText role="heading" style={styles.title}>
                {title}
              </TaveText>
              {item && (
                <MarlButton type={DELETE} loading={this.deleting.isBusy} onPress={this.remove}>
                  Delete
                </MarlButton>
              )}
              <MarlButton type={this.missing ? DISABLED : DEFAULT} loading={this.saving.isBusy} onPress={this.save}>
                {this.missing ?? (item ? "Save" : "Create Dashboard")}
              </MarlButton>
            </View>
            <ModalText
              label="Dashboard Name"
              placeholder="Custom Dashboard"
              autoCapitalize="words"
              value={name ?? ""}
              onChangeText={(text) => this.setState({ name: text })}
            />
          </SheetColumn>
        )}
      </DashboardSheet>
    );
  }
}

const styles = StyleSheet.create({
  header: { flexDirection: "row", alignItems: "center", gap: SPACE.M },
  title: { flex: 1, fontSize: 32 },
});

export default setupReduxConnection([])(DashboardModalV2);

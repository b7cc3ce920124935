/*
 * Edits one customer display in a modal: creates it, saves its host and whether it is enabled,
 * deletes it, or turns this tablet into it. `open` copies the display into the state as a draft,
 * and nothing is sent until a button is pressed. Each request goes through `run`, which lets one
 * happen at a time, reports failures and asks the owner to reload after them. On success the
 * owner's list is updated through the callbacks in the props, then the modal closes or the display
 * is launched.
 */
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { displays } from "@/backoffice/displays";
import { notAnswered } from "@/devices/settings/failures";
import type { FrontDisplay } from "@/records/shop";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { FullModal } from "@/ui/dialogs/FullModal";
import { SheetColumn } from "@/ui/dialogs/SheetColumn";
import { type Message, Submission } from "@/ui/dialogs/Submission";
import { toChoices } from "@/ui/fields/choices";
import { Dropdown } from "@/ui/fields/Dropdown";
import { SettingsItem } from "@/ui/settings/SettingsItem";
import { tellError } from "@/ui/settings/tellError";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { numberToBoolean } from "@/values/flags";
import { ignore } from "@/values/ignore";
import { mayLeaveRegister, UNTIL_REGISTER } from "../mayLeaveRegister";

const pick = ({ shop }: RootState) => ({ devices: shop.devices, ownID: shop.device?.ID });

/**
 * The callbacks keep the owner's list in step without a full reload. They are called only after a
 * request has succeeded; `reload` is for when the outcome isn't known.
 */
interface Props extends ReturnType<typeof pick>, WithActions {
  addState: (display: FrontDisplay) => void;
  updateState: (id: number, display: FrontDisplay) => void;
  updateDelete: (id: number) => void;
  reload: () => void;
}

interface State {
  /** Null: a new one is being made. */
  display: FrontDisplay | null;
  /** The host's `ID`. */
  device: number | null;
  /**
   * Kept in the form in which `displays.change` takes it, so the draft can be sent as it is.
   */
  enabled: "1" | "0";
  isLaunching: boolean;
}

/** Makes, changes or deletes a customer display, or turns this tablet into it. */
class DisplayModal extends Component<Props, State> {
  /**
   * The modal is opened and closed through this ref, not by state, so `open` has to be called on a
   * mounted component.
   */
  private readonly modal = createRef<FullModal>();
  private readonly work = new Submission(this);
  /** The button whose work it is. */
  private pressed: "save" | "delete" | "enter" = "save";

  override state: State = { display: null, device: null, enabled: "1", isLaunching: false };

  /**
   * Without an argument the draft is a new display, enabled and with no host. `??` matters here:
   * an `ENABLED` of 0 stays 0 and gives "0", while `||` would turn it into 1. Earlier work is
   * abandoned before the draft is replaced, so that its outcome isn't applied to another display.
   */
  open = (display: FrontDisplay | null = null) => {
    const enabled = numberToBoolean(display?.ENABLED ?? 1) ? "1" : "0";
    this.work.abandon();
    this.setState({ display, device: display?.DEVICE_ID ?? null, enabled });
    this.modal.current?.open();
  };

  /**
   * Only the host is sent, as the switch for enabling isn't shown until a display exists.
   * `addState` runs inside the work, so a failed request adds nothing to the list.
   */
  createDisplay = () =>
    this.run("save", async () => this.props.addState(await displays.create(this.state.device)), {
      unanswered: notAnswered("the display"),
    });

  saveDisplay = () => this.run("save", () => this.change(this.state.enabled));

  deleteDisplay = () =>
    this.run("delete", async () => {
      // The assertion holds because the delete button is drawn only for a display with a host. The
      // ID is taken before the wait: by the time the answer comes, the modal may have been opened
      // for another one.
      const { ID } = this.state.display!;
      await displays.remove(ID);
      this.props.updateDelete(ID);
    });

  /**
   * Busy is tested before the question and again in `run`, since other work may have begun while
   * the question was open. The chosen host is saved along with "1", so entering enables the
   * display whatever the switch says.
   */
  enterDisplay = async () => {
    if (this.isBusy || !(await mayLeaveRegister(UNTIL_REGISTER))) return;
    await this.run("enter", () => this.change("1"), { done: () => this.launchDisplay() });
  };

  /**
   * Takes the display in the state unless it is given one, and does nothing for a new one that
   * hasn't been made yet.
   */
  launchDisplay = async (display = this.state.display) => {
    if (!display) return;
    // Held over the whole call so that `isBusy` blocks the other buttons. As a rejection is
    // ignored, the line that lifts it is reached either way.
    this.setState({ isLaunching: true });
    await this.props.actions.becomeDisplay(display).catch(ignore); // it could not be stored: the user has been told
    this.setState({ isLaunching: false });
  };

  /**
   * Sends the host and the enabled flag together, so any save also stores a host changed in the
   * dropdown. The list receives the record from the answer, not the draft.
   */
  private async change(ENABLED: State["enabled"]) {
    const changed = await displays.change(this.state.display!.ID, { DEVICE_ID: this.state.device, ENABLED });
    this.props.updateState(changed.ID, changed);
  }

  private get isBusy() {
    return this.work.isBusy || this.state.isLaunching;
  }

  /**
   * `more` is spread last, so a `done` in it replaces closing the modal: that is how entering goes
   * on to the launch instead.
   */
  private async run(
    button: typeof this.pressed,
    send: () => Promise<void>,
    more: { done?: () => unknown; unanswered?: Message } = {},
  ) {
    if (this.isBusy) return;
    // Set after the busy check and before the work starts. A refused press must not move the
    // spinner to its own button, and the first render of the work must already find the right one.
    this.pressed = button;
    const isDone = await this.work.run({ send, done: this.close, failed: tellError, ...more });
    if (!isDone) this.props.reload(); // it may have been done, or another device has deleted the display
  }

  private readonly close = () => this.modal.current?.close();

  override render() {
    const { display } = this.state;
    // `!= null` covers a missing display as well as one without a host. In both cases `remove` is
    // false, which React draws as nothing.
    const remove = display?.DEVICE_ID != null && (
      <TaveButton
        remove
        loading={this.isBusy && this.pressed === "delete"}
        containerStyle={styles.remove}
        onPress={this.deleteDisplay}
      >
        Delete
      </TaveButton>
    );
    return (
      <FullModal
        ref={this.modal}
        title="Front Facing Display Settings"
        extraButtons={<View>{remove}</View>} // also without it the header is the compact one, which has room for the title
        onPress={display ? this.saveDisplay : this.createDisplay}
        onClose={() => this.work.abandon()} // whoever has left may be selling when the answer comes: no restart then
      >
        {() => this.renderForm()}
      </FullModal>
    );
  }

  private renderForm() {
    const { display, device, enabled } = this.state;
    // Compared with the draft, so the button follows the dropdown before anything is saved. With
    // no host chosen and no own device known, null and undefined are strictly unequal and this is
    // false.
    const isOwnHost = device === this.props.ownID;
    return (
      <SheetColumn pt={SPACE.XXL}>
        <View style={styles.host}>
          <TaveText style={styles.label}>Host Device</TaveText>
          <Dropdown
            placeholder="Host Device"
            items={toChoices(this.props.devices)}
            value={device}
            onChange={(chosen) => this.setState({ device: chosen })}
            style={styles.devices}
          />
        </View>
        {display && (
          <>
            <SettingsItem
              text="Display is Enabled"
              description="If enabled the display will be active. Disable to turn off display."
              value={enabled === "1"}
              onPress={(isOn) => this.setState({ enabled: isOn ? "1" : "0" })}
            />
            <TaveButton
              disabled={isOwnHost}
              loading={this.isBusy && this.pressed === "enter"}
              onPress={this.enterDisplay}
            >
              {isOwnHost
                ? "Cannot Enter Front Facing Mode if Host Device is this Device"
                : "Enter into Front Facing Mode"}
            </TaveButton>
          </>
        )}
      </SheetColumn>
    );
  }
}

const styles = StyleSheet.create({
  remove: { marginRight: SPACE.L },
  host: { flexDirection: "row", alignItems: "center", marginBottom: SPACE.XXL },
  label: { flex: 1, fontSize: 18, fontWeight: "400" },
  devices: { flex: 2 },
});

export default setupReduxConnection(pick)(DisplayModal);

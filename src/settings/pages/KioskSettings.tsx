/*
 * Prepares a device to run as a kiosk and switches it over. Typed digits stay in component state
 * until the field is submitted or the kiosk is entered, whereas the other two settings are handled
 * by their own controls. Entering runs in a fixed order: wait for pending saves, check the ticket
 * type, ask whether the register may be left, store a changed PIN, then start the kiosk. A step
 * that fails ends the attempt.
 */
import { Component } from "react";
import { systemAlert } from "@/platform/alert";
import { locationSetting, settingText } from "@/records/settings";
import { getStore } from "@/running";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Submission } from "@/ui/dialogs/Submission";
import { toChoices } from "@/ui/fields/choices";
import { SettingsChoice } from "@/ui/settings/SettingsChoice";
import { SettingsGroup } from "@/ui/settings/SettingsGroup";
import { SettingsInput } from "@/ui/settings/SettingsInput";
import { SettingsItem } from "@/ui/settings/SettingsItem";
import { SettingsSection } from "@/ui/settings/SettingsSection";
import { tellError } from "@/ui/settings/tellError";
import { ignore } from "@/values/ignore";
import { mayLeaveRegister, UNTIL_REGISTER } from "../mayLeaveRegister";

/**
 * Just the text "0" counts as switched off; with any other value the button for entering stays
 * enabled.
 */
const pick = ({ shop, menu }: RootState) => ({
  isSwitchedOff: locationSetting(shop.settings, "KIOSK_ENABLED") === "0",
  storedPin: settingText(shop.deviceSettings.KIOSK_PIN),
  orderTypes: menu.orderTypes,
});

/** Staff leave a kiosk through its field for a phone number, which takes no more than this. */
const toPin = (text: string) => text.replace(/\D/g, "").slice(0, 10);

class KioskSettings extends Component<ReturnType<typeof pick> & WithActions, { pin: string }> {
  /**
   * Runs the work of entering and supplies the busy state that the button shows.
   */
  private readonly entering = new Submission(this);
  /**
   * A plain field rather than state, because nothing rendered depends on it: it is there for the
   * code that resumes after an await.
   */
  private isLeft = false;

  /**
   * The stored PIN is copied once, when the component is created, so a later change in the props
   * doesn't overwrite what is being typed. It goes through the same mask as the input: "12-34"
   * becomes "1234".
   */
  override state = { pin: toPin(this.props.storedPin) };

  override componentWillUnmount() {
    this.isLeft = true;
  }

  /** Resolves with whether it is stored. */
  private readonly savePin = () =>
    this.props.actions.saveSettings("device", { KIOSK_PIN: this.state.pin }).then(() => true, tellError);

  private readonly enter = () =>
    this.entering.during(async () => {
      // Whoever has left the page meanwhile may be selling by now.
      if ((await this.prepare()) && !this.isLeft) await this.props.actions.enterKiosk().catch(ignore);
    });

  /**
   * Resolves with a truthy value when the kiosk may be entered. The PIN comes last so that an
   * attempt stopped by a missing ticket type or a refusal to leave the register doesn't store it.
   */
  private async prepare() {
    await this.props.actions.untilSettingsSaved(); // the order type may have been chosen just now
    const { KIOSK_TICKET_TYPE, KIOSK_PIN } = getStore()!.getState().shop.deviceSettings; // the props follow later
    if (!settingText(KIOSK_TICKET_TYPE))
      return systemAlert("Ticket Type Invalid", "Please enter a ticket type for kiosk orders");
    if (!(await mayLeaveRegister(UNTIL_REGISTER))) return false;
    // An unchanged PIN needs no save. The typed one is compared with the stored text as it stands,
    // so a stored "12-34" differs from the masked "1234" and is saved again.
    return this.state.pin === settingText(KIOSK_PIN) || this.savePin();
  }

  override render() {
    const { orderTypes, isSwitchedOff } = this.props;
    return (
      <SettingsGroup label="Kiosk" description="Setup the device as a kiosk.">
        <SettingsSection title="GLOBAL OPTIONS">
          <SettingsItem
            iKey="KIOSK_ENABLED"
            text="Enable Kiosk"
            description="When disabled, kiosk specific features will be unavailable"
          />
          <SettingsChoice
            device
            iKey="KIOSK_TICKET_TYPE"
            label="Kiosk Order Ticket Type"
            choices={toChoices(orderTypes)}
          />
          <SettingsInput
            label="Kiosk Exit Pin"
            secureTextEntry
            keyboardType="number-pad"
            mask={toPin}
            value={this.state.pin}
            onChangeText={(pin) => this.setState({ pin })}
            onSubmitEditing={this.savePin}
          />
          <TaveButton loading={this.entering.isBusy} disabled={isSwitchedOff} onPress={this.enter}>
            Enter Kiosk Mode
          </TaveButton>
        </SettingsSection>
      </SettingsGroup>
    );
  }
}

/**
 * The class itself isn't exported: it relies on the connection for the props from `pick` and for
 * `actions`.
 */
export default setupReduxConnection(pick)(KioskSettings);

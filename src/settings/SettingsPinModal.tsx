import { Component, createRef } from "react";
import { systemAlert } from "@/platform/alert";
import { settingText } from "@/records/settings";
import { watchCashier } from "@/store/pinProtect";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { PinPrompt } from "@/ui/dialogs/PinPrompt";

const pick = ({ shop }: RootState) => ({
  settingsPin: settingText(shop.settings.SETTINGS_PIN),
  printersPin: settingText(shop.settings.PRINTERS_PIN),
});

interface Props extends ReturnType<typeof pick>, WithActions {
  /** Guards the printers' pages instead of the whole screen. */
  printers?: boolean;
  /** The screen's, to leave it by. */
  navigation?: { navigate(screen: "Register"): void };
  onSuccess?: () => void;
}

/** The page that shows in place of a printers' page whose PIN wasn't given. */
const REGISTER_LAYOUTS = 3;

/** Asks for the PIN of the settings, once. Whoever doesn't give it is sent away. */
class SettingsPinModal extends Component<Props> {
  private readonly prompt = createRef<PinPrompt>();
  private valid = false;
  private isSameCashier = () => true;

  open = () => {
    this.valid = false;
    this.isSameCashier = watchCashier();
    this.prompt.current?.open();
  };

  submit = (pin: string) => {
    const { printers, printersPin, settingsPin, onSuccess } = this.props;
    this.valid = pin === (printers ? printersPin : settingsPin);
    this.prompt.current?.close();
    if (this.valid) onSuccess?.();
  };

  private readonly sendAway = () => {
    if (this.valid) return;
    const { printers, navigation, actions } = this.props;
    if (printers) actions.updateSlice({ settings: { selected: REGISTER_LAYOUTS } });
    else navigation?.navigate("Register");
    if (!this.isSameCashier()) return; // the lock has closed it
    const text = printers ? "Pin to access printer settings is invalid" : "Pin to access settings tab is invalid";
    setTimeout(() => systemAlert("Pin Invalid", text), 250);
  };

  override render() {
    return (
      <PinPrompt
        ref={this.prompt}
        title="Input Settings Pin"
        label="Settings Pin"
        placeholder={this.props.printers ? "Click here to input printers pin" : "Click here to input settings pin"}
        onSubmit={this.submit}
        onClosed={this.sendAway}
      />
    );
  }
}

export default setupReduxConnection(pick)(SettingsPinModal);

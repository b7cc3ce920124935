import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { systemAlert } from "@/platform/alert";
import { settingText } from "@/records/settings";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { TabModal } from "@/ui/dialogs/TabModal";
import { focusSoon } from "@/ui/fields/focusSoon";
import { ModalText } from "@/ui/fields/ModalText";
import { SPACE } from "@/ui/sizes";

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
class SettingsPinModal extends Component<Props, { pin: string }> {
  private readonly modal = createRef<TabModal>();
  private readonly field = createRef<ModalText>();
  private valid = false;

  override state = { pin: "" };

  open = () => {
    this.valid = false;
    this.setState({ pin: "" });
    this.modal.current?.open();
    focusSoon(this.field, 100);
  };

  submit = () => {
    const { printers, printersPin, settingsPin, onSuccess } = this.props;
    this.valid = this.state.pin === (printers ? printersPin : settingsPin);
    this.modal.current?.close();
    if (this.valid) onSuccess?.();
  };

  private readonly sendAway = () => {
    if (this.valid) return;
    const { printers, navigation, actions } = this.props;
    if (printers) actions.updateSlice({ settings: { selected: REGISTER_LAYOUTS } });
    else navigation?.navigate("Register");
    const text = printers ? "Pin to access printer settings is invalid" : "Pin to access settings tab is invalid";
    setTimeout(() => systemAlert("Pin Invalid", text), 250);
  };

  override render() {
    return (
      <TabModal ref={this.modal} tabs={tabs} height={300} onClosed={this.sendAway}>
        <View style={styles.form}>
          <ModalText
            ref={this.field}
            label="Settings Pin"
            placeholder={this.props.printers ? "Click here to input printers pin" : "Click here to input settings pin"}
            secureTextEntry
            autoComplete="off"
            keyboardType="number-pad"
            value={this.state.pin}
            onChangeText={(pin) => this.setState({ pin })}
            onSubmitEditing={this.submit}
            containerStyle={styles.field}
            labelStyle={styles.label}
            textInputStyle={styles.box}
          />
          <TaveButton onPress={this.submit}>Submit</TaveButton>
        </View>
      </TabModal>
    );
  }
}

const tabs = [{ label: "Input Settings Pin", value: 0 }];

const styles = StyleSheet.create({
  form: { gap: SPACE.L, paddingHorizontal: SPACE.XXL },
  field: { marginTop: 0 },
  label: { fontSize: 18 },
  box: { marginTop: SPACE.S },
});

export default setupReduxConnection(pick)(SettingsPinModal);

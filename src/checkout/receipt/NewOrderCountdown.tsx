import { Component } from "react";
import { type DeviceSettings, deviceSetting } from "@/records/settings";
import { onSignOfLife } from "@/store/signsOfLife";
import { topSheet } from "@/ui/dialogs/openSheets";
import { NewOrderButton } from "../CheckoutStep";

interface Props {
  settings: DeviceSettings;
  onPress: () => void;
  /** Only where the device wants that. */
  onTimeUp: () => void;
}

/** "New Order", with the seconds until the finished sale is left while nobody touches or types anything. */
export class NewOrderCountdown extends Component<Props, { seconds: number | null }> {
  override state = { seconds: getPatience(this.props.settings) };
  private timer?: ReturnType<typeof setInterval>;
  private stopListening?: () => void;

  override componentDidMount() {
    if (this.state.seconds === null) return;
    this.timer = setInterval(this.tick, 1000);
    this.stopListening = onSignOfLife(() => this.setState({ seconds: getPatience(this.props.settings) }));
  }

  override componentWillUnmount() {
    clearInterval(this.timer);
    this.stopListening?.();
  }

  private readonly tick = () => {
    const { seconds } = this.state;
    if (topSheet()) return; // a customer may be signing up
    if (seconds === 1) this.props.onTimeUp();
    else if (seconds !== null) this.setState({ seconds: seconds - 1 });
  };

  override render() {
    const { seconds } = this.state;
    return (
      <NewOrderButton onPress={this.props.onPress}>
        {seconds === null ? "New Order" : `New Order (${seconds})`}
      </NewOrderButton>
    );
  }
}

/** In seconds; null when the screen waits for as long as it takes. */
function getPatience(settings: DeviceSettings): number | null {
  if (deviceSetting(settings, "REGISTER_RECEIPT_TIMEOUT") !== "1") return null;
  const seconds = Number.parseInt(deviceSetting(settings, "REGISTER_RECEIPT_TIMEOUT_SECONDS"), 10);
  if (Number.isNaN(seconds)) return 30;
  return seconds > 0 ? seconds : null;
}

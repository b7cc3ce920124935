import { Component } from "react";
import { StyleSheet, View } from "react-native";
import { WarningPicture } from "@/checkout/WarningPicture";
import type { KioskOutcome } from "@/store/actions/kiosk/kioskTicket";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import { SPACE } from "@/ui/sizes";
import { asyncDelay } from "@/values/wait";
import { column, Header, LargeButton, Panel, Subtitle, Title } from "../parts";
import { type KioskProps, showOutcome } from "../stack";

/** How long the kiosk waits until it tries again by itself. */
const PAUSE_MS = 5000;

/** The order is paid, but its ticket has failed, or nobody knows. It is sent again as it was, or given up. */
class UnconfirmedOrder extends Component<KioskProps> {
  /** Not in the state, which changes too late for the second of two quick taps. */
  private isBusy = false;
  private timer?: ReturnType<typeof setInterval>;

  override componentDidMount() {
    this.timer = setInterval(() => this.run(() => this.props.actions.retryKioskTicket(true)), PAUSE_MS);
  }

  override componentWillUnmount() {
    clearInterval(this.timer);
  }

  private async run(work: () => Promise<KioskOutcome>) {
    if (this.isBusy) return;
    const start = Date.now();
    this.setBusy(true);
    const outcome = await work();
    if (outcome !== "unconfirmed") return showOutcome(this.props.navigation, outcome);
    await asyncDelay(start);
    this.setBusy(false);
  }

  private setBusy(isBusy: boolean) {
    this.isBusy = isBusy;
    this.forceUpdate();
  }

  override render() {
    const { retryKioskTicket, withdrawKioskTicket } = this.props.actions;
    return (
      <Panel>
        <Header isBackDisabled={this.isBusy} onBack={() => this.run(withdrawKioskTicket)} />
        <View style={styles.page}>
          <View style={styles.picture}>
            <WarningPicture />
          </View>
          <Title>Processing Error</Title>
          <Subtitle>Order not complete. Ask for shop assistance to complete.</Subtitle>
          <Subtitle>You have paid, and will not pay twice: we keep trying.</Subtitle>
          <LargeButton
            loading={this.isBusy}
            onPress={() => this.run(() => retryKioskTicket())}
            containerStyle={styles.button}
          >
            Try Again
          </LargeButton>
        </View>
      </Panel>
    );
  }
}

const styles = StyleSheet.create({
  page: { ...column(720), flex: 1, justifyContent: "center", gap: SPACE.S, paddingBottom: 96 },
  picture: { alignSelf: "center", marginBottom: SPACE.XXL },
  button: { marginTop: SPACE.XXL },
});

export default setupReduxConnection(["kiosk"])(UnconfirmedOrder);

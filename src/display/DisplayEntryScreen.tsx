import { Component, type ComponentRef, createRef } from "react";
import { StyleSheet } from "react-native";
import PinProtectModal from "@/access/PinProtectModal";
import { getStore } from "@/running";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { ignore } from "@/values/ignore";
import { CornerLink, Page, texts, Waiting } from "./parts";
import { type SaleProps, withSale } from "./sale";

const PING_MS = 15_000;

/** Calls the register until that says what it is doing. */
class DisplayEntryScreen extends Component<SaleProps> {
  private readonly pin = createRef<ComponentRef<typeof PinProtectModal>>();

  override componentDidMount() {
    this.props.actions.confirmDisplay("ping", "pong");
  }

  /** A customer stands in front of it. A tablet that knows nobody has no PIN that could open it. */
  private readonly exit = async () => {
    this.props.actions.updateEmployee(null); // who has set it up would still be named
    const { employees } = getStore()!.getState().management;
    const isStaff = employees.length === 0 || (await this.pin.current!.open().catch(() => null));
    if (!isStaff) return;
    this.props.actions.leaveDisplay().catch(ignore); // it could not be saved: the user has been told
  };

  override render() {
    return (
      <Page style={styles.page}>
        <CornerLink onPress={this.exit}>Exit</CornerLink>
        <TaveText style={[texts.label, styles.label]}>Connecting to Point of Sale</TaveText>
        <TaveText style={[texts.title, styles.title]}>Loading Display</TaveText>
        <Waiting period={PING_MS} />
        <PinProtectModal ref={this.pin} isReturnEmployee isForceStay={false} />
      </Page>
    );
  }
}

const styles = StyleSheet.create({
  page: { alignItems: "center", justifyContent: "center" },
  label: { letterSpacing: 0 },
  title: { marginTop: SPACE.S, marginBottom: 48 },
});

export default withSale(DisplayEntryScreen);

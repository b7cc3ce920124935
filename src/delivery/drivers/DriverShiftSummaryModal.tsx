/*
 * Shows what a driver who stops driving has to pay back, and settles it once that is confirmed.
 * `open` puts the PIN and the bank into state, and the card in the dialog reports the orders it
 * has loaded, which enables the button. `apply` then asks for a manager, and for a drawer where
 * banking is on, before it submits the removal and has the orders taken back. The display and the
 * submission both read the state that `open` sets, so nothing can be settled before it was called.
 */
import { Component, createRef } from "react";
import { ScrollView, StyleSheet } from "react-native";
import { removeDriver } from "@/backoffice/delivery";
import { CashDrawerSelector } from "@/orders/refunds/CashDrawerSelector";
import type { DriverBank } from "@/records/delivery";
import type { DriverBankOrder } from "@/records/staff";
import { CashEmployeeCard } from "@/staff/cash/CashEmployeeCard";
import { driverSums } from "@/staff/cash/cashFigures";
import { ManagerModal } from "@/staff/clock/ManagerModal";
import { COLORS } from "@/ui/colors";
import { FullModal } from "@/ui/dialogs/FullModal";
import { Submission } from "@/ui/dialogs/Submission";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";
import { messageOf } from "../messages";

interface Props {
  /**
   * Where true, a cash drawer has to be chosen too, and its ID goes along with the removal.
   */
  isBanking: boolean;
  /**
   * Awaited within the same submission, after the back office has accepted the removal.
   */
  takeBackOrders: (pin: string) => Promise<void>;
  onSuccess: () => void;
}

interface State {
  pin: string;
  /**
   * Null until the first `open`. Until then the dialog has no content and its button no text.
   */
  drawer: DriverBank | null;
  /** The driver's orders as the card shows them; null until it has them. */
  loaded: DriverBankOrder[] | null;
}

/** Settles the bank of a driver who stops driving. */
export class DriverShiftSummaryModal extends Component<Props, State> {
  private readonly dialog = createRef<FullModal>();
  private readonly manager = createRef<ManagerModal>();
  private readonly drawers = createRef<CashDrawerSelector>();
  private readonly settling = new Submission();

  override state: State = { pin: "", drawer: null, loaded: null };

  open = (pin: string, drawer: DriverBank) => {
    this.settling.abandon();
    // `loaded` goes back to null, so the button is disabled again until the card has reported the
    // orders of this driver.
    this.setState({ pin, drawer, loaded: null });
    this.dialog.current?.open();
  };

  apply = async () => {
    const { pin, drawer } = this.state;
    if (!drawer) return;
    // Stays undefined without banking, so that the removal then names no drawer.
    let DRAWER_ID: number | undefined;
    try {
      // The manager is asked before the drawer, and both before the submission starts: whoever
      // gives up in either dialog has sent nothing yet.
      await this.manager.current?.open();
      if (this.props.isBanking) DRAWER_ID = await this.drawers.current?.open(true);
    } catch {
      return; // given up, or refused, which has been said
    }
    await this.settling.run({
      send: async () => {
        // The amount comes from the bank alone, just as on the button, so what is sent is what was
        // shown there. The removal goes first: if it is refused, `takeBackOrders` is never reached
        // and the driver keeps the orders.
        await removeDriver({ PIN: pin, AMOUNT: driverSums(drawer).payBack, DRAWER_ID });
        await this.props.takeBackOrders(pin);
      },
      done: () => {
        this.dialog.current?.close();
        this.props.onSuccess();
      },
      failed: (failure) => ["Error", `${messageOf(failure)} Please go back and remove the driver again.`],
      unanswered: ["No Answer", "The pay-back may have been recorded. It has, if the driver is no longer listed."],
    });
  };

  override render() {
    const { drawer, loaded } = this.state;
    return (
      <>
        <FullModal
          ref={this.dialog}
          title="Shift Summary"
          buttonText={drawer ? `Pay Back $${toDollars(driverSums(drawer).payBack)}` : ""}
          buttonDisabled={!loaded}
          onPress={this.apply}
        >
          {() => drawer && this.renderBank(drawer)}
        </FullModal>
        <ManagerModal ref={this.manager} />
        <CashDrawerSelector ref={this.drawers} />
      </>
    );
  }

  private renderBank(drawer: DriverBank) {
    // The loaded orders take the place of the bank's own, with an empty list until they are there.
    // With 1200 cents at the doors and 5000 to pay back, the line below names 12.00 and, in all,
    // 62.00.
    const { atDoors, payBack } = driverSums({ ...drawer, ORDERS: this.state.loaded ?? [] });
    return (
      <>
        <UntilLock end={() => this.dialog.current?.close()} />
        <ScrollView contentContainerStyle={styles.card}>
          <CashEmployeeCard drawer={drawer} onLoad={(loaded) => this.setState({ loaded })} />
        </ScrollView>
        {atDoors > 0 && (
          <TaveText style={styles.collect}>
            {`Also collect ${toDollars(atDoors, true)} paid at the door: ${toDollars(atDoors + payBack, true)} in all.`}
          </TaveText>
        )}
      </>
    );
  }
}

const styles = StyleSheet.create({
  card: { paddingHorizontal: 48, paddingBottom: SPACE.XL },
  collect: { padding: SPACE.XL, borderTopWidth: 1, borderColor: COLORS.BORDER, textAlign: "center" },
});

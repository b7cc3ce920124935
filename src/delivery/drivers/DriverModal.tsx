import { Component, createRef } from "react";
import { addDriver, removeDriver } from "@/backoffice/delivery";
import { refusalCode } from "@/backoffice/transport";
import { CashDrawerSelector } from "@/orders/refunds/CashDrawerSelector";
import { settingText } from "@/records/settings";
import { watchCashier } from "@/store/pinProtect";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { type Message, Submission } from "@/ui/dialogs/Submission";
import { bareField, SubmitForm } from "@/ui/dialogs/SubmitForm";
import { TabModal } from "@/ui/dialogs/TabModal";
import { PinField } from "@/ui/fields/PinField";
import { fetchRandomColor } from "../colors";
import { messageOf, whyNot } from "../messages";
import { DriverShiftSummaryModal } from "./DriverShiftSummaryModal";

export const ADD_DRIVER = 0;
export const REMOVE_DRIVER = 1;

const tabs = [
  { label: "Add Driver", value: ADD_DRIVER },
  { label: "Remove Driver", value: REMOVE_DRIVER },
];

const pick = ({ shop }: RootState) => ({ isBanking: settingText(shop.settings.DRIVER_BANKING) === "1" });

/** Makes an employee on shift a driver, and ends that, by their PIN. */
export class DriverModal extends Component<ReturnType<typeof pick> & WithActions, { pin: string }> {
  private readonly dialog = createRef<TabModal>();
  private readonly drawers = createRef<CashDrawerSelector>();
  private readonly summary = createRef<DriverShiftSummaryModal>();
  private readonly sending = new Submission(this);

  override state = { pin: "" };

  open = (tab: number) => {
    this.sending.abandon();
    this.setState({ pin: "" });
    this.dialog.current?.setTab(tab);
    this.dialog.current?.open();
  };

  private readonly close = () => this.dialog.current?.close();

  /** Whoever has closed it sells on: no bank may come up above the next sale. */
  private readonly giveUp = () => this.sending.abandon();

  addDriver = () => {
    const driver = { PIN: this.state.pin, COLOR: fetchRandomColor().slice(1) };
    this.sending.run({
      send: async () => addDriver({ ...driver, DRAWER_ID: await this.chooseDrawer() }),
      done: this.close,
      failed: whyNotAdded,
    });
  };

  /** Where the driver's bank comes out of, if drivers have one. */
  private async chooseDrawer(): Promise<number | undefined> {
    if (!this.props.isBanking) return undefined;
    return this.drawers.current?.open(true).catch(() => {
      throw NO_DRAWER;
    });
  }

  removeDriver = () => {
    const PIN = this.state.pin;
    const isSameCashier = watchCashier();
    this.sending.run({
      send: async () => {
        const reply = await removeDriver({ PIN });
        if (!reply?.NEEDS_CASH) await this.props.actions.takeBackOrders(PIN);
        return reply;
      },
      done: (reply) => {
        this.setState({ pin: "" });
        if (reply?.NEEDS_CASH && reply.DRAWER && isSameCashier()) this.summary.current?.open(PIN, reply.DRAWER);
        else this.close();
      },
      failed: whyNot,
    });
  };

  override render() {
    return (
      <>
        <TabModal ref={this.dialog} height={300} tabs={tabs} onClosed={this.giveUp}>
          {(tab) => this.renderForm(tab, tab === ADD_DRIVER ? this.addDriver : this.removeDriver)}
        </TabModal>
        <CashDrawerSelector ref={this.drawers} />
        <DriverShiftSummaryModal
          ref={this.summary}
          isBanking={this.props.isBanking}
          takeBackOrders={this.props.actions.takeBackOrders}
          onSuccess={this.close}
        />
      </>
    );
  }

  private renderForm(tab: number, submit: () => void) {
    return (
      <SubmitForm key={tab} label="Enter employee pin" isBusy={this.sending.isBusy} onSubmit={submit}>
        <PinField
          {...bareField}
          takesFocus
          label="Enter employee pin"
          placeholder="Ex. 12345"
          value={this.state.pin}
          onChangeText={(pin) => this.setState({ pin })}
          onSubmitEditing={submit}
        />
      </SubmitForm>
    );
  }
}

/** The question for it was closed, or could not be asked, which has been said. */
const NO_DRAWER = "NO_DRAWER";

function whyNotAdded(failure: unknown): Message | undefined {
  if (failure === NO_DRAWER) return undefined;
  return refusalCode(failure) === "TIMESHEET_INVALID"
    ? ["Time card required", "Please clock in on the time clock screen before adding yourself as a driver"]
    : ["Clock in error", messageOf(failure)];
}

export default setupReduxConnection(pick)(DriverModal);

import { createRef } from "react";
import { refusalCode } from "@/backoffice/transport";
import type { CashDrawer } from "@/records/staff";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { OwnChanges } from "@/ui/fields/OwnChanges";
import { decimalToDollars, toDollars } from "@/values/money";
import type { Alert } from "../../common/tellFailure";
import { expectedIn } from "../cashFigures";
import { CashDialog, MoneyField, startText } from "./CashDialog";
import { CountedAmount } from "./TillModal";

interface State {
  drawer: CashDrawer | null;
  /** The count was too far off: a PIN is asked, also where the location wants none. */
  needsManager: boolean;
}

export const NOT_CLOSED: Alert = ["An error occurred closing this cash drawer.", "Please try again."];
const TOO_FAR_OFF = "EMPLOYEE_NOT_ALLOWED_TO_CLOSE";

const countOf = ({ AMOUNT_CLOSE, CASH_REMAINING }: CashDrawer) => ({
  AMOUNT_CLOSE: AMOUNT_CLOSE ?? 0,
  CASH_REMAINING: CASH_REMAINING ?? 0,
});

export const withDevice = (title: string, drawer: CashDrawer | null) =>
  drawer?.DEVICE_NAME ? `${title} - ${drawer.DEVICE_NAME}` : title;

/** Closes a drawer with what was counted in it, or corrects that count. */
export class CloseModal extends CashDialog<object, State> {
  override state: State = { drawer: null, needsManager: false };

  /** Of a count that is corrected. */
  private changes = new OwnChanges({ AMOUNT_CLOSE: 0, CASH_REMAINING: 0 });

  private readonly confirm = createRef<ConfirmModal>();

  open = async (drawer: CashDrawer) => {
    if (drawer.DATE_CLOSE == null && !(await this.isComplete(drawer))) return;
    this.changes = new OwnChanges(countOf(drawer));
    this.show({ drawer, needsManager: false });
  };

  /** Asks about sales that would be missing in this drawer, and too many in the next one. */
  private async isComplete(drawer: CashDrawer): Promise<boolean> {
    const { count, total } = this.props.actions.fetchUnsentCash(drawer);
    if (count === 0) return true;
    const sales = `${count} cash ${count > 1 ? "sales" : "sale"} of ${toDollars(total, true)}`;
    const text = `This register has yet to send ${sales}. The drawer holds that money, but does not expect it: tap "Process Orders" first.`;
    return (await this.confirm.current?.open("Sales Are Missing", `${text} Close the drawer all the same?`)) ?? false;
  }

  protected override renderDialogs = () => <ConfirmModal ref={this.confirm} extraHeight={80} />;

  protected override needsPin() {
    return this.state.needsManager || super.needsPin();
  }

  private readonly submit = (values: { amount: string; cashRemaining: string }, pin: string | null) => {
    const drawer = this.state.drawer!;
    const { loadCashDrawer, closeCashDrawer, correctClosingCount } = this.props.actions;
    const AMOUNT = decimalToDollars(values.amount);
    const CASH_REMAINING = decimalToDollars(values.cashRemaining);
    const write = async () => {
      // What was sold while somebody counted is in the drawer, too. And another register's count stays.
      const now = await loadCashDrawer(drawer.ID).catch(() => drawer);
      if (drawer.AMOUNT_CLOSE != null) {
        const count = this.changes.layOver(countOf(now), { AMOUNT_CLOSE: AMOUNT, CASH_REMAINING });
        return correctClosingCount(drawer.ID, { ...count, CLOSE_EMPLOYEE_PIN: pin });
      }
      if (now.DATE_CLOSE != null) throw { success: false, error: "CASH_DRAWER_CLOSED" };
      return closeCashDrawer(drawer.ID, { AMOUNT, CASH_REMAINING, EXPECTED: expectedIn(now), EMPLOYEE_PIN: pin });
    };
    const known = { [TOO_FAR_OFF]: "The amount discrepancy is too high, please enter a valid manager PIN" };
    const askForManager = (failure: unknown) => {
      if (refusalCode(failure) === TOO_FAR_OFF && drawer === this.state.drawer) this.setState({ needsManager: true });
      throw failure;
    };
    return this.book(() => write().catch(askForManager), NOT_CLOSED, known);
  };

  protected override title = () => withDevice("Close Drawer", this.state.drawer);

  protected override renderBody() {
    const { AMOUNT_CLOSE, CASH_REMAINING } = this.state.drawer!;
    return this.renderForm({
      values: { amount: startText(AMOUNT_CLOSE), cashRemaining: startText(CASH_REMAINING) },
      required: {
        amount: "Amount is required",
        cashRemaining: "Please enter the cash that will be put back into the drawer",
      },
      renderFields: (options) => (
        <>
          <CountedAmount label="Enter Amount in Drawer" options={options} />
          <MoneyField label="Cash Remaining in Drawer (Drawer Reset)" name="cashRemaining" options={options} />
        </>
      ),
      onSubmit: this.submit,
    });
  }
}

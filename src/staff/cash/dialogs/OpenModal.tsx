/*
 * Takes a starting amount and either starts a drawer or sets the cash of the one passed to open.
 * The form's amount becomes a number in submitEvent, and book receives the write that picks
 * between the two actions.
 */
import { locationSetting } from "@/records/settings";
import type { CashDrawer } from "@/records/staff";
import { decimalToDollars, toDollars } from "@/values/money";
import { CashDialog } from "./CashDialog";
import { CountedAmount } from "./TillModal";

interface State {
  drawer: CashDrawer | null;
}

/** Opens a new drawer with its starting cash, or sets that of a drawer that is there. */
export class OpenModal extends CashDialog<object, State> {
  override state: State = { drawer: null };

  open = (drawer: CashDrawer | null = null) => this.show({ drawer });

  private readonly submitEvent = ({ amount }: { amount: string }, pin: string | null) => {
    const { drawer } = this.state;
    const { startDrawer, setStartingCash, loadCashDrawer } = this.props.actions;
    const cents = decimalToDollars(amount);
    const write = async () => {
      if (!drawer) return startDrawer(cents, pin);
      const isOpen = ({ DATE_OPEN }: CashDrawer) => DATE_OPEN != null;
      // A drawer that was shown as unopened is loaded again, and the cash is sent after that check
      // has passed. One that was already open skips it, because changing its amount is then what
      // was asked for.
      if (!isOpen(drawer)) await this.checkIsFirst(loadCashDrawer(drawer.ID), isOpen, "CASH_DRAWER_ALREADY_OPEN");
      return setStartingCash(drawer.ID, cents, pin);
    };
    return this.book(write, "An error occurred opening this cash drawer.");
  };

  protected override title = () => "Open Drawer";

  protected override renderBody() {
    // An opening amount of 0 counts as none here, so the location's default is proposed for it
    // too.
    const proposed = this.state.drawer?.AMOUNT_OPEN || locationSetting(this.props.settings, "DEFAULT_CASH_AMOUNT");
    return this.renderForm({
      values: { amount: toDollars(proposed) },
      required: { amount: "Amount is required" },
      renderFields: (options) => <CountedAmount label="Enter Amount" options={options} />,
      onSubmit: this.submitEvent,
    });
  }
}

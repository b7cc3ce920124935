/*
 * Takes the amount and notes of a recount and sends them for the drawer given to open. The form
 * starts from the closing amount, and verifyEvent builds the body and passes the write to book
 * together with messages for two error codes.
 */
import type { CashDrawer } from "@/records/staff";
import { decimalToDollars } from "@/values/money";
import { CashDialog, NotesField, startText } from "./CashDialog";
import { NOT_CLOSED, withDevice } from "./CloseModal";
import { CountedAmount } from "./TillModal";

interface State {
  drawer: CashDrawer | null;
}

/** Records a second count of a closed drawer. */
export class VerifyModal extends CashDialog<object, State> {
  override state: State = { drawer: null };

  open = (drawer: CashDrawer) => this.show({ drawer });

  private readonly verifyEvent = ({ amount, notes }: { amount: string; notes: string | null }, pin: string | null) => {
    const body = { AMOUNT_VERIFIED: decimalToDollars(amount), VERIFY_EMPLOYEE_PIN: pin, VERIFIED_NOTES: notes };
    // Open has to have been called with a drawer before this or renderBody runs, since both assert
    // that it is there.
    const drawer = this.state.drawer!;
    const { loadCashDrawer, verifyDrawer } = this.props.actions;
    const write = async () => {
      const isVerified = ({ DATE_VERIFIED }: CashDrawer) => DATE_VERIFIED != null;
      // A drawer not yet verified when shown is loaded again before the write, in case another
      // count came first. The code given here must match the key in the messages below, or its
      // text would not be found.
      if (!isVerified(drawer)) await this.checkIsFirst(loadCashDrawer(drawer.ID), isVerified, "DRAWER_VERIFIED");
      return verifyDrawer(drawer.ID, body);
    };
    return this.book(write, NOT_CLOSED, {
      EMPLOYEE_NOT_ALLOWED_TO_VERIFY: "Employee not allowed to verify",
      DRAWER_VERIFIED: "This drawer has been verified already.",
    });
  };

  protected override title = () => withDevice("Verify Drawer", this.state.drawer);

  protected override renderBody() {
    return this.renderForm({
      values: { amount: startText(this.state.drawer!.AMOUNT_CLOSE), notes: null as string | null },
      required: { amount: "Amount is required" },
      renderFields: (options) => (
        <>
          <CountedAmount label="Enter Amount in Drawer" options={options} />
          <NotesField options={options} />
        </>
      ),
      onSubmit: this.verifyEvent,
    });
  }
}

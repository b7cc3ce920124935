// The dialogs of a store bank's own life: it is opened, closed, and its deposit is recorded.
import { View } from "react-native";
import { fetchBankTemplates } from "@/backoffice/cash";
import type { StoreBank } from "@/records/staff";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Dropdown } from "@/ui/fields/Dropdown";
import { FormError } from "@/ui/fields/FormError";
import { Loading, NotLoaded } from "@/ui/lists/Loading";
import { decimalToDollars } from "@/values/money";
import { CashDialog, MoneyField } from "../cash/dialogs/CashDialog";
import { tell } from "../common/tellFailure";

/**
 * `template` is null until one is chosen. `error` is the message under the dropdown, and choosing
 * a template clears it.
 */
interface OpenState {
  template: number | null;
  error: string | null;
}

/**
 * Told in two cases: when the templates can't be loaded, and when the bank can't be created from
 * one.
 */
const NOT_CREATED = "Error Creating Bank";

export class OpenBankModal extends CashDialog<object, OpenState> {
  /**
   * The failure is thrown again after it has been told. Without that, the `catch` would turn it
   * into a success with the value undefined, and `Loading` would not learn that the request
   * failed.
   */
  private readonly templates = new Loading(this, () =>
    fetchBankTemplates().catch((failure) => {
      tell(NOT_CREATED);
      throw failure;
    }),
  );

  override state: OpenState = { template: null, error: null };

  /**
   * Asks for the templates at each opening, not when the dialog is mounted.
   */
  open = () => {
    this.templates.load();
    this.show({ error: null });
  };

  private readonly createBank = () => {
    const { template } = this.state;
    // Ends here with the message and sends nothing. Only null counts as no choice.
    if (template === null) return this.setState({ error: "Please select a template" });
    this.book(() => this.props.actions.startBank(template), NOT_CREATED, {
      EXISTING_DRAWER:
        "One or more drawers in this store bank template are already open. Please close them before continuing.",
    });
  };

  protected override title = () => "Open Bank";

  protected override renderBody() {
    const { value: templates } = this.templates;
    // Takes the place of the dropdown and the button while there are no templates. Its way back
    // closes the dialog.
    if (!templates) return <NotLoaded loading={this.templates} what="The templates" onBack={this.close} />;
    return (
      <>
        <View>
          <Dropdown
            placeholder="Select Template"
            items={templates.map(({ ID, NAME }) => ({ value: ID, label: NAME }))}
            value={this.state.template}
            onChange={(template) => this.setState({ template, error: null })}
          />
          <FormError error={this.state.error} />
        </View>
        <TaveButton loading={this.sending.isBusy} onPress={this.createBank}>
          Create Bank
        </TaveButton>
      </>
    );
  }
}

/**
 * There is nothing to fill in: the dialog is a confirmation, and its one button sends the `ID` of
 * the bank in `item`.
 */
export class CloseBankModal extends CashDialog<{ item: StoreBank }> {
  open = () => this.show({});

  private readonly closeBank = () =>
    this.book(() => this.props.actions.closeStoreBank(this.props.item.ID), "Error closing bank.");

  protected override title = () => "Close Bank";

  protected override renderBody() {
    return (
      <TaveButton loading={this.sending.isBusy} onPress={this.closeBank}>
        Close Bank
      </TaveButton>
    );
  }
}

export class BankDepositModal extends CashDialog<{ item: StoreBank }, { deposit: string }> {
  override state = { deposit: "" };

  /** For a correction, with the amount that is recorded. */
  open = (deposit = "") => this.show({ deposit });

  /**
   * `deposit` is the amount from the submitted form, while `this.state.deposit` is the one that
   * `open` was given. The two must not be mixed up: the first is saved, the second tells a
   * correction from a first entry.
   */
  private readonly enterDeposit = ({ deposit }: { deposit: string }, pin: string | null) => {
    const { item, actions } = this.props;
    // The check and the saving share one function, so that a failure of either rejects the same
    // promise and reaches `book`.
    const write = async () => {
      const isRecorded = ({ AMOUNT_DEPOSIT }: StoreBank) => Boolean(AMOUNT_DEPOSIT);
      // With no earlier amount this is a first entry, so the bank is loaded afresh and checked for
      // a deposit that was recorded elsewhere in the meantime. A correction skips this, since
      // there a recorded deposit is just what is expected.
      if (!this.state.deposit) await this.checkIsFirst(actions.loadStoreBank(item.ID), isRecorded, "DEPOSIT_RECORDED");
      return actions.saveDeposit(item.ID, decimalToDollars(deposit), pin);
    };
    // The key is the code that is passed to `checkIsFirst`. Both have to be spelled alike for this
    // message to be found.
    const known = { DEPOSIT_RECORDED: "The deposit of this bank has been recorded already." };
    return this.book(write, "An error occurred recording this deposit.", known);
  };

  protected override title = () => "Enter Deposit";

  protected override renderBody() {
    return this.renderForm({
      values: this.state,
      required: { deposit: "Deposit is required" },
      renderFields: (options) => <MoneyField label="Enter Deposit Amount" name="deposit" options={options} />,
      onSubmit: this.enterDeposit,
    });
  }
}

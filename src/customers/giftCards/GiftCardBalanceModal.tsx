/*
 * Asks for an amount and adds it to the balance of one gift card through the back office, without
 * touching the cart. `open` keeps the card and clears the field; saving then checks the amount,
 * asks for confirmation and hands the request to a `Submission`. The updated card goes to the
 * parent through `updateState`, and the form closes once that has succeeded.
 */
import { Component, createRef } from "react";
import { LOG_SEVERITY, logException } from "@/backoffice/log";
import { isRefusal } from "@/backoffice/transport";
import type { GiftCardDetail, GiftCardRecord } from "@/records/customers";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { FormButtons } from "@/ui/buttons/FormButtons";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { FormModal } from "@/ui/dialogs/FormModal";
import { Submission } from "@/ui/dialogs/Submission";
import { UntilLock } from "@/ui/dialogs/UntilLock";
import { focusSoon } from "@/ui/fields/focusSoon";
import { ModalText } from "@/ui/fields/ModalText";
import { decimalToDollars } from "@/values/money";

/**
 * The location serves only the log entry of a failure; without a location it is undefined.
 */
const pick = ({ shop }: RootState) => ({ locationID: shop.location?.ID });

interface Props extends ReturnType<typeof pick>, WithActions {
  /** Gets the card with its new balance and log. */
  updateState: (card: GiftCardDetail) => void;
}

/** Adds to a gift card's balance at once, without a sale. */
class GiftCardBalanceModal extends Component<Props, { amount: string }> {
  /**
   * The text as it stands in the field; `decimalToDollars` turns it into a number when it is
   * saved.
   */
  override state = { amount: "" };
  private readonly modal = createRef<FormModal>();
  private readonly field = createRef<ModalText>();
  private readonly confirm = createRef<ConfirmModal>();
  private readonly saving = new Submission(this);
  /**
   * Kept outside the state because nothing that is drawn depends on it; `addAmount` does nothing
   * while it is null.
   */
  private card: GiftCardRecord | null = null;

  open = (card: GiftCardRecord) => {
    this.card = card;
    this.setState({ amount: "" });
    this.modal.current?.open();
    focusSoon(this.field, 0);
  };

  close = () => this.modal.current?.close();

  private readonly addAmount = async () => {
    // Card and amount are read before the question is asked, so what gets sent is what the
    // question named, even if the field changes meanwhile.
    const { card } = this;
    const { amount } = this.state;
    if (!card || this.saving.isBusy) return;
    // An empty field and an amount of zero both end here, with the form still open.
    if (!decimalToDollars(amount)) return this.field.current?.setError("Amount is required");
    const question = `Are you sure you would like add ${amount} to the balance of this gift card?`;
    // A "no" closes the whole form, not just the question. A missing answer counts as "no".
    if (!(await this.confirm.current?.open("Update Gift Card Balance?", question))) return this.close();
    this.saving.run({
      send: async () => this.props.updateState(await this.props.actions.topUpCard(card, decimalToDollars(amount))),
      done: this.close,
      failed: (failure) => {
        const extra = { LOCATION_ID: this.props.locationID, AMOUNT: amount, CARD: card };
        logException("POS_GIFT_CARD_ADD_ERROR", failure, LOG_SEVERITY.error, extra);
        // After a refusal the balance can be called unchanged. Any other failure leaves open
        // whether the amount was added, so the text must not claim either.
        return isRefusal(failure)
          ? ["Balance Not Changed", "The back office refused it. Please try again."]
          : ["Balance Not Confirmed", "The back office did not answer. Save again: the amount is added only once."];
      },
    });
  };

  override render() {
    return (
      <FormModal ref={this.modal} title="Edit Gift Card Balance">
        {() => (
          <>
            <UntilLock end={this.close} />
            <ConfirmModal ref={this.confirm} />
            <ModalText
              ref={this.field}
              dollars
              label="Add Amount"
              placeholder="$100.00"
              value={this.state.amount}
              onChangeText={(amount) => {
                // The message about a missing amount goes away with the next key, not with the
                // next save.
                this.field.current?.clearError();
                this.setState({ amount });
              }}
              onSubmitEditing={this.addAmount}
            />
            <FormButtons
              submitText="Save"
              loading={this.saving.isBusy}
              onSubmit={this.addAmount}
              onCancel={this.close}
            />
          </>
        )}
      </FormModal>
    );
  }
}

export default setupReduxConnection(pick)(GiftCardBalanceModal);

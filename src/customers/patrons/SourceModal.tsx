/*
 * Takes a typed card, has the card processor turn it into a payment method, and stores that
 * method's id with the patron. The owner opens the dialog through a ref with the patron, and gets
 * the saved card through onAdded before the dialog closes. A failure at either step ends in the
 * same message, with its own reason.
 */
import { Component, createRef } from "react";
import { createCardPaymentMethod } from "@/backoffice/cardProcessor";
import { keepCardOnFile } from "@/backoffice/patrons";
import { type KeyedCard, KeyedCardFields, NO_CARD, toRawCard } from "@/checkout/KeyedCardFields";
import type { PatronProfile, PatronSavedCard } from "@/records/customers";
import { FormButtons } from "@/ui/buttons/FormButtons";
import { FormModal } from "@/ui/dialogs/FormModal";
import { NOT_REACHED, Submission } from "@/ui/dialogs/Submission";
import { TaveForm } from "@/ui/fields/TaveForm";

interface Props {
  onAdded: (card: PatronSavedCard) => void;
}

/** Puts a keyed card on a patron's file. Its number goes to the card processor alone. */
export class SourceModal extends Component<Props> {
  private readonly modal = createRef<FormModal>();
  private readonly adding = new Submission(this);
  /**
   * Not in the state, since nothing that is drawn depends on it.
   */
  private patron: PatronProfile | null = null;
  /** Of the last card. All else of it is gone with the dialog. */
  private amex = false;

  open = (patron: PatronProfile) => {
    this.patron = patron;
    this.adding.abandon();
    this.modal.current?.open();
  };

  close = () => this.modal.current?.close();

  private readonly add = (card: KeyedCard) => {
    // Starts afresh for each attempt. It keeps this text unless the processor gives a message of
    // its own.
    let reason = NOT_REACHED;
    this.adding.run({
      send: async () => {
        const made = await createCardPaymentMethod(toRawCard(card));
        if (made.error) {
          reason = made.error.message;
          // The processor's refusal comes back as a value, so it has to be thrown to reach failed
          // and to skip keepCardOnFile.
          throw made.error;
        }
        // The patron is set by open before the dialog shows, so it isn't null here.
        this.props.onAdded(await keepCardOnFile(this.patron!, made.paymentMethod.id));
      },
      done: this.close,
      failed: () => ["Card Auth Failed", reason],
    });
  };

  /**
   * Setting a plain field draws nothing anew; the value serves as the form's starting value at the
   * next opening.
   */
  private readonly switchIssuer = (amex: boolean) => {
    this.amex = amex;
  };

  override render() {
    return (
      <FormModal ref={this.modal} title="Add Card">
        {() => (
          <TaveForm values={{ ...NO_CARD, amex: this.amex }} onSubmit={this.add}>
            {({ handleSubmit, options }) => (
              <>
                <KeyedCardFields options={options} onSwitch={this.switchIssuer} />
                <FormButtons
                  submitText="Add"
                  loading={this.adding.isBusy}
                  onSubmit={handleSubmit}
                  onCancel={this.close}
                />
              </>
            )}
          </TaveForm>
        )}
      </FormModal>
    );
  }
}

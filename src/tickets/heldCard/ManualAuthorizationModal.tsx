import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { createCardPaymentMethod } from "@/backoffice/cardProcessor";
import { type KeyedCard, KeyedCardFields, NO_CARD, toRawCard } from "@/checkout/KeyedCardFields";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { showAlert } from "@/ui/dialogs/alerts";
import { Sheet } from "@/ui/dialogs/Sheet";
import { Submission } from "@/ui/dialogs/Submission";
import { TaveForm } from "@/ui/fields/TaveForm";
import { SPACE } from "@/ui/sizes";

interface Props {
  /** Gets the id of the card's payment method. */
  onCard: (payment: string) => void;
}

/** Holds a card that is typed in. Its digits go to the card processor, and are gone with the dialog. */
export class ManualAuthorizationModal extends Component<Props> {
  private readonly sheet = createRef<Sheet>();
  private readonly adding = new Submission(this);
  /** Of the last card. All else of it is gone with the dialog. */
  private amex = false;

  open = () => this.sheet.current?.open();
  close = () => this.sheet.current?.close();

  private readonly manualEntry = (card: KeyedCard) =>
    this.adding.run({
      send: () => createCardPaymentMethod(toRawCard(card)),
      done: ({ paymentMethod, error }) => {
        if (!paymentMethod) return showAlert("Card Auth Failed", error.message);
        this.props.onCard(paymentMethod.id);
        this.close();
      },
      failed: ["Card Auth Failed", "The card processor could not be reached. Please try again."],
    });

  private readonly switchIssuer = (amex: boolean) => {
    this.amex = amex;
  };

  override render() {
    return (
      <Sheet
        ref={this.sheet}
        anchor="center"
        width={650}
        height={325}
        animated={false}
        label="Manual Card Pre-authorize"
        onClosed={() => this.adding.abandon()}
      >
        {() => this.renderForm()}
      </Sheet>
    );
  }

  private renderForm() {
    return (
      <TaveForm flex px={SPACE.XXL} pb={SPACE.XL} values={{ ...NO_CARD, amex: this.amex }} onSubmit={this.manualEntry}>
        {({ options, handleSubmit }) => (
          <>
            <KeyedCardFields autoFocus options={options} onSwitch={this.switchIssuer} />
            <View style={styles.buttons}>
              <TaveButton alt flex onPress={this.close}>
                Cancel
              </TaveButton>
              <TaveButton flex loading={this.adding.isBusy} onPress={handleSubmit}>
                Add
              </TaveButton>
            </View>
          </>
        )}
      </TaveForm>
    );
  }
}

const styles = StyleSheet.create({ buttons: { flexDirection: "row", gap: 20, marginTop: "auto" } });

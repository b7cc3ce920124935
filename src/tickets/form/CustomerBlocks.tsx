import { Component, type ComponentRef, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { fetchAccount } from "@/backoffice/billing";
import { fetchPatronAddons } from "@/backoffice/orderCustomers";
import BillingCardModal from "@/customers/billing/BillingCardModal";
import { PatronCardModal } from "@/customers/patrons/PatronCardModal";
import type { FavoriteItem, Patron } from "@/records/customers";
import type { Product } from "@/records/menu";
import ProductModal from "@/register/productDialog/ProductModal";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { showAlert } from "@/ui/dialogs/alerts";
import { Submission } from "@/ui/dialogs/Submission";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { CardStrip } from "./CardStrip";
import type { Customer } from "./CustomerLookup";
import { PatronQuickPopupModal } from "./PatronQuickPopupModal";

/** What is known of an order's customer: notes, the house account, and what they like. */
class CustomerBlocks extends Component<{ customer: Customer } & WithActions> {
  private readonly patronCard = createRef<ComponentRef<typeof PatronCardModal>>();
  private readonly billingCard = createRef<ComponentRef<typeof BillingCardModal>>();
  private readonly pastOrders = createRef<PatronQuickPopupModal>();
  private readonly product = createRef<ComponentRef<typeof ProductModal>>();
  private readonly loadingOrders = new Submission(this);
  private readonly loadingAccount = new Submission(this);

  private readonly quickAdd = (patron: Patron) =>
    this.loadingOrders.run({
      send: () => fetchPatronAddons(patron),
      done: (addons) => this.pastOrders.current?.open(addons),
      failed: ["Past Orders Not Loaded", "Please try again."],
    });

  private readonly viewBilling = (uniqueID: string) =>
    this.loadingAccount.run({
      send: () => fetchAccount(uniqueID),
      done: (account) => this.billingCard.current?.open(account),
      failed: ["Billing Information Not Loaded", "Please try again."],
    });

  /** What is no product of the menu has no price: it would be rung up for nothing. */
  private readonly openFavorite = ({ OBJECT_ID, NAME, SELECTIONS }: FavoriteItem) => {
    const product = this.props.actions.fetchProduct(OBJECT_ID);
    if ("ID" in product) this.product.current?.open(product as Product, null, true, SELECTIONS);
    else showAlert(`${NAME} Can't Be Added`, "It is not on the menu.");
  };

  override render() {
    const { patron, billings, patronItems } = this.props.customer;
    const [account] = billings;
    return (
      <>
        {patron && (
          <View style={styles.block}>
            <Notes text={patron.NOTES} />
            <View style={styles.buttons}>
              <TaveButton alt flex onPress={() => this.patronCard.current?.open(patron)}>
                View Patron Information
              </TaveButton>
              <TaveButton alt flex loading={this.loadingOrders.isBusy} onPress={() => this.quickAdd(patron)}>
                Patron Quick Add
              </TaveButton>
            </View>
            <PatronCardModal ref={this.patronCard} />
            <PatronQuickPopupModal ref={this.pastOrders} />
          </View>
        )}
        {account && (
          <View style={styles.block}>
            <Notes text={account.NOTES} />
            <TaveButton alt loading={this.loadingAccount.isBusy} onPress={() => this.viewBilling(account.UNIQUE_ID)}>
              View Billing Information
            </TaveButton>
            <BillingCardModal ref={this.billingCard} />
          </View>
        )}
        {patronItems.length > 0 && (
          <View style={styles.block}>
            <CardStrip heading="Favorite Items" items={patronItems} linesOf={describe} onPress={this.openFavorite} />
            <ProductModal ref={this.product} full />
          </View>
        )}
      </>
    );
  }
}

const Notes = ({ text }: { text?: string | null }) => (text ? <TaveText style={styles.notes}>{text}</TaveText> : null);

const describe = ({ NAME, SELECTIONS }: FavoriteItem) => [
  NAME,
  (SELECTIONS ?? []).map(({ OPTION_NAME }) => OPTION_NAME).join(", "),
];

const styles = StyleSheet.create({
  block: { marginTop: SPACE.XL },
  notes: { marginBottom: SPACE.M },
  buttons: { flexDirection: "row", gap: SPACE.XL },
});

export default setupReduxConnection(() => ({}))(CustomerBlocks);

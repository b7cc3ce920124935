import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { logBreadcrumb } from "@/backoffice/log";
import { isPercentage } from "@/pricing/lines";
import type { MenuDiscount } from "@/records/menu";
import type { TicketDiscount } from "@/records/tickets";
import { getStore } from "@/running";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { COLORS } from "@/ui/colors";
import { SheetHeader } from "@/ui/dialogs/SheetHeader";
import { TaveModal } from "@/ui/dialogs/TaveModal";
import { tellNotSent } from "@/ui/dialogs/tellNotSent";
import { SPACE } from "@/ui/sizes";
import { MarlText } from "@/ui/text/MarlText";
import { toDollars } from "@/values/money";
import { Counter } from "../productDialog/Counter";
import { SectionTitle } from "../products/SectionTitle";

/** What a discount of the cart is: one of the menu, a reward, or one that the menu doesn't have any more. */
export type Described = Pick<MenuDiscount, "NAME"> & Partial<Pick<MenuDiscount, "TYPE" | "CONTENT">>;

interface State {
  discount: Described | null;
  /** As it is in the cart. */
  payload: TicketDiscount | null;
}

/** Shows a discount of the cart that can't be changed, to take it off. */
class DiscountModal extends Component<WithActions, State> {
  private readonly modal = createRef<TaveModal>();

  override state: State = { discount: null, payload: null };

  open = (discount: Described, payload: TicketDiscount) => {
    this.setState({ discount, payload });
    this.modal.current?.open();
  };

  readonly removeCart = () => {
    const { payload } = this.state;
    const { actions } = this.props;
    const { ticket } = getStore()!.getState().cart;
    logBreadcrumb("TICKET_REMOVE_FROM_CART", { cart: actions.fetchCartItems(), ticket, payload });
    if (payload) actions.removeTicketDiscount(payload).catch(tellNotSent);
    this.modal.current?.close();
  };

  fetchDiscountAmount = () => this.state.payload?.AMOUNT_ADJUSTED ?? this.state.payload?.AMOUNT ?? 0;

  /** Rewards and automatic discounts don't say how they came about: what they took off is what there is to tell. */
  private describe(): string {
    const { TYPE, CONTENT } = this.state.discount!;
    if (TYPE === undefined || CONTENT === undefined) return `${toDollars(this.fetchDiscountAmount(), true)} discount`;
    return `${isPercentage(TYPE) ? `${Math.abs(CONTENT)}%` : toDollars(CONTENT, true)} discount`;
  }

  override render() {
    return (
      <TaveModal ref={this.modal} label={this.state.discount?.NAME}>
        {() => (
          <>
            <SheetHeader title={this.state.discount!.NAME}>
              <Counter value={1} onChange={() => {}} buttonStyle={styles.still} />
              <SquareButton icon="trash" buttonSize={54} iconSize={24} label="Remove" onPress={this.removeCart} />
              <TaveButton disabled onPress={() => {}} containerStyle={styles.amount}>
                {`-${toDollars(this.fetchDiscountAmount(), true)}`}
              </TaveButton>
            </SheetHeader>
            <View style={styles.body}>
              <SectionTitle>Description</SectionTitle>
              <MarlText dm style={styles.text}>
                {this.describe()}
              </MarlText>
            </View>
          </>
        )}
      </TaveModal>
    );
  }
}

const styles = StyleSheet.create({
  still: { backgroundColor: COLORS.BUTTON_DISABLED },
  amount: { paddingHorizontal: SPACE.XL },
  body: { paddingHorizontal: SPACE.XL },
  text: { fontSize: 16, color: COLORS.TEXT_LIGHT_BLACK },
});

export default setupReduxConnection(() => ({}))(DiscountModal);

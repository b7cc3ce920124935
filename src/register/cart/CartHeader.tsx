import { Component, type ComponentRef, createRef } from "react";
import { StyleSheet, View } from "react-native";
import PatronCheckoutModal from "@/customers/patrons/PatronCheckoutModal";
import { deviceSetting } from "@/records/settings";
import type { TicketRecord } from "@/records/tickets";
import { getStore } from "@/running";
import type { RootState } from "@/store/reducer";
import { watchSale } from "@/store/sale";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import SavedTicketModal from "@/tickets/form/SavedTicketModal";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { SPACE, TOUCH } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { MarlText } from "@/ui/text/MarlText";

const pick = ({ checkout, register, shop }: RootState) => ({
  hasPatron: checkout.patron !== null,
  isPatronOffered: deviceSetting(shop.deviceSettings, "ALWAYS_SHOW_PATRON_CHECKOUT") === "1",
  isAskedFor: register.openSavedTickets,
});

interface Props extends ReturnType<typeof pick>, WithActions {
  /** The open ticket that the cart edits. */
  ticket: TicketRecord | null;
  isTable: boolean;
  hasItems: boolean;
  onClear: () => void;
}

/** Whose ticket the cart is, and what can be done with it as a whole. */
class CartHeader extends Component<Props> {
  private readonly savedTicket = createRef<ComponentRef<typeof SavedTicketModal>>();
  private readonly patron = createRef<ComponentRef<typeof PatronCheckoutModal>>();
  private readonly confirm = createRef<ConfirmModal>();

  override componentDidMount() {
    this.answerRequest();
  }

  override componentDidUpdate() {
    this.answerRequest();
  }

  /** Another screen has sent the user here to save the order. */
  private answerRequest() {
    if (!this.props.isAskedFor) return;
    this.props.actions.updateOpenSavedTickets(false);
    this.savedTicket.current?.open();
  }

  private readonly openPatronModal = () => this.patron.current?.open();

  private readonly clearCart = async () => {
    const isHere = getStore()!.dispatch(watchSale());
    // Another device may merge it into somebody else's while the question stands there.
    if ((await this.confirm.current?.open()) && isHere()) this.props.onClear();
  };

  override render() {
    const { ticket, isTable } = this.props;
    return (
      <View style={styles.header}>
        <SavedTicketModal ref={this.savedTicket} />
        <PatronCheckoutModal ref={this.patron} />
        <ConfirmModal
          ref={this.confirm}
          title="Delete Saved Order"
          message="Are you sure you want to delete this order?"
        />
        {ticket ? (
          <MarlText dm role="heading" numberOfLines={2} style={[styles.name, styles.fill]}>
            {ticket.NAME}
          </MarlText>
        ) : (
          <Touchable onPress={() => this.savedTicket.current?.open()} style={[styles.fill, styles.newTicket]}>
            <Icon name="plus-circle" solid size={20} color={COLORS.ACCENT} />
            <MarlText dm style={[styles.name, styles.link]}>
              New Ticket
            </MarlText>
          </Touchable>
        )}
        {!isTable && this.renderButtons()}
      </View>
    );
  }

  private renderButtons() {
    const { ticket, hasItems, hasPatron, isPatronOffered } = this.props;
    const glyph = ticket ? "male" : hasPatron ? "user-check" : "user-plus";
    return (
      <>
        {ticket && this.renderButton("pencil", "Edit order", () => this.savedTicket.current?.open(ticket))}
        {(hasPatron || (!ticket && isPatronOffered)) && this.renderButton(glyph, "Customer", this.openPatronModal)}
        {(ticket || hasItems) && this.renderButton("trash-alt", "Delete order", this.clearCart)}
      </>
    );
  }

  private renderButton(name: string, label: string, onPress: () => void) {
    return (
      <Icon
        name={name}
        label={label}
        size={20}
        color={COLORS.TEXT_LIGHT_BLACK}
        width={TOUCH}
        height={TOUCH}
        onTouch={onPress}
      />
    );
  }
}

const styles = StyleSheet.create({
  header: {
    minHeight: 64,
    flexDirection: "row",
    alignItems: "center",
    paddingLeft: SPACE.L,
    paddingRight: SPACE.S,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
  fill: { flex: 1, minWidth: 0 },
  newTicket: { minHeight: TOUCH, flexDirection: "row", alignItems: "center", gap: SPACE.S },
  name: { fontSize: 20, lineHeight: 25, fontWeight: "700", color: COLORS.TEXT_LIGHT_BLACK },
  link: { color: COLORS.ACCENT },
});

export default setupReduxConnection(pick)(CartHeader);

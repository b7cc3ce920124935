import { Component, type ComponentRef, createRef } from "react";
import { StyleSheet, View } from "react-native";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import SavedTicketsModal from "@/tickets/list/SavedTicketsModal";
import { Square, SquareButton } from "@/ui/buttons/SquareButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { RADIUS, SPACE, TOUCH } from "@/ui/sizes";
import { ignore } from "@/values/ignore";
import { DISCOUNTS_AND_FEES } from "../products/menuPages";
import { ProductSearch } from "../products/ProductSearch";

const pick = ({ register, cart, tickets }: RootState) => ({
  grid: register.grid,
  isTable: tickets.data.find((ticket) => ticket.UNIQUE_ID === cart.ticket)?.TICKET_TYPE_TYPE === "TABLE",
});

/** The bar above the products: search, discounts and fees, saved tickets, tiles or rows. */
class RegisterActions extends Component<ReturnType<typeof pick> & WithActions> {
  private readonly savedTickets = createRef<ComponentRef<typeof SavedTicketsModal>>();

  private readonly openSavedTickets = () => {
    this.props.actions.uploadCartTicket().catch(ignore); // else it is saved once the cart leaves it
    this.savedTickets.current?.open();
  };

  override render() {
    const { grid, isTable, actions } = this.props;
    return (
      <View style={styles.bar}>
        <SavedTicketsModal ref={this.savedTickets} />
        <ProductSearch />
        <View style={styles.buttons}>
          <SquareButton
            icon="tags"
            label="Discounts and fees"
            onPress={() => actions.updateRegisterCategory(DISCOUNTS_AND_FEES)}
          />
          {!isTable && <SquareButton icon="clipboard" label="Saved tickets" onPress={this.openSavedTickets} />}
          <Touchable
            aria-label={grid ? "Show a list" : "Show tiles"}
            style={styles.views}
            onPress={() => actions.updateRegisterGrid(!grid)}
          >
            <Square icon="table" buttonSize={TOUCH} iconSize={20} white={grid} />
            <Square icon="list" buttonSize={TOUCH} iconSize={20} white={!grid} />
          </Touchable>
        </View>
      </View>
    );
  }
}

const styles = StyleSheet.create({
  bar: { flexDirection: "row", flexWrap: "wrap", gap: SPACE.M, padding: SPACE.M },
  buttons: { flexShrink: 1, flexDirection: "row", flexWrap: "wrap", gap: SPACE.M },
  views: {
    height: 64,
    flexDirection: "row",
    alignItems: "center",
    paddingHorizontal: 10,
    borderRadius: RADIUS,
    backgroundColor: COLORS.ACCENT,
  },
});

export default setupReduxConnection(pick)(RegisterActions);

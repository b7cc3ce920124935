import { createRef } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { logBreadcrumb } from "@/backoffice/log";
import type { OrderType } from "@/records/menu";
import { deviceSetting } from "@/records/settings";
import { TaveroButton } from "@/ui/buttons/TaveroButton";
import { COLORS, WHITE } from "@/ui/colors";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { compareSequence } from "@/values/sequence";
import { CheckoutStep, HALF_WIDTH, STEP_WIDTH } from "../CheckoutStep";

interface TypeChoice {
  value: number;
  label: string;
  tax: boolean;
}

/** Asks how the order is handed out, which decides its tax and its service fees. */
export class TypeStep extends CheckoutStep {
  private readonly offlineModal = createRef<ConfirmModal>();

  override componentDidMount() {
    const { ticket, shop, menu, hardware, actions } = this.props;
    const isSkipped = deviceSetting(shop.deviceSettings, "REGISTER_ASK_ORDER_TYPE") === "0";
    if (!ticket.type) {
      const types = filterOrderTypes(menu.orderTypes);
      const wanted = Number.parseInt(deviceSetting(shop.deviceSettings, "DEFAULT_ORDER_TYPE"), 10);
      const type = types.find(({ value }) => value === wanted) ?? types[0];
      // Nobody will choose another: a ticket that the kitchen has gets it, too.
      if (type) isSkipped ? actions.patchTicketType(type.value) : actions.updateTicketType(type.value);
    }
    if (isSkipped) {
      this.skip();
    } else if (!hardware.connected) {
      this.offlineModal.current?.open();
    }
  }

  private readonly skip = () => {
    const { actions } = this.props;
    actions.updateCheckoutStep("PAYMENT");
    actions.sendDisplay("cart", true);
    actions.insertServiceFee();
  };

  private selectType({ value, tax }: TypeChoice) {
    const { actions } = this.props;
    logBreadcrumb("SELECT_TYPE", { value, tax });
    actions.patchTicketType(value);
    actions.updateCheckoutStep("PAYMENT");
    actions.sendDisplay("cart", true);
    actions.updateTicketTypeTaxEnabled(tax); // a ticket that the kitchen has may have come with another type
    actions.insertServiceFee();
    actions.updateSourceAmount(actions.fetchAmountDue());
  }

  override goBack() {
    const { checkout, ticket } = this.props;
    logBreadcrumb("GO_BACK_TYPE", { isFiredTicket: checkout.isFiredTicket, id: ticket.id });
    this.leaveToCart();
  }

  private getItems() {
    return filterOrderTypes(this.props.menu.orderTypes).map((type) => (
      <TaveroButton key={type.value} onPress={() => this.selectType(type)} containerStyle={styles.type}>
        {type.label}
        {!type.tax && (
          <>
            {"  "}
            <TaveText style={styles.noTax}>{" $ "}</TaveText>
          </>
        )}
      </TaveroButton>
    ));
  }

  override renderBody() {
    const items = this.getItems();
    return (
      <View style={styles.body}>
        <ConfirmModal
          ref={this.offlineModal}
          alert
          extraHeight={30}
          title="Offline Mode Warning"
          message="POS is currently in offline mode! This order will not be sent until this device has reconnected."
        />
        <TaveText style={styles.heading}>Ticket Type</TaveText>
        <ScrollView contentContainerStyle={styles.types}>{items}</ScrollView>
        {items.length === 0 && (
          <>
            <TaveText style={styles.none}>This location has no ticket types for the register.</TaveText>
            <TaveroButton onPress={this.skip}>Continue</TaveroButton>
          </>
        )}
      </View>
    );
  }
}

/** Those that the register offers, in their order. */
const filterOrderTypes = (types: OrderType[]): TypeChoice[] =>
  types
    .filter(({ ENABLED, ARCHIVED, TYPE }) => ENABLED && !ARCHIVED && !["MOBILE", "DELIVERY", "DRIVE"].includes(TYPE))
    .sort(compareSequence)
    .map(({ ID, NAME, TAX_DISABLED }) => ({ value: ID, label: NAME, tax: !TAX_DISABLED }));

const styles = StyleSheet.create({
  body: { ...STEP_WIDTH, flexShrink: 1, marginTop: SPACE.L },
  heading: { fontSize: 30, fontWeight: "500", marginBottom: SPACE.XL },
  types: { flexDirection: "row", flexWrap: "wrap", justifyContent: "space-between" },
  none: { fontSize: 20, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY, marginBottom: SPACE.XL },
  type: { width: HALF_WIDTH, height: "auto", minHeight: 80, paddingHorizontal: SPACE.M },
  noTax: {
    fontSize: 16,
    color: WHITE,
    backgroundColor: COLORS.TEXT_DARK_GRAY,
    textDecorationLine: "line-through",
    borderRadius: 4,
  },
});

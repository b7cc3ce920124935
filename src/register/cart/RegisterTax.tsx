import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { UserPinModal } from "@/access/UserPinModal";
import type { Cents } from "@/records/common";
import { PERMISSIONS } from "@/records/permissions";
import { locationSetting } from "@/records/settings";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { COLORS } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { NOT_REACHED } from "@/ui/dialogs/Submission";
import { Switch } from "@/ui/fields/Switch";
import { SPACE } from "@/ui/sizes";
import { MarlText } from "@/ui/text/MarlText";
import { toDollars } from "@/values/money";
import { watchCart } from "../watchCart";

const pick = ({ cart, shop }: RootState) => ({
  isTaxed: cart.tax,
  isProtected: locationSetting(shop.settings, "PIN_PROTECT_TAX_TOGGLE") === "1",
});

interface Props extends ReturnType<typeof pick>, WithActions {
  amount: Cents;
}

/** The tax in the cart, and the switch that takes it off. */
class RegisterTax extends Component<Props> {
  private readonly pin = createRef<UserPinModal>();

  readonly onToggle = async () => {
    const { actions } = this.props;
    const name = actions.fetchCartTicket()?.NAME ?? "the Ticket"; // the cart may hold another sale by then
    try {
      await actions.toggleCartTax();
    } catch {
      showAlert(`Tax of ${name} Not Changed`, NOT_REACHED);
    }
  };

  private readonly press = () => {
    if (!this.props.isProtected) return this.onToggle();
    const { id } = PERMISSIONS.TEAM.TAX_TOGGLE_FULL;
    const isInTime = watchCart();
    this.pin.current?.open(
      () => isInTime() && this.onToggle(),
      [id],
      "You do not have permission to toggle product tax.",
    );
  };

  override render() {
    const { amount, isTaxed } = this.props;
    return (
      <View style={styles.row}>
        <UserPinModal ref={this.pin} />
        <View>
          <MarlText dm style={styles.label}>
            Tax
          </MarlText>
          <MarlText dm style={styles.amount}>
            {toDollars(amount, true)}
          </MarlText>
        </View>
        <Switch label="Tax" value={isTaxed} onPress={this.press} duration={250} />
      </View>
    );
  }
}

const styles = StyleSheet.create({
  row: {
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "space-between",
    paddingVertical: SPACE.S,
    paddingHorizontal: SPACE.L,
  },
  label: { fontSize: 14, color: COLORS.TEXT_DARK_GRAY },
  amount: { fontSize: 18, fontWeight: "700", color: COLORS.TEXT_LIGHT_BLACK },
});

export default setupReduxConnection(pick)(RegisterTax);

import { deviceSetting } from "@/records/settings";
import { COLORS } from "@/ui/colors";
import { Icon } from "@/ui/text/Icon";
import { CheckoutStep, NewOrderButton } from "../CheckoutStep";

/** The end of a sale without a connection: it lies on this device and is sent later. */
export class OfflineConfirmStep extends CheckoutStep {
  private readonly startNewOrder = () => {
    const { actions, shop } = this.props;
    if (deviceSetting(shop.deviceSettings, "NEW_ORDER_TO_SAVED_TICKET") === "1") actions.updateOpenSavedTickets(true);
    actions.cleanCheckout();
    actions.leaveCheckout();
  };

  override renderTopLeftAccessory() {
    return null;
  }

  override renderTopMiddleAccessory() {
    return super.renderTopMiddleAccessory(true);
  }

  override renderTopRightAccessory() {
    return <NewOrderButton onPress={this.startNewOrder}>New Order</NewOrderButton>;
  }

  override renderBody() {
    return <Icon name="check-circle" size={160} color={COLORS.ACCENT} aria-label="Stored" />;
  }
}

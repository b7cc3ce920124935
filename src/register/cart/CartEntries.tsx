import { Component, type ComponentRef, createRef } from "react";
import { StyleSheet, View } from "react-native";
import DigitalCardModal from "@/customers/giftCards/DigitalCardModal";
import { CUSTOM_PRODUCT_TYPE, FEE_TYPE } from "@/records/lineTypes";
import type { Product } from "@/records/menu";
import { deviceSetting } from "@/records/settings";
import type { LineItem, TicketDiscount } from "@/records/tickets";
import { getStore } from "@/running";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { COLORS } from "@/ui/colors";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { tellNotSent } from "@/ui/dialogs/tellNotSent";
import { SPACE } from "@/ui/sizes";
import { MarlText } from "@/ui/text/MarlText";
import CustomDiscountModal from "../discounts/CustomDiscountModal";
import CustomFeeModal from "../discounts/CustomFeeModal";
import DiscountModal, { type Described } from "../discounts/DiscountModal";
import EnhancedProductModal from "../productDialog/EnhancedProductModal";
import type { Missing } from "../productDialog/lineDraft";
import ProductModal from "../productDialog/ProductModal";
import CustomItemModal from "../products/CustomItemModal";
import { CartList } from "./CartList";

const pick = ({ shop }: RootState) => ({
  hasTabs: deviceSetting(shop.deviceSettings, "PRODUCT_MODAL_V2_ENABLED") === "1",
});

interface Props extends ReturnType<typeof pick>, WithActions {
  items: LineItem[];
  discounts: TicketDiscount[];
  /** Leaves out what the kitchen has. */
  isUnsentOnly: boolean;
}

/** What is in the cart, and the dialog that each entry opens. */
class CartEntries extends Component<Props> {
  private product: { open(product: Product | Missing, line: LineItem): void } | null = null;
  private readonly customItem = createRef<ComponentRef<typeof CustomItemModal>>();
  private readonly customFee = createRef<ComponentRef<typeof CustomFeeModal>>();
  private readonly customDiscount = createRef<ComponentRef<typeof CustomDiscountModal>>();
  private readonly discount = createRef<ComponentRef<typeof DiscountModal>>();
  private readonly giftCard = createRef<ComponentRef<typeof DigitalCardModal>>();
  private readonly confirm = createRef<ConfirmModal>();

  /** One of two kinds. */
  private readonly keepProductDialog = (dialog: typeof this.product) => {
    this.product = dialog;
  };

  private readonly openItem = (item: LineItem) => {
    const { TYPE, NAME, OBJECT_ID } = item;
    if (TYPE === "PRODUCT") this.product?.open(fetchProduct(OBJECT_ID), item);
    else if (TYPE === CUSTOM_PRODUCT_TYPE) this.customItem.current?.open(item);
    else if (TYPE === "GIFT_CARD") this.giftCard.current?.open(item);
    else if (TYPE === FEE_TYPE && NAME === "% Custom Fee") this.customFee.current?.open(true, item);
    else if (TYPE === FEE_TYPE && NAME === "$ Custom Fee") this.customFee.current?.open(false, item);
    else if (NAME !== "Delivery Fee") this.offerToRemove(item);
  };

  /** Tips, donations and the fees that the system adds are nothing to change. */
  private async offerToRemove(item: LineItem) {
    const isSure = await this.confirm.current?.open(`Remove ${item.NAME}`, "Are you sure you want to remove it?");
    if (isSure) this.props.actions.removeCartLine(item).catch(tellNotSent);
  }

  private readonly openDiscount = (discount: TicketDiscount) => {
    const { NAME } = discount;
    if (NAME === "% Custom Discount") this.customDiscount.current?.open(true, discount);
    else if (NAME === "$ Custom Discount") this.customDiscount.current?.open(false, discount);
    else this.discount.current?.open(fetchDiscount(discount), discount);
  };

  override render() {
    const { items, discounts, isUnsentOnly, hasTabs } = this.props;
    const Dialog = hasTabs ? EnhancedProductModal : ProductModal;
    const shown = isUnsentOnly ? items.filter(({ BATCH_ID }) => BATCH_ID == null) : items;
    return (
      <View style={styles.list}>
        <Dialog ref={this.keepProductDialog} />
        <CustomItemModal ref={this.customItem} />
        <CustomFeeModal ref={this.customFee} />
        <CustomDiscountModal ref={this.customDiscount} />
        <DiscountModal ref={this.discount} />
        <DigitalCardModal ref={this.giftCard} />
        <ConfirmModal ref={this.confirm} />
        {shown.length + discounts.length === 0 ? (
          <MarlText dm style={styles.nothing}>
            The kitchen has everything
          </MarlText>
        ) : (
          <CartList
            items={shown}
            discounts={discounts}
            onPressItem={this.openItem}
            onPressDiscount={this.openDiscount}
          />
        )}
      </View>
    );
  }
}

/** Of a line; also what stands for a product that isn't on the menu. */
function fetchProduct(objectID: LineItem["OBJECT_ID"]): Product | Missing {
  const id = Number.parseInt(String(objectID), 10);
  const names: Record<number, string> = { [-1]: "Custom Priced Item", [-5]: "Gift Card" };
  const product = getStore()!
    .getState()
    .menu.products.find(({ ID }) => ID === id);
  return product ?? { NAME: names[id] ?? "Product Not Found", CUSTOMIZATIONS: [] };
}

/** Rewards, promotions and automatic discounts aren't among the menu's, whose ids they may share. */
function fetchDiscount(discount: TicketDiscount): Described {
  const { REDEEM_RULE_ID, PROMOTION_ID, IS_TRIGGER, NAME } = discount;
  if (REDEEM_RULE_ID || PROMOTION_ID || IS_TRIGGER) return { NAME: NAME ?? "Discount" };
  const { discounts } = getStore()!.getState().menu;
  const id = Number.parseInt(String(discount.DISCOUNT_ID), 10);
  return discounts.find(({ ID }) => ID === id) ?? { NAME: "Discount Not Found" };
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  nothing: { padding: SPACE.L, fontSize: 16, textAlign: "center", color: COLORS.TEXT_DARK_GRAY },
});

export default setupReduxConnection(pick)(CartEntries);

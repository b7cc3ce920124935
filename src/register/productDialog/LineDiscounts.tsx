import { memo, useRef } from "react";
import { StyleSheet, View } from "react-native";
import type { ProductDiscount } from "@/records/menu";
import type { LineItemDiscount } from "@/records/tickets";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { SPACE } from "@/ui/sizes";
import { toDollars } from "@/values/money";
import { DiscountPin } from "../discounts/DiscountPin";
import { PRODUCT_DISCOUNT_TYPE, ProductDiscountModal } from "./ProductDiscountModal";
import { ProductDiscounts } from "./ProductDiscounts";

interface Props {
  /** Those that the product offers. */
  presets?: ProductDiscount[];
  discounts: LineItemDiscount[];
  update: (discounts: LineItemDiscount[]) => void;
}

/** The discounts of one line: a custom one, and those that its product offers. */
export const LineDiscounts = memo(function LineDiscounts({ presets = [], discounts, update }: Props) {
  const pin = useRef<DiscountPin>(null);
  const modal = useRef<ProductDiscountModal>(null);
  const custom = discounts.find(isCustom);
  const ask = (type: 0 | 1) => pin.current?.ask((employeeId) => modal.current?.open({ type, employeeId }));
  return (
    <View>
      <DiscountPin ref={pin} />
      <ProductDiscountModal
        ref={modal}
        updateProduct={(discount) => update([...discounts.filter((other) => other !== custom), discount])}
      />
      <View style={styles.buttons}>
        {custom ? (
          <TaveButton alt flex onPress={() => update(discounts.filter((other) => other !== custom))}>
            {`Remove Product Discount (${amountOf(custom)})`}
          </TaveButton>
        ) : (
          <>
            <TaveButton alt flex onPress={() => ask(PRODUCT_DISCOUNT_TYPE.PERCENT_DISCOUNT)}>
              Add Percent Discount
            </TaveButton>
            <TaveButton alt flex onPress={() => ask(PRODUCT_DISCOUNT_TYPE.PRICE_DISCOUNT)}>
              Add Dollar Discount
            </TaveButton>
          </>
        )}
      </View>
      {presets.length > 0 && (
        <ProductDiscounts
          productDiscounts={presets}
          payloadDiscounts={discounts}
          addDiscount={(discount) => update([...discounts, discount])}
          removeDiscount={(preset) => update(discounts.filter((other) => other.DISCOUNT_ID !== preset.DISCOUNT_ID))}
        />
      )}
    </View>
  );
});

/** Typed for this line: it comes from no discount of the menu, no promotion and no reward. */
const isCustom = ({ DISCOUNT_ID, PROMOTION_ID, REDEEM_RULE_ID }: LineItemDiscount) =>
  DISCOUNT_ID === null && !PROMOTION_ID && !REDEEM_RULE_ID;

const amountOf = ({ PERCENT_AMOUNT, AMOUNT }: LineItemDiscount) =>
  PERCENT_AMOUNT ? `${PERCENT_AMOUNT}%` : toDollars(Math.abs(AMOUNT), true);

const styles = StyleSheet.create({ buttons: { flexDirection: "row", gap: SPACE.L, marginVertical: SPACE.L } });

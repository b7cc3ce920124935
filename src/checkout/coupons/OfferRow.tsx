import { StyleSheet, View } from "react-native";
import { PROMOTION_TYPES, type Promotion } from "@/records/menu";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { SPACE, TOUCH } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { toDollars } from "@/values/money";

function getCouponDescription({ DISCOUNT, TYPE }: Partial<Promotion>): string {
  const { PERCENTAGE = 0, FLAT_FEE = 0 } = DISCOUNT ?? {};
  const cut = PERCENTAGE > 0 ? `${PERCENTAGE}%` : FLAT_FEE > 0 && toDollars(FLAT_FEE, true);
  const isForLines = TYPE === PROMOTION_TYPES.PRODUCT || TYPE === PROMOTION_TYPES.CATEGORY;
  return cut ? `${cut} discount on ${isForLines ? "some products!" : "the order!"}` : "";
}

interface PromotionProps {
  promotion: Partial<Promotion>;
  amount: string;
  /** It is on the ticket: a tap takes it off. */
  isApplied?: boolean;
  isFaded?: boolean;
  disabled: boolean;
  onPress: () => void;
}

export const PromotionRow = ({ promotion, amount, isApplied, isFaded, disabled, onPress }: PromotionProps) => (
  <Touchable disabled={disabled} onPress={onPress} style={[styles.row, isFaded && styles.faded]}>
    <View style={styles.wide}>
      <TaveText numberOfLines={1} style={styles.name}>
        {promotion.NAME ?? "Promotion"}
      </TaveText>
      <TaveText style={styles.description}>{getCouponDescription(promotion)}</TaveText>
    </View>
    <TaveText style={styles.name}>{amount}</TaveText>
    {isApplied && <Icon {...bin} />}
  </Touchable>
);

interface CouponProps {
  coupon: Partial<Promotion>;
  amount: string;
  onRemove: () => void;
}

export const CouponRow = ({ coupon, amount, onRemove }: CouponProps) => (
  <View style={styles.row}>
    <TaveText style={[styles.name, styles.wide]}>{`${coupon.CODE} (${amount})`}</TaveText>
    <TaveText style={[styles.description, styles.wide]}>{getCouponDescription(coupon)}</TaveText>
    <Icon {...bin} label={`Remove ${coupon.CODE}`} onTouch={onRemove} />
  </View>
);

export const CouponHeadings = () => (
  <View style={[styles.row, styles.headings]}>
    <TaveText style={[styles.description, styles.wide]}>Coupon</TaveText>
    <TaveText style={[styles.description, styles.wide]}>Description</TaveText>
    <View style={{ width: TOUCH }} />
  </View>
);

const bin = { name: "trash-alt", size: 20, color: COLORS.TICKET_BACK, width: TOUCH, height: TOUCH };

const styles = StyleSheet.create({
  row: {
    minHeight: 72,
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.L,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
  headings: { minHeight: TOUCH, marginTop: SPACE.XL },
  faded: { opacity: 0.4 },
  wide: { flex: 1 },
  name: { fontSize: 20, fontWeight: "500" },
  description: { fontSize: 16, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
});

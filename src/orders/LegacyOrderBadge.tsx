import { StyleSheet, View } from "react-native";
import { LEGACY_PLATFORMS, type LegacyOrder } from "@/records/legacyOrders";
import type { OrderType } from "@/records/menu";
import { WHITE } from "@/ui/colors";
import { TaveText } from "@/ui/text/TaveText";

type Badge = [label: string, color: string];

const DELIVERY = 2;
const OF_MENU = 5;
const WEB = 100;
const IN_STORE = 200;

/** By an order's `TYPE`, and by where it comes from. Null is the mobile app. */
export const TICKET_TYPE = new Map<number | null | undefined, Badge>([
  [null, ["Mobile", "#C34ACE"]],
  [undefined, ["For Here", "#188B5F"]],
  [WEB, ["Web", "#C34ACE"]],
  [IN_STORE, ["In Store", "#4acace"]],
  [0, ["For Here", "#188B5F"]],
  [1, ["To Go", "#313C54"]],
  [DELIVERY, ["Delivery", "#ef9072"]],
  [3, ["Pickup", "#F1C3BA"]],
]);

type Order = Partial<Pick<LegacyOrder, "TYPE" | "PLATFORM" | "IN_STORE" | "ORDER_TYPE_ID">>;

/** What kind an order of the older model is. */
export function LegacyOrderBadge({ order, orderTypes }: { order: Order; orderTypes: OrderType[] }) {
  const badge = findBadge(order, orderTypes);
  if (!badge) return null;
  return (
    <View style={[styles.badge, { backgroundColor: badge[1] }]}>
      <TaveText numberOfLines={1} style={styles.label}>
        {badge[0]}
      </TaveText>
    </View>
  );
}

function findBadge(order: Order, orderTypes: OrderType[]): Badge | undefined {
  if (order.TYPE === DELIVERY) return TICKET_TYPE.get(DELIVERY);
  if (order.PLATFORM === LEGACY_PLATFORMS.WEB) return TICKET_TYPE.get(WEB);
  if (order.IN_STORE) return TICKET_TYPE.get(IN_STORE);
  const type = order.TYPE === OF_MENU && orderTypes.find(({ ID }) => ID === order.ORDER_TYPE_ID);
  if (type) return [type.NAME, "#bad3f1"];
  return TICKET_TYPE.get(order.PLATFORM === LEGACY_PLATFORMS.MOBILE ? null : (order.TYPE ?? undefined));
}

const styles = StyleSheet.create({
  badge: { width: 155, height: 34, justifyContent: "center", paddingHorizontal: 8, borderRadius: 10 },
  label: { fontSize: 18, textAlign: "center", color: WHITE },
});

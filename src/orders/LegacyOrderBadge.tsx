/*
 * Picks a label and a color for an order and draws them as a badge, or draws nothing if no kind
 * fits. The first test in findBadge that matches decides, so their order matters; the fixed kinds
 * come from one map, the others from the order types passed in.
 */
import { StyleSheet, View } from "react-native";
import { LEGACY_PLATFORMS, type LegacyOrder } from "@/records/legacyOrders";
import type { OrderType } from "@/records/menu";
import { textOn } from "@/ui/colors";
import { TaveText } from "@/ui/text/TaveText";

type Badge = [label: string, color: string];

const DELIVERY = 2;
const OF_MENU = 5;
/**
 * These two are map keys for where an order comes from, kept clear of the TYPE numbers 0 to 3 in
 * the same map.
 */
const WEB = 100;
const IN_STORE = 200;

const GROUNDS = {
  ONLINE: "#C34ACE",
  FOR_HERE: "#188B5F",
  IN_STORE: "#4acace",
  TO_GO: "#313C54",
  DELIVERY: "#ef9072",
  PICKUP: "#F1C3BA",
  OF_MENU: "#bad3f1",
};

/** By an order's `TYPE`, and by where it comes from. Null is the mobile app. */
const TICKET_TYPE = new Map<number | null | undefined, Badge>([
  [null, ["Mobile", GROUNDS.ONLINE]],
  [undefined, ["For Here", GROUNDS.FOR_HERE]],
  [WEB, ["Web", GROUNDS.ONLINE]],
  [IN_STORE, ["In Store", GROUNDS.IN_STORE]],
  [0, ["For Here", GROUNDS.FOR_HERE]],
  [1, ["To Go", GROUNDS.TO_GO]],
  [DELIVERY, ["Delivery", GROUNDS.DELIVERY]],
  [3, ["Pickup", GROUNDS.PICKUP]],
]);

type Order = Partial<Pick<LegacyOrder, "TYPE" | "PLATFORM" | "IN_STORE" | "ORDER_TYPE_ID">>;

/** What kind an order of the older model is. */
export function LegacyOrderBadge({ order, orderTypes }: { order: Order; orderTypes: OrderType[] }) {
  const badge = findBadge(order, orderTypes);
  if (!badge) return null;
  return (
    <View style={[styles.badge, { backgroundColor: badge[1] }]}>
      <TaveText numberOfLines={1} style={[styles.label, { color: textOn(badge[1]) }]}>
        {badge[0]}
      </TaveText>
    </View>
  );
}

function findBadge(order: Order, orderTypes: OrderType[]): Badge | undefined {
  // Delivery wins over origin: a web order with TYPE 2 reads "Delivery", not "Web".
  if (order.TYPE === DELIVERY) return TICKET_TYPE.get(DELIVERY);
  if (order.PLATFORM === LEGACY_PLATFORMS.WEB) return TICKET_TYPE.get(WEB);
  if (order.IN_STORE) return TICKET_TYPE.get(IN_STORE);
  // False for other types, undefined if the list has no such ID. The map has no entry for 5, so an
  // unmatched order gets no badge unless it is from the mobile app.
  const type = order.TYPE === OF_MENU && orderTypes.find(({ ID }) => ID === order.ORDER_TYPE_ID);
  if (type) return [type.NAME, GROUNDS.OF_MENU];
  // Null is the map's key for mobile, so a null TYPE is turned into undefined and reads "For
  // Here".
  return TICKET_TYPE.get(order.PLATFORM === LEGACY_PLATFORMS.MOBILE ? null : (order.TYPE ?? undefined));
}

const styles = StyleSheet.create({
  badge: { width: 155, height: 34, justifyContent: "center", paddingHorizontal: 8, borderRadius: 10 },
  label: { fontSize: 18, textAlign: "center" },
});

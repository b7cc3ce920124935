import { useState } from "react";
import { StyleSheet, View } from "react-native";
import type { Time } from "@/records/common";
import type { TicketRecord } from "@/records/tickets";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { SpacedRow } from "./SpacedRow";

/** How far an order has come, as a line of stages that folds away. */
export function OrderStatus({ order }: { order: TicketRecord }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <View style={styles.tracker}>
      <SpacedRow>
        <TaveText>Order Tracker</TaveText>
        <SquareButton
          icon={isOpen ? "chevron-down" : "chevron-right"}
          label={isOpen ? "Hide the order tracker" : "Show the order tracker"}
          buttonSize={36}
          iconSize={16}
          onPress={() => setOpen(!isOpen)}
        />
      </SpacedRow>
      {isOpen && (
        <View role="list">
          {stagesOf(order).map(([title, subtitle, time], at) => (
            <View key={title} role="listitem" style={styles.stage}>
              {at > 0 && <View style={styles.connector} />}
              <View style={[styles.dot, (at === 0 || Boolean(time)) && styles.reached]} />
              <View style={styles.texts}>
                <TaveText style={styles.title}>{title}</TaveText>
                <TaveText style={styles.gray}>{subtitle}</TaveText>
              </View>
              <TaveText style={styles.gray}>{time ? dayjs(time).format("h:mm A") : "-"}</TaveText>
            </View>
          ))}
        </View>
      )}
    </View>
  );
}

type Stage = [title: string, subtitle: string, reached: Time | null];

function stagesOf({ DATE_SENT, DATE_STARTED, DATE_COMPLETED, DELIVERY }: TicketRecord): Stage[] {
  const inKitchen: Stage[] = [
    ["Order received", "Order has been received", DATE_SENT],
    ["Preparing items", "We are preparing your items", DATE_STARTED],
    ["Ready for delivery", DELIVERY ? "Waiting for delivery driver" : "Order ready for pickup", DATE_COMPLETED],
  ];
  if (!DELIVERY) return inKitchen;
  return [
    ...inKitchen,
    ["On the way", "Driver is headed your way", DELIVERY.DATE_STARTED],
    ["Arrived", "Driver is at address", DELIVERY.DATE_ARRIVED],
    ["Delivered", "Order is in your hands", DELIVERY.DATE_DELIVERED],
  ];
}

const DOT = 18;
const STAGE = 60;

const styles = StyleSheet.create({
  tracker: { marginTop: SPACE.XL },
  stage: { height: STAGE, flexDirection: "row", alignItems: "center", gap: SPACE.L },
  connector: {
    position: "absolute",
    top: -14,
    left: DOT / 2 - 1,
    width: 2,
    height: 28,
    backgroundColor: COLORS.BORDER,
  },
  dot: { width: DOT, height: DOT, borderRadius: DOT, borderWidth: 2, borderColor: COLORS.TEXT_GRAY },
  reached: { borderColor: COLORS.ACCENT, backgroundColor: COLORS.ACCENT },
  texts: { flex: 1 },
  title: { fontSize: 18, fontWeight: "500" },
  gray: { fontSize: 15, fontWeight: "400", color: COLORS.TEXT_DARK_GRAY },
});

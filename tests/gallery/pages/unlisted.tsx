/*
 * Shows order badges, two printer settings pages side by side and a button for the PIN dialog. The
 * badges come from a fixed list of partial orders, and the dialog is opened through a ref.
 */
import { useRef } from "react";
import { ScrollView, View } from "react-native";
import { BluetoothPrinterSettings } from "@/devices/settings/legacy/BluetoothPrinterSettings";
import { WifiPrinterSettings } from "@/devices/settings/legacy/WifiPrinterSettings";
import { AdminPinModal } from "@/devices/settings/readers/AdminPinModal";
import { LegacyOrderBadge } from "@/orders/LegacyOrderBadge";
import { exampleMenu } from "@/records/examples/menu";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { ignore } from "@/values/ignore";

/**
 * Each order sets just one of PLATFORM, IN_STORE or TYPE, so a badge shows the effect of that
 * field alone. The JSON text of an order is its key, so two equal entries would clash.
 */
const orders = [
  { PLATFORM: 0 },
  { PLATFORM: 3 },
  { IN_STORE: 1 as const },
  ...[0, 1, 2, 3, 5].map((TYPE) => ({ TYPE })),
];

/** What no menu leads to: two pages of printers, the administrator's PIN, and the badges of older orders. */
export default function Unlisted() {
  // Opening returns a promise, and its rejection goes to ignore, so it does not surface as an
  // unhandled one.
  const pin = useRef<AdminPinModal>(null);
  return (
    <ScrollView style={{ flex: 1 }} contentContainerStyle={{ padding: 24, gap: 24 }}>
      <View style={{ flexDirection: "row", flexWrap: "wrap", alignItems: "center", gap: 8 }}>
        {orders.map((order) => (
          <LegacyOrderBadge
            key={JSON.stringify(order)}
            order={{ ...order, ORDER_TYPE_ID: 5 }}
            orderTypes={exampleMenu.orderTypes}
          />
        ))}
        <TaveButton onPress={() => pin.current?.open().catch(ignore)}>Admin</TaveButton>
      </View>
      <View style={{ flexDirection: "row", gap: 48 }}>
        <View style={{ flex: 1 }}>
          <WifiPrinterSettings />
        </View>
        <View style={{ flex: 1 }}>
          <BluetoothPrinterSettings />
        </View>
      </View>
      <AdminPinModal ref={pin} />
    </ScrollView>
  );
}

/*
 * Fills the store with three failed prints for two printers once the page has mounted, then leaves
 * the display to FailedPrints, which gets no props.
 */
import { useEffect } from "react";
import { View } from "react-native";
import FailedPrints from "@/devices/printing/FailedPrints";
import { exampleDevices } from "@/records/examples";
import { exampleKitchenPrinter, exampleReceiptPrinter } from "@/records/examples/devices";
import { getStore } from "@/running";
import { updateFailedPrints } from "@/store/slices/hardware";

const kitchen = exampleKitchenPrinter(1, exampleDevices.front, "192.168.50.31");
const receipts = exampleReceiptPrinter(2, exampleDevices.front, "192.168.50.21");

export default function Page() {
  // The empty dependency list makes this run once, after the first render, so FailedPrints mounts
  // before these records arrive. Without a store, nothing is dispatched.
  useEffect(() => {
    const prints = [
      { ID: 1, printer: kitchen, what: "#41" },
      { ID: 2, printer: kitchen, what: "#42" },
      { ID: 3, printer: receipts, what: "#42" },
    ];
    getStore()?.dispatch(updateFailedPrints(prints.map((print) => ({ ...print, bytes: [1, 2] }))));
  }, []);
  return (
    <View style={{ flex: 1, backgroundColor: "#F6F6F6" }}>
      <FailedPrints />
    </View>
  );
}

import { type ComponentProps, useEffect, useState } from "react";
import { View } from "react-native";
import CheckoutScreen from "@/checkout/CheckoutScreen";
import { fetchLineItem } from "@/pricing/lines";
import { exampleDevices, exampleSettings } from "@/records/examples";
import { exampleReceiptPrinter } from "@/records/examples/devices";
import { exampleMenu } from "@/records/examples/menu";
import { examplePrompt } from "@/records/examples/offers";
import { exampleProducts } from "@/records/examples/products";
import { exampleTicket } from "@/records/examples/tickets";
import { addCartLine } from "@/store/actions/cart/cart";
import { prepareTicket } from "@/store/actions/checkout/prepareTicket";
import { setupStore } from "@/store/setupStore";
import { updateCheckout } from "@/store/slices/checkout";
import { updatePrinters, updateSocketConnected, updateWifiReader } from "@/store/slices/hardware";
import { updateMenu } from "@/store/slices/menu";
import { updateShop } from "@/store/slices/shop";
import { TaveButton } from "@/ui/buttons/TaveButton";

const { dispatch } = setupStore();

const navigation = { addListener: () => () => {}, getParent: () => undefined } as unknown as ComponentProps<
  typeof CheckoutScreen
>["navigation"];

/** Paying for two drinks. There is no back office: cash is taken offline, or look at the receipt. */
export default function Checkout() {
  const [isReady, setReady] = useState(false);
  useEffect(() => {
    dispatch(updateMenu(exampleMenu));
    dispatch(updateShop({ device: exampleDevices.front, settings: exampleSettings, prompts: [examplePrompt] }));
    dispatch(updatePrinters([exampleReceiptPrinter(1, exampleDevices.front, "192.168.1.31")]));
    dispatch(updateSocketConnected(true));
    dispatch(updateWifiReader(true));
    for (const product of [exampleProducts.latte, exampleProducts.icedLatte]) {
      dispatch(addCartLine(fetchLineItem({ product })));
    }
    dispatch(prepareTicket());
    setReady(true);
  }, []);
  const showReceipt = () => {
    const ticket = { ...exampleTicket(), POINTS_EARNED: 9, LAST_FOUR: "4242" };
    dispatch(updateCheckout({ step: "RECEIPT", ticket }));
  };
  return (
    isReady && (
      <>
        <CheckoutScreen navigation={navigation} />
        <View style={{ flexDirection: "row", justifyContent: "flex-end", gap: 8 }}>
          <TaveButton alt onPress={() => dispatch(updateSocketConnected(false))}>
            Cut the line
          </TaveButton>
          <TaveButton alt onPress={showReceipt}>
            Paid
          </TaveButton>
        </View>
      </>
    )
  );
}

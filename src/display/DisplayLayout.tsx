import { createNativeStackNavigator } from "@react-navigation/native-stack";
import { useEffect } from "react";
import { onBackButton } from "@/platform/backButton";
import { KeepAwake } from "@/platform/KeepAwake";
import { launchScreen } from "@/platform/launchScreen";
import type { DisplayRoutes } from "@/records/routes";
import { stackOptions } from "@/ui/layout/stackOptions";
import DisplayCartScreen from "./cart/DisplayCartScreen";
import DisplayRewardsScreen from "./cart/DisplayRewardsScreen";
import DisplayEntryScreen from "./DisplayEntryScreen";
import DisplayOrderComplete from "./DisplayOrderComplete";
import DisplayScreen from "./DisplayScreen";
import { GuestClock } from "./GuestClock";
import DisplayCardScreen from "./pay/DisplayCardScreen";
import DisplayCustomTipScreen from "./pay/DisplayCustomTipScreen";
import DisplayLoadingScreen from "./pay/DisplayLoadingScreen";
import DisplayReceiptScreen from "./pay/DisplayReceiptScreen";
import DisplaySignatureScreen from "./pay/DisplaySignatureScreen";
import DisplayTipScreen from "./pay/DisplayTipScreen";
import DisplayEmailScreen from "./typing/DisplayEmailScreen";
import DisplayNewPatronScreen from "./typing/DisplayNewPatronScreen";
import DisplayPhoneScreen from "./typing/DisplayPhoneScreen";

const Stack = createNativeStackNavigator<DisplayRoutes>();

/** The customer's side of a register. It is drawn anew with every move: what must last belongs to the start-up. */
export default function DisplayLayout() {
  useEffect(() => void launchScreen.hide(), []);
  useEffect(() => onBackButton(() => true), []); // a customer's swipe from the edge would put the app away
  return (
    <>
      <KeepAwake />
      <Stack.Navigator
        screenOptions={stackOptions}
        layout={({ children, state }) => (
          <>
            {children}
            <GuestClock screen={state.routes[state.index]!.name} />
          </>
        )}
      >
        <Stack.Screen name="Entry" component={DisplayEntryScreen} />
        <Stack.Screen name="Loading" component={DisplayLoadingScreen} />
        <Stack.Screen name="Home" component={DisplayScreen} />
        <Stack.Screen name="Cart" component={DisplayCartScreen} />
        <Stack.Screen name="Rewards" component={DisplayRewardsScreen} />
        <Stack.Screen name="Card" component={DisplayCardScreen} />
        <Stack.Screen name="Tip" component={DisplayTipScreen} />
        <Stack.Screen name="Custom" component={DisplayCustomTipScreen} />
        <Stack.Screen name="Receipt" component={DisplayReceiptScreen} />
        <Stack.Screen name="Phone" component={DisplayPhoneScreen} />
        <Stack.Screen name="Email" component={DisplayEmailScreen} />
        <Stack.Screen name="New" component={DisplayNewPatronScreen} />
        <Stack.Screen name="Signature" component={DisplaySignatureScreen} />
        <Stack.Screen name="Complete" component={DisplayOrderComplete} />
      </Stack.Navigator>
    </>
  );
}

/*
 * Sets up the native stack of the sale: Cart comes first and is therefore the initial screen,
 * beside Checkout and Barcode. Checkout's module is required only once that screen is rendered.
 */
import { createNativeStackNavigator } from "@react-navigation/native-stack";
import type { RegisterRoutes } from "@/records/routes";
import { stackOptions } from "@/ui/layout/stackOptions";
import RegisterScreen from "./RegisterScreen";
import BarcodeScreen from "./scanner/BarcodeScreen";

/**
 * Created once, outside the component; a new navigator on each render would remount its screens
 * and lose their state.
 */
const Stack = createNativeStackNavigator<RegisterRoutes>();

/** Selling, from the first tap to the receipt. */
export const RegisterLayout = () => (
  <Stack.Navigator screenOptions={stackOptions}>
    <Stack.Screen name="Cart" component={RegisterScreen} />
    <Stack.Screen name="Checkout" getComponent={() => require("@/checkout/CheckoutScreen").default} />
    <Stack.Screen name="Barcode" component={BarcodeScreen} />
  </Stack.Navigator>
);

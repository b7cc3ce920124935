import { createStackNavigator } from "@react-navigation/stack";
import CheckoutScreen from "@/checkout/CheckoutScreen";
import type { RegisterRoutes } from "@/records/routes";
import { stackOptions } from "@/ui/layout/stackOptions";
import RegisterScreen from "./RegisterScreen";
import BarcodeScreen from "./scanner/BarcodeScreen";

const Stack = createStackNavigator<RegisterRoutes>();

/** Selling, from the first tap to the receipt. */
export const RegisterLayout = () => (
  <Stack.Navigator screenOptions={stackOptions}>
    <Stack.Screen name="Cart" component={RegisterScreen} />
    <Stack.Screen name="Checkout" component={CheckoutScreen} />
    <Stack.Screen name="Barcode" component={BarcodeScreen} />
  </Stack.Navigator>
);

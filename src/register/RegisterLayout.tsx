import { createStackNavigator } from "@react-navigation/stack";
import type { RegisterRoutes } from "@/app/routes";
import CheckoutScreen from "@/checkout/CheckoutScreen";
import { stackOptions } from "@/ui/stackOptions";
import BarcodeScreen from "./BarcodeScreen";
import RegisterScreen from "./RegisterScreen";

const Stack = createStackNavigator<RegisterRoutes>();

/** Selling, from the first tap to the receipt. */
export const RegisterLayout = () => (
  <Stack.Navigator screenOptions={stackOptions}>
    <Stack.Screen name="Cart" component={RegisterScreen} />
    <Stack.Screen name="Checkout" component={CheckoutScreen} />
    <Stack.Screen name="Barcode" component={BarcodeScreen} />
  </Stack.Navigator>
);

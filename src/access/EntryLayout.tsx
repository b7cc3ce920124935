import { createNativeStackNavigator, type NativeStackScreenProps } from "@react-navigation/native-stack";
import type { EntryRoutes, Routes } from "@/records/routes";
import { stackOptions } from "@/ui/layout/stackOptions";
import { LandingScreen } from "./LandingScreen";
import { LoadingScreen } from "./LoadingScreen";
import PhoneScreen from "./PhoneScreen";
import TokenScreen from "./TokenScreen";

const Stack = createNativeStackNavigator<EntryRoutes>();

/**
 * What a signed-out device shows. It opens on the spinner, until the start-up has decided: a register that starts needs
 * no more of it.
 */
export function EntryLayout({ route }: NativeStackScreenProps<Routes, "Entry">) {
  if (!route.params) return <LoadingScreen />;
  return (
    <Stack.Navigator screenOptions={stackOptions}>
      <Stack.Screen name="Loading" component={LoadingScreen} />
      <Stack.Screen name="Landing" component={LandingScreen} />
      <Stack.Screen name="Phone" component={PhoneScreen} />
      <Stack.Screen name="Token" component={TokenScreen} />
    </Stack.Navigator>
  );
}

import type { StackScreenProps } from "@react-navigation/stack";
import SetupScreen from "@/access/SetupScreen";
import DisplayLayout from "@/display/DisplayLayout";
import KioskLayout from "@/kiosk/KioskLayout";
import type { Routes } from "@/records/routes";
import { AppDrawer } from "./AppDrawer";

export { askToLogOut } from "./AppDrawer";

export function SignedInScreen({ route, navigation }: StackScreenProps<Routes>) {
  switch (route.name) {
    case "Setup":
      return <SetupScreen navigation={navigation} />;
    case "Main":
      return <AppDrawer />;
    case "Kiosk":
      return <KioskLayout />;
    case "Display":
      return <DisplayLayout />;
  }
}

import type { NativeStackNavigationProp } from "@react-navigation/native-stack";
import type { KioskRoutes } from "@/records/routes";
import type { KioskOutcome } from "@/store/actions/kiosk/kioskTicket";
import type { Connected } from "@/store/setupReduxConnection";

export type KioskNavigation = NativeStackNavigationProp<KioskRoutes>;

/** Of every screen of the kiosk. */
export interface KioskProps extends Connected<"kiosk"> {
  navigation: KioskNavigation;
}

export type Resettable = Pick<KioskNavigation, "reset">;

/** Replaces all screens. The last one is in front. */
export const resetTo = (navigation: Resettable, ...names: (keyof KioskRoutes)[]) =>
  navigation.reset({ index: names.length - 1, routes: names.map((name) => ({ name })) });

const stacks: Record<KioskOutcome, (keyof KioskRoutes)[]> = {
  confirmed: ["Confirm"],
  unconfirmed: ["Home", "Kiosk", "Cart", "Card"],
  open: ["Home", "Kiosk", "Cart"],
};

/** Unless the customer has left meanwhile: the next one orders. */
export const showOutcome = (navigation: KioskNavigation, outcome: KioskOutcome) =>
  navigation.isFocused() && resetTo(navigation, ...stacks[outcome]);

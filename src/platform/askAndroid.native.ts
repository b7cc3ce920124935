import {
  type Permission,
  PermissionsAndroid,
  type Rationale,
  type TurboModule,
  TurboModuleRegistry,
} from "react-native";
import { systemAlert } from "./alert";

interface Permissions extends TurboModule {
  shouldShowRequestPermissionRationale(permission: Permission): Promise<boolean>;
}

/**
 * Asks for what Android protects. Whoever has refused it before reads first what it is for. The library would say so in
 * an alert of its own, which closes the one that is being read: at the start, what became of a sale.
 */
export async function askAndroid(permission: Permission, why: Rationale): Promise<boolean> {
  const system = TurboModuleRegistry.get<Permissions>("PermissionsAndroid");
  if ((await system?.shouldShowRequestPermissionRationale?.(permission)) && !(await explain(why))) return false;
  return (await PermissionsAndroid.request(permission)) === PermissionsAndroid.RESULTS.GRANTED;
}

/** Resolves with false when the answer is "Cancel", where that is offered. */
const explain = ({ title, message, buttonPositive, buttonNegative }: Rationale) =>
  new Promise<boolean>((resolve) => {
    const goOn = () => resolve(true);
    const cancel = buttonNegative ? [{ text: buttonNegative, onPress: () => resolve(false) }] : [];
    systemAlert(title, message, [...cancel, { text: buttonPositive, onPress: goOn }], goOn);
  });

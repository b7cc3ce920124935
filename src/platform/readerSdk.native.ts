import {
  type PaymentIntent,
  type PaymentIntentResultType,
  type Reader,
  useStripeTerminal,
} from "@stripe/stripe-terminal-react-native";
import { isDevice } from "expo-device";
import { type Permission, PermissionsAndroid, Platform } from "react-native";
import { askAndroid } from "./askAndroid";
import type { ReaderResult, ReaderSdk } from "./contracts";

/** The SDK of the `CardProcessor` around. Its operations stay the same from one drawing to the next. */
export function useReaderSdk(): ReaderSdk {
  const sdk = useStripeTerminal();
  return {
    askPermission,
    isAllowed,
    initialize: async () => sdk.getIsInitialized() || sdk.initialize(),
    addListener(event, handler) {
      const subscription = sdk.emitter?.addListener(event, handler);
      return () => subscription?.remove();
    },
    discoverReaders: () => sdk.discoverReaders({ discoveryMethod: "bluetoothScan", simulated: !isDevice }),
    cancelDiscovering: sdk.cancelDiscovering,
    connectBluetoothReader: (reader, locationId) =>
      sdk.connectReader({
        discoveryMethod: "bluetoothScan",
        autoReconnectOnUnexpectedDisconnect: true,
        locationId,
        reader: reader as Reader.Type, // one that it has reported
      }),
    disconnectReader: async () => (await sdk.getConnectedReader()) && sdk.disconnectReader(),
    installAvailableUpdate: sdk.installAvailableUpdate,
    retrievePaymentIntent: (secret) => sdk.retrievePaymentIntent(secret).then(toResult),
    collectPaymentMethod: (intent, skipTipping) =>
      sdk.collectPaymentMethod({ paymentIntent: intent as PaymentIntent.Type, skipTipping }).then(toResult),
    cancelCollectPaymentMethod: sdk.cancelCollectPaymentMethod,
    confirmPaymentIntent: (intent) =>
      sdk.confirmPaymentIntent({ paymentIntent: intent as PaymentIntent.Type }).then(toResult),
  };
}

function toResult({ paymentIntent, error }: PaymentIntentResultType): ReaderResult {
  if (!error) return { paymentIntent };
  const code = String(error.code);
  return { error: { message: error.message, code, isDecline: code.includes("DECLINED") } };
}

const { ACCESS_COARSE_LOCATION, ACCESS_FINE_LOCATION, BLUETOOTH_CONNECT, BLUETOOTH_SCAN } =
  PermissionsAndroid.PERMISSIONS;

// Until Android 12, whoever may know the exact place may use Bluetooth. Since then it has permissions of its own, and
// the exact place is refused to those who don't need it.
const hasBluetoothPermissions = Number(Platform.Version) >= 31;
const permissions = {
  location: hasBluetoothPermissions ? ACCESS_COARSE_LOCATION : ACCESS_FINE_LOCATION,
  connect: hasBluetoothPermissions ? BLUETOOTH_CONNECT : null,
  scan: hasBluetoothPermissions ? BLUETOOTH_SCAN : null,
};

/** Questions that stand open. Android refuses a second one by itself. */
const open = new Map<Permission, Promise<boolean>>();

const isAllowed: ReaderSdk["isAllowed"] = async (name) => {
  const permission = permissions[name];
  return Platform.OS !== "android" || !permission || PermissionsAndroid.check(permission);
};

const askPermission: ReaderSdk["askPermission"] = async (name, title, message) => {
  const permission = permissions[name];
  if (Platform.OS !== "android" || !permission) return true;
  const answer = open.get(permission) ?? askAndroid(permission, { title, message, buttonPositive: "OK" });
  open.set(permission, answer);
  try {
    return await answer;
  } finally {
    open.delete(permission);
  }
};

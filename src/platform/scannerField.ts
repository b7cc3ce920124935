import type { TextInput } from "react-native";

/** On a tablet, the unseen field that takes a barcode scanner's keys. It has the focus, but nobody is typing in it. */
export const scannerField: { current: TextInput | null } = { current: null };

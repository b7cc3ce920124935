import type { TextInput } from "react-native";

export const openKeyboard = (field: TextInput | null): void => field?.focus();

/** A browser can't tell, and whoever uses one has keys. */
export const useMissingKeyboard = (): boolean => false;

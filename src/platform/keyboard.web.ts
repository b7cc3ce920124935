import type { TextInput } from "react-native";

export const openKeyboard = (field: TextInput | null): void => field?.focus();

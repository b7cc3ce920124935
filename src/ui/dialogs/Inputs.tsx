import { View, type ViewProps } from "react-native";

/**
 * What can be changed in a dialog. While it is being sent it takes no tap: another choice would look saved, too, once the
 * dialog has closed.
 */
export const Inputs = ({ isSending, ...props }: ViewProps & { isSending?: boolean }) => (
  <View {...props} pointerEvents={isSending ? "none" : "auto"} />
);

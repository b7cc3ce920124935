import { useContext, useEffect } from "react";
import { View, type ViewProps } from "react-native";
import { OwnSheet } from "./Unsaved";

/**
 * What can be changed in a dialog. While it is being sent it takes no tap: another choice would look saved, too, once the
 * dialog has closed.
 */
export function Inputs({ isSending = false, ...props }: ViewProps & { isSending?: boolean }) {
  const sheet = useContext(OwnSheet);
  useEffect(() => {
    if (sheet) sheet.isSending = isSending;
  }, [sheet, isSending]);
  return <View {...props} pointerEvents={isSending ? "none" : "auto"} />;
}

import { removeListener, startOtpListener } from "react-native-otp-verify";
import { ignore } from "@/values/ignore";

/** Hands over the text message that the system lets this app read, without a permission. Returns how to stop waiting. */
export function onTextMessage(handle: (text: string) => void): () => void {
  startOtpListener((text) => {
    removeListener();
    handle(text);
  }).catch(ignore); // no such service on this tablet: the code is typed by hand
  return removeListener;
}

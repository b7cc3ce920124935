import { systemAlert as showAboveAll } from "@/platform/systemAlert"; // as "./", plain Node would miss the browser side
import type { SystemAlert } from "./contracts";
import { tellInApp } from "./notices";

/**
 * Tells something or, with several `buttons`, asks. Only a question is the system's own, above everything: a message may
 * name a guest or a sum, and so lies below the register's lock until somebody opens that and reads it.
 */
export const systemAlert: SystemAlert = (title, message, buttons = [{ text: "OK" }], onDismiss) => {
  const [first, ...others] = buttons;
  const notice = { title, message, button: first?.text ?? "OK", onRead: first?.onPress ?? onDismiss };
  if (others.length > 0 || !tellInApp(notice)) showAboveAll(title, message, buttons, onDismiss);
};

import { Alert, Platform } from "react-native";
import { appState } from "./appState";
import type { SystemAlert } from "./contracts";
import { noteAlertLeft } from "./press.native";

/** Those without an answer, in the order in which they were raised. */
const open: Parameters<SystemAlert>[] = [];
/** Counts the times that one was shown. */
let showing = 0;
let isShown = false;

/** So soon nobody has read an alert: the second tap of a double tap has hit beside it. */
const UNREAD_MS = 500;

/**
 * Android has room for one alert: another closes it unread. One that is raised while the app is away never shows, and
 * never answers. So they show one after another, and only in front.
 */
export const systemAlert: SystemAlert = (...alert) => {
  if (open.push(alert) === 1) show();
};

appState.onChange(() => {
  // On Android one may have been raised just as the app went away. It is shown anew, which closes the one before.
  if (!isShown || Platform.OS === "android") show();
});

function show(): void {
  if (!open[0] || appState.current() !== "active") return;
  const [title, message, buttons = [{ text: "OK" }], onDismiss] = open[0];
  const shown = ++showing;
  const answerWith = (then?: () => void) => () => {
    if (shown !== showing) return;
    noteAlertLeft();
    showing++;
    isShown = false;
    open.shift();
    then?.();
    if (!isShown) show();
  };
  const leave = answerWith(onDismiss);
  const shownAt = Date.now();
  const isUnread = () => shown === showing && Math.abs(Date.now() - shownAt) < UNREAD_MS;
  isShown = true;
  Alert.alert(
    title,
    message,
    buttons.map((button) => ({ ...button, onPress: answerWith(button.onPress) })),
    { cancelable: true, onDismiss: () => (isUnread() ? show() : leave()) },
  );
}

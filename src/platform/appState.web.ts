/*
 * Derives the app's state from the page's visibility: hidden means "background", all else
 * "active", and without a document nothing is ever reported.
 */
import type { AppState } from "./contracts";

const isBrowser = typeof document !== "undefined";
const current = () => (isBrowser && document.visibilityState === "hidden" ? "background" : "active");

export const appState: AppState = {
  current,
  onChange(listener) {
    if (!isBrowser) return () => {};
    const changed = () => listener(current());
    document.addEventListener("visibilitychange", changed);
    return () => document.removeEventListener("visibilitychange", changed);
  },
};

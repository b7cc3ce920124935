/*
 * Reads window and colour scheme from the browser; without a document it reports fixed sizes and a
 * light scheme, and subscribing does nothing.
 */
import type { AppWindow } from "./contracts";

const isBrowser = typeof document !== "undefined";
const darkScheme = isBrowser ? matchMedia("(prefers-color-scheme: dark)") : null;

const size = () => ({
  window: isBrowser ? { width: innerWidth, height: innerHeight } : { width: 1280, height: 800 },
  screen: isBrowser ? { width: screen.width, height: screen.height } : { width: 1280, height: 800 },
});

export const appWindow: AppWindow = {
  size,
  isDark: () => darkScheme?.matches ?? false,
  onResize(listener) {
    if (!isBrowser) return () => {};
    // The event carries no sizes, so they are measured anew.
    const changed = () => listener(size());
    addEventListener("resize", changed);
    return () => removeEventListener("resize", changed);
  },
  onAppearance(listener) {
    const changed = (event: MediaQueryListEvent) => listener(event.matches);
    darkScheme?.addEventListener("change", changed);
    return () => darkScheme?.removeEventListener("change", changed);
  },
  forceLight() {
    // Affects what the browser draws itself; the media query, and so isDark, still follows the
    // system.
    if (isBrowser) document.documentElement.style.colorScheme = "light";
  },
};

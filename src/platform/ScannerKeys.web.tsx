import { useEffect } from "react";
import type { ScannerKeysProps } from "./contracts";

/** The keys of a scan follow one another faster than anybody types. */
const PAUSE = 100;

/** Listens to the keys of a barcode scanner while no text field has the focus. Draws nothing. */
export function ScannerKeys({ onKey }: ScannerKeysProps) {
  useEffect(() => {
    let last = Number.NEGATIVE_INFINITY;
    const listen = (event: KeyboardEvent) => {
      if (isTextField(document.activeElement)) return;
      const isWithinScan = event.timeStamp - last < PAUSE;
      const isSpace = event.key === "Enter" || event.key === " ";
      if (isSpace && !isWithinScan) return; // somebody presses the button that has the focus
      if (!isSpace && event.key.length !== 1) return; // Shift and its like
      if (event.ctrlKey || event.metaKey || event.altKey) return;
      last = event.timeStamp;
      if (isSpace) {
        // The scanner's closing Enter would press whatever was tapped last once more.
        event.preventDefault();
        event.stopImmediatePropagation();
      }
      onKey(event.key === "Enter" ? "\n" : event.key);
    };
    window.addEventListener("keydown", listen, { capture: true });
    return () => window.removeEventListener("keydown", listen, { capture: true });
  }, [onKey]);
  return null;
}

const isTextField = (element: Element | null) =>
  element instanceof HTMLTextAreaElement ||
  element instanceof HTMLInputElement ||
  (element instanceof HTMLElement && element.isContentEditable);

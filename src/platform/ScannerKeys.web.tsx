import { useEffect } from "react";
import type { ScannerKeysProps } from "./contracts";

/** The keys of a scan follow one another faster than anybody types. */
const PAUSE = 100;

/** Listens to the keys of a barcode scanner while no text field has the focus. Draws nothing. */
export function ScannerKeys({ onKey }: ScannerKeysProps) {
  useEffect(() => {
    let last = Number.NEGATIVE_INFINITY;
    const listen = (event: KeyboardEvent) => {
      if (isTextField(document.activeElement) || event.ctrlKey || event.metaKey || event.altKey) return;
      const isWithinScan = event.timeStamp - last < PAUSE;
      const isEnter = event.key === "Enter";
      if (event.key === "Escape") last = Number.NEGATIVE_INFINITY; // no scanner has it: the next Enter is somebody's own
      if (isEnter ? !isWithinScan : event.key.length !== 1) return; // pressed by somebody, or Shift and its like
      last = event.timeStamp;
      // What was tapped last still has the focus: the scanner's closing Enter would press it once more.
      if (isWithinScan && document.activeElement instanceof HTMLElement) document.activeElement.blur();
      onKey(isEnter ? "\n" : event.key);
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

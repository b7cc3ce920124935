import { useEffect } from "react";
import { onBackButton } from "@/platform/backButton";

/** While a list or a menu is open, the back button closes it, and nothing else. */
export function useBackButton(isOpen: boolean, setOpen: (isOpen: false) => void): void {
  useEffect(() => {
    if (!isOpen) return;
    return onBackButton(() => {
      setOpen(false);
      return true;
    });
  }, [isOpen, setOpen]);
}

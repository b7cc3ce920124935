import { useEffect, useRef } from "react";
import { useSelector } from "react-redux";
import type { RootState } from "@/store/reducer";

/** Runs each time the connection to the back office has come back. */
export function useReconnect(react: () => void): void {
  const isOnline = useSelector(({ hardware }: RootState) => hardware.connected);
  const wasOnline = useRef(isOnline);
  useEffect(() => {
    const isBack = isOnline && !wasOnline.current;
    wasOnline.current = isOnline;
    if (isBack) react();
  });
}

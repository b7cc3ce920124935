import { useEffect, useRef } from "react";
import { useSelector } from "react-redux";
import type { RootState } from "@/store/reducer";

/** Runs when the register locks or changes hands. */
export function useHandover(react: () => void): void {
  const cashier = useSelector(({ shop }: RootState) => shop.employee?.ID);
  const last = useRef(cashier);
  useEffect(() => {
    if (cashier === last.current) return;
    last.current = cashier;
    react();
  });
}

import { useState } from "react";
import { getStore } from "@/running";
import { useHandover } from "../fields/useHandover";

/**
 * Stands beside whatever a PIN has opened, for as long as that is open, and ends it when the register locks or changes
 * hands: whoever comes next hasn't given that PIN.
 *
 *     {isAdmitted && <UntilLock end={leaveScreen} />}
 */
export function UntilLock({ end }: { end: () => void }) {
  useHandover(end);
  return null;
}

/**
 * Stands in a question, and ends it when whoever was asked leaves the register. One that was asked while nobody was signed
 * in waits for the next employee.
 */
export function UntilAskerLeaves({ end }: { end: () => void }) {
  const [asker] = useState(() => getStore()?.getState().shop.employee);
  useHandover(() => {
    if (asker) end();
  });
  return null;
}

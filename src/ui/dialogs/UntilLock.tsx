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

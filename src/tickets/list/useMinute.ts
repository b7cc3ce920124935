import { useEffect, useState } from "react";
import { officeTime } from "@/backoffice/officeTime";
import type { Time } from "@/records/common";

const TICK_MS = 15_000;

/** The time, for what tells minutes: it draws its component anew a few times in each. */
export function useMinute(): Time {
  const [now, setNow] = useState(officeTime);
  useEffect(() => {
    const timer = setInterval(() => setNow(officeTime()), TICK_MS);
    return () => clearInterval(timer);
  }, []);
  return now;
}

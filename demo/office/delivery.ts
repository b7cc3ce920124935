// The café's own deliveries.
import type { Call } from "../call";

export const deliveryCache = (_: Call) => ({ deliveryGroups: [], deliveryZones: [], deliveryRuns: [] });

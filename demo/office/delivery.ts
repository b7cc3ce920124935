// The café's own deliveries.
import type { Call } from "../call";
import { exampleZones } from "../seed/zones";

export const deliveryCache = (_: Call) => ({ deliveryGroups: [], deliveryZones: exampleZones, deliveryRuns: [] });

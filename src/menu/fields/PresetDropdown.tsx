import { useEffect, useState } from "react";
import { fetchModifierPresets } from "@/backoffice/products";
import type { ModifierPreset } from "@/records/menu";
import { ModalDropdown } from "@/ui/fields/ModalDropdown";
import { ignore } from "@/values/ignore";
import type { Bound } from "./bound";

/** Chooses among the back office's ready-made modifier groups of one `type`. They are read each time it comes up. */
export function PresetDropdown({ type, ...props }: Bound & { type: number }) {
  const [presets, setPresets] = useState<ModifierPreset[]>([]);
  useEffect(() => void fetchModifierPresets().then((reply) => setPresets(reply ?? []), ignore), []);
  const data = presets
    .filter(({ TYPE }) => TYPE === type)
    .map(({ ID, NAME, INTERNAL_NAME }) => ({
      value: ID,
      label: INTERNAL_NAME ? `${NAME} - (${INTERNAL_NAME})` : NAME,
    }));
  return <ModalDropdown {...props} label="Sizing options" placeholder="Select preset" data={data} />;
}

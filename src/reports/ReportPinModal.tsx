import type { Ref } from "react";
import { PinPrompt } from "@/settings/PinPrompt";

export type ReportPinModal = PinPrompt;

/** Asks whose reports to show. */
export const ReportPinModal = (props: { ref: Ref<PinPrompt>; onSubmit: (pin: string) => void }) => (
  <PinPrompt {...props} title="Enter Employee Pin" label="Enter employee pin" placeholder="Ex. 12345" />
);

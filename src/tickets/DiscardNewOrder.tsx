import type { Ref } from "react";
import type { RootState } from "@/store/reducer";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";

/** Whether something has been rung up that lies in no ticket yet. */
export const hasNewOrder = ({ cart }: Pick<RootState, "cart">): boolean =>
  cart.ticket === null && cart.items.length > 0;

/** Asks before another ticket takes its place. */
export const DiscardNewOrder = ({ ref }: { ref: Ref<ConfirmModal> }) => (
  <ConfirmModal
    ref={ref}
    title="Discard New Order?"
    message="What has been rung up is not saved. It is gone once you open another ticket."
  />
);

import type { Ref } from "react";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";

interface Props {
  ref?: Ref<ConfirmModal>;
  title: string;
  message: string;
  /** There is no screen yet where a drawer could be set up. */
  hideSetup?: boolean;
}

/** Warns that cash is about to be taken without an open drawer. The answer is true for "Setup Drawer". */
export const ConfirmCashModal = ({ hideSetup, ...texts }: Props) => (
  <ConfirmModal {...texts} icon="money-bill-wave" no="Ignore Warning" yes={hideSetup ? null : "Setup Drawer"} />
);

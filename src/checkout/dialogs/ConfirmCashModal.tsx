import type { Ref } from "react";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";

interface Props {
  ref?: Ref<ConfirmModal>;
  title: string;
  message: string;
}

/** Warns that cash is about to be taken without an open drawer. The answer is true for "Setup Drawer". */
export const ConfirmCashModal = (texts: Props) => (
  <ConfirmModal {...texts} icon="money-bill-wave" no="Ignore Warning" yes="Setup Drawer" />
);

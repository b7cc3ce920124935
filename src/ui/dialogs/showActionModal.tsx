import { type ActionItem, ActionModal } from "./ActionModal";
import { showModal } from "./showModal";

/** Offers a few actions. Resolves with the id of the one touched; left without one, never. */
export const showActionModal = (actions: ActionItem[]) =>
  showModal<ActionModal, ActionItem["id"]>(
    (props) => <ActionModal {...props} />,
    (dialog) => dialog.open(actions),
  );

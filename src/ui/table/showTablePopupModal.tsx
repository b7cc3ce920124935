import { showModal } from "../dialogs/showModal";
import { type PopoutTable, TablePopoutModal } from "./TablePopoutModal";

/** Shows tables under a title. */
export const showTablePopupModal = (label: string, tables: PopoutTable[]) =>
  void showModal<TablePopoutModal>(
    (props) => <TablePopoutModal {...props} />,
    (dialog) => dialog.open(label, tables),
  );

import { showModal } from "./showModal";
import { TextViewModal } from "./TextViewModal";

/** Shows a longer text to read. */
export const showTextViewModal = (label: string, text: string) =>
  void showModal<TextViewModal>(
    (props) => <TextViewModal {...props} />,
    (dialog) => dialog.open(label, text),
  );

import type { ComponentProps } from "react";
import { showModal } from "./showModal";
import { TextFieldModal } from "./TextFieldModal";

/** Asks for a line of text. Resolves with the one submitted; left without, never. */
export const showTextFieldModal = (text: string, options: Omit<ComponentProps<typeof TextFieldModal>, "ref"> = {}) =>
  showModal<TextFieldModal, string>(
    (props) => <TextFieldModal {...options} {...props} />,
    (dialog) => dialog.open(text),
  );

import { createContext, useContext } from "react";
import { useSelector } from "react-redux";
import type { RootState } from "@/store/reducer";
import { Questions } from "./Questions";

/** Set below the app's root, which has a container of its own. */
export const HasContainer = createContext(false);

/**
 * Draws the dialogs that code asked for with `showAlert` and its like. One at the root serves the whole app: in a
 * dialog that closes it would take the next question with it. Any other draws only where that one is missing.
 */
export default function ModalContainer() {
  return useContext(HasContainer) ? null : <Modals />;
}

function Modals() {
  const modals = useSelector((state: RootState) => state.layout.modals);
  return (
    <>
      {modals.map(({ id, Component }) => (
        <Component key={id} />
      ))}
      <Questions />
    </>
  );
}

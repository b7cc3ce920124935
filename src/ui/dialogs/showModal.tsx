import type { ReactElement, Ref } from "react";
import { getStore } from "@/running";
import { addModal } from "@/store/slices/layout";
import { randomString } from "@/values/ids";
import { asyncTimeout } from "@/values/wait";

/** What a dialog gets that code asks for: its place in the store's list, and the way back to whoever asked. */
interface ModalProps<Dialog> {
  id: string;
  ref: Ref<Dialog>;
}

type Draw<Dialog> = (props: ModalProps<Dialog>) => ReactElement;

/**
 * Draws a dialog from anywhere, opens it and gives its answer. Whoever asked waits for ever when there is none.
 *
 *     showModal<PickerModal>((props) => <PickerModal {...props} type="TIME" />, (picker) => picker.open(time))
 */
export const showModal = <Dialog, Answer = unknown>(
  draw: Draw<Dialog>,
  open: (dialog: Dialog) => Answer | Promise<Answer>,
): Promise<Answer> =>
  new Promise((resolve) => {
    showModalOrFail(draw, open).then(resolve, () => {});
  });

/** As `showModal`, but fails when the dialog says so. */
export async function showModalOrFail<Dialog, Answer>(
  draw: Draw<Dialog>,
  open: (dialog: Dialog) => Answer | Promise<Answer>,
): Promise<Answer> {
  let dialog: Dialog | undefined;
  const id = randomString(24);
  const ref = (created: Dialog | null) => {
    if (created) dialog = created;
  };
  getStore()?.dispatch(addModal({ id, Component: () => draw({ id, ref }) }));
  await asyncTimeout(1); // until it is drawn
  return dialog ? open(dialog) : new Promise(() => {}); // no container is there to draw it
}

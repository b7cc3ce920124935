import { getStore } from "@/running";
import { updateModals } from "@/store/slices/layout";
import { ignore } from "@/values/ignore";
import { AlertModal, type AlertModalProps } from "./AlertModal";
import { showModalOrFail } from "./showModal";

type Options = Partial<Omit<AlertModalProps, "id">>;

/** Shows a message and goes on. */
export const showAlert = (label: string, description: string, options?: Options): void => {
  showAlertResolve(label, description, options);
};

/** Resolves when the message is gone, however that came. */
export const showAlertResolve = (label: string, description: string, options?: Options): Promise<void> =>
  showAlertSync(label, description, options).catch(ignore);

/** Resolves for "Confirm", and fails for anything else; a message without `isConfirm` therefore always fails. */
export const showAlertSync = (label: string, description: string, options?: Options): Promise<void> =>
  showModalOrFail<AlertModal, void>(
    (props) => <AlertModal {...props} label={label} description={description} {...options} />,
    (alert) => alert.open(),
  );

/** Asks whether to go on: resolves for "Confirm", fails for "Cancel" and for leaving it. */
export const showConfirm = (label: string, description: string): Promise<void> =>
  showAlertSync(label, description, { isConfirm: true });

/** Takes every dialog that code asked for off the screen. Whoever waits for one gets no answer. */
export const closeModals = (): void => {
  getStore()?.dispatch(updateModals([]));
};

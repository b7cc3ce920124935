import { refusalCode } from "@/backoffice/transport";
import { systemAlert } from "@/platform/alert";
import type { Message } from "@/ui/dialogs/Submission";
import { notSaved } from "../failures";

/** For a field that takes the code from a reader's screen. */
export const CODE_FIELD = { placeholder: "sepia-heron-tulip", autoCorrect: false, autoCapitalize: "none" } as const;

/** Says why a reader isn't paired, or a change of it isn't saved. */
export function notPaired(failure: unknown): Message | undefined {
  if ((failure as { error?: { rawType?: string } } | null)?.error?.rawType === "invalid_request_error") {
    systemAlert("Pairing Code Invalid", "Double check the pairing code is correct.");
  } else if (refusalCode(failure) === "BASIC_READER_SETUP") {
    systemAlert(
      "Simple Reader Mode",
      'The host device you selected is already set up on simple card reader mode. Please log into the host device and remove the connected reader in the "WIFI CARD READER" section.',
    );
  } else return notSaved("the reader")(failure);
}

import type { LocalPicture } from "@/platform/contracts";
import { choosePicture } from "@/platform/photos";
import { getStore } from "@/running";
import { saveNow } from "@/store/savedState";
import { type HeldForm, updateHeldForm } from "@/store/slices/heldForm";
import { showAlert } from "@/ui/dialogs/alerts";
import { ignore } from "@/values/ignore";

/** Keeps what the form holds for as long as the picker is open: on the device before it opens, or it may be too late. */
export async function choosePictureFor(form: HeldForm | null): Promise<LocalPicture | null> {
  const { dispatch } = getStore()!;
  dispatch(updateHeldForm(form));
  await saveNow("heldForm").catch(ignore); // that is logged there
  return choosePicture().finally(() => dispatch(updateHeldForm(null)));
}

/** What the form of this record held when the app was ended over the picker. It comes back once, and the user is told. */
export function takeHeldEntries<Entries extends object>(id: HeldForm["id"]): Entries | null {
  const { dispatch, getState } = getStore()!;
  const { form } = getState().heldForm;
  if (form?.id !== id) return null;
  dispatch(updateHeldForm(null));
  showAlert(
    "Not Saved Yet",
    "The tablet closed the app while a photo was being chosen. What was entered is still here; please choose the photo again.",
  );
  return form.entries as Entries;
}

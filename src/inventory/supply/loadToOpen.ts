import { getContentContainer } from "@/running";
import { showAlert } from "@/ui/dialogs/alerts";
import { topSheet } from "@/ui/dialogs/openSheets";
import { NOT_REACHED } from "@/ui/dialogs/Submission";

/**
 * What a dialog needs before it opens. Null when that failed, which is told, or the user has gone to another screen or
 * into another dialog: it would lie over what they are typing.
 */
export async function loadToOpen<Loaded>(load: Promise<Loaded>, failure: string): Promise<Loaded | null> {
  const screen = () => getContentContainer()?.getCurrentRoute()?.key;
  const askedOn = screen();
  const askedIn = topSheet();
  const loaded = await load.catch(() => null);
  if (screen() !== askedOn || topSheet() !== askedIn) return null;
  if (!loaded) showAlert(failure, NOT_REACHED);
  return loaded ?? null;
}

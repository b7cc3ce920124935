import { systemAlert } from "@/platform/alert";
import { NOT_REACHED } from "@/ui/dialogs/Submission";

/** What the settings say of anything that the back office didn't take. */
export const tellError = (): undefined => void systemAlert("ERROR", NOT_REACHED);

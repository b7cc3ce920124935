import { systemAlert } from "@/platform/alert";

/** What the settings say of anything that the back office didn't take. */
export const tellError = (): undefined => void systemAlert("ERROR");

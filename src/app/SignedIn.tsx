import { LoadingScreen } from "@/access/LoadingScreen";
import { later } from "@/ui/layout/later";

export const loadSignedIn = () => import("./signedInScreens");

/** All that a signed-in device shows. One part on purpose: what two of them share is loaded with the first page. */
export const SignedIn = later(async () => (await loadSignedIn()).SignedInScreen, LoadingScreen);

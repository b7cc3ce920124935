import { setupTicketsClient } from "@/access/setupTicketsClient";
import { showLanding } from "@/access/showLanding";
import { request } from "@/backoffice/request";
import { isSignedOut } from "@/backoffice/transport";
import { launchScreen } from "@/platform/launchScreen";
import { getStore } from "@/running";
import { resetStore } from "@/store/actions/session/session";
import { asyncTimeout } from "@/values/wait";

export const checkSignIn = () => request("partner/valid/v2", "GET");

/** Brings up a tablet that belongs to no location: the landing page, with nothing left of a sign-in that has ended. */
export async function startSignedOut(): Promise<void> {
  setupTicketsClient();
  launchScreen.hide();
  // An answer that comes later is dropped: it must not wipe a sign-in under way.
  const failure = await Promise.race([checkSignIn().catch((failure) => failure), asyncTimeout(PATIENCE)]);
  showLanding();
  if (isSignedOut(failure)) getStore()!.dispatch(resetStore());
}

/** How long a tablet that has nothing to show waits for an answer. */
const PATIENCE = 10_000;

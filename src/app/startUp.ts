import { leaveRegister, showLanding } from "@/access/leaveRegister";
import { setupTicketsClient } from "@/access/setupTicketsClient";
import { LOG_SEVERITY, logException } from "@/backoffice/log";
import { request } from "@/backoffice/request";
import { isSignedOut } from "@/backoffice/transport";
import { appState } from "@/platform/appState";
import { launchScreen } from "@/platform/launchScreen";
import { setupListeners } from "@/realtime/setupListeners";
import { getContentContainer, getStore } from "@/running";
import { loadLegacyData } from "@/store/actions/loadLocation";
import { loadOfflineCrypt } from "@/store/actions/offline";
import { loadTicketData } from "@/store/actions/openTickets";
import { setupCardReaders } from "@/store/actions/readers";
import { resetDisplay } from "@/store/actions/session";
import { asyncTimeout } from "@/values/wait";

/**
 * Brings the tablet up from what it has stored: a registered one shows its register at once, whatever the network
 * does, and a signed-out one the landing page.
 */
export async function startUp(askToLogOut: () => void): Promise<void> {
  await validateDisplay();
  const { device } = state().auth; // read only now: a disabled display has just lost its credentials
  setupTicketsClient();
  const opening = device ? setTimeout(showRegister, 100) : undefined;
  launchScreen.hide();

  if (!device) {
    // An answer that comes later is dropped: it must not wipe a sign-in under way.
    const failure = await Promise.race([checkSignIn().catch((failure) => failure), asyncTimeout(PATIENCE)]);
    return isSignedOut(failure) ? leaveRegister() : showLanding();
  }
  const outcome = await connect();
  if (state().auth.device !== device) return; // somebody signed out, or set the tablet up anew
  if (outcome === "failed") return keepTrying(askToLogOut);
  if (isSelling()) return outcome === "ended" ? askToLogOut() : undefined;
  clearTimeout(opening);
  if (outcome === "ended") leaveRegister();
  else showRegister();
}

/** How long a tablet that has nothing to show waits for an answer. */
const PATIENCE = 10_000;

const state = () => getStore()!.getState();

const showRegister = () => getContentContainer()?.reset({ index: 0, routes: [{ name: "Main" }] });

const checkSignIn = () => request("partner/valid/v2", "GET");

/** Opening the register anew, or leaving it, would close a sale. */
function isSelling() {
  const { cart } = state();
  return cart.items.length > 0 || !!cart.ticket;
}

/** Checks the sign-in, and loads what the register needs beyond what it has stored. */
async function connect(): Promise<"connected" | "ended" | "failed"> {
  const { dispatch } = getStore()!;
  try {
    await checkSignIn();
    await dispatch(loadTicketData());
    loadLocation(); // slow, and the register sells without
    dispatch(loadOfflineCrypt()).catch(() => {});
    dispatch(setupCardReaders());
    await setupListeners();
    return "connected";
  } catch (failure) {
    return isSignedOut(failure) ? "ended" : "failed";
  }
}

/** What fails is tried again, ever more seldom: a register that doesn't know its printers would lose every slip. */
async function loadLocation(pause = 5000): Promise<void> {
  const { device } = state().auth;
  try {
    await getStore()!.dispatch(loadLegacyData());
  } catch {
    await asyncTimeout(pause);
    if (state().auth.device === device) return loadLocation(pause * 2);
  }
}

/** A tablet that starts before its router does would stay deaf until somebody restarts it. */
function keepTrying(askToLogOut: () => void) {
  const { device } = state().auth;
  let trying = false;
  const attempt = async () => {
    if (trying) return;
    trying = true;
    const outcome = state().auth.device === device ? await connect() : undefined;
    trying = false;
    if (outcome === "failed") return;
    clearInterval(timer);
    stopListening();
    if (outcome === "ended") askToLogOut();
  };
  const timer = setInterval(attempt, 30_000);
  const stopListening = appState.onChange((now) => now === "active" && attempt());
}

/** A customer display that the back office has switched off loses everything and starts as a signed-out device. */
async function validateDisplay() {
  const { secret, display, location } = state().auth;
  if (secret === null || !display) return;
  try {
    await Promise.race([
      request("displays/validate", "POST", { UNIQUE_ID: display, SECRET_ID: secret }),
      asyncTimeout(PATIENCE),
    ]);
  } catch (failure) {
    if ((failure as { error?: string }).error === "DISPLAY_DISABLED") getStore()!.dispatch(resetDisplay());
    const where = { DISPLAY: display, LOCATION: location };
    logException("POS_ENTER_FFD_FAILURE", failure, LOG_SEVERITY.fatal, where);
  }
}

import { leaveRegister } from "@/access/leaveRegister";
import { setupTicketsClient } from "@/access/setupTicketsClient";
import { connectRegister } from "@/access/startRegister";
import { LOG_SEVERITY, logException } from "@/backoffice/log";
import { isSignedOut, refusalCode } from "@/backoffice/transport";
import { appState } from "@/platform/appState";
import { launchScreen } from "@/platform/launchScreen";
import { dropLeftPictures } from "@/platform/pictures";
import { setupFFDListeners } from "@/realtime/setupFFDListeners";
import { MINUTE } from "@/records/common";
import { getContentContainer, getStore } from "@/running";
import { settleSales } from "@/store/actions/checkout/journal/settleSales";
import { loadDisplay, renewDisplay } from "@/store/actions/devices/asDisplay";
import { loadKiosk } from "@/store/actions/kiosk/loadKiosk";
import { loadLegacyData } from "@/store/actions/session/loadLocation";
import { isOutdated, noteOutage, readLocation } from "@/store/actions/session/readLocation";
import { resetDisplay } from "@/store/actions/session/session";
import { loadTicketData } from "@/store/actions/tickets/openTickets";
import { saveUnsaved } from "@/store/actions/tickets/putLines";
import { isSelling } from "@/store/isSelling";
import { showPinProtect } from "@/store/pinProtect";
import type { Thunk } from "@/store/reducer";
import { isQuiet } from "@/store/signsOfLife";
import { ignore } from "@/values/ignore";
import { keepAsking } from "@/values/keepAsking";
import { asyncTimeout } from "@/values/wait";
import { checkSignIn, startSignedOut } from "./startSignedOut";
import { handleCheckForCodepushUpdate } from "./updates";

/**
 * Brings the tablet up from what it has stored, as a customer display, a self-order stand or a register. A registered
 * one shows its register at once, whatever the network does, and a signed-out one the landing page.
 */
export async function startUp(askToLogOut: () => void): Promise<void> {
  dropLeftPictures();
  const { device, kiosk, secret, display } = state().auth;
  if (secret !== null && display) return startDisplay();
  if (!device && !kiosk) return startSignedOut();
  setupTicketsClient();
  if (kiosk) {
    followLocation(loadKiosk());
    return void setTimeout(show, 100, "Kiosk");
  }
  getStore()!.dispatch(noteOutage(true)); // what it has saved is from its last run
  let isOpen = false;
  /** Only once: opened anew, it would drop a PIN that is half typed, and whatever screen somebody has gone to. */
  const openRegister = () => {
    if (!isOpen) show("Main");
    isOpen = true;
  };
  const opening = setTimeout(openRegister);
  launchScreen.hide();
  // However slow the line is: the customer over whose sale the app was closed still stands there.
  getStore()!.dispatch(settleSales());
  getStore()!.dispatch(saveUnsaved());

  const outcome = await connect();
  if (state().auth.device !== device) return; // somebody signed out, or set the tablet up anew
  if (outcome === "failed") return keepTrying(askToLogOut);
  if (outcome === "connected") return openRegister();
  if (isSelling(state())) return askToLogOut(); // leaving the register would close the sale
  clearTimeout(opening);
  leaveRegister();
}

const state = () => getStore()!.getState();

const show = (name: "Main" | "Kiosk" | "Display") => getContentContainer()?.reset({ index: 0, routes: [{ name }] });

/** Checks the sign-in, and loads what the register needs beyond what it has stored. */
async function connect(): Promise<"connected" | "ended" | "failed"> {
  try {
    await checkSignIn();
    await getStore()!.dispatch(loadTicketData());
    await connectRegister();
    loadLocation(); // slow, and the register sells without
    return "connected";
  } catch (failure) {
    return isSignedOut(failure) ? "ended" : "failed";
  }
}

/** A register that doesn't know its printers would lose every slip. */
function loadLocation(): void {
  const { device } = state().auth;
  const load = async () => {
    await getStore()!.dispatch(loadLegacyData());
    showPinProtect(); // only now it may know that it locks, and who can open it
  };
  keepAsking(load, () => state().auth.device === device);
}

/**
 * No event tells a kiosk or a display of changes, and it needs them: a kiosk taxes by the order types of its location, and
 * either may have to be a register again in an outage, with the prices of today, for those who work there today. `renew` then
 * does the same for what its own screens show.
 */
async function followLocation(renew: Thunk<unknown>): Promise<void> {
  const { device } = state().auth;
  const { dispatch } = getStore()!;
  const isWanted = () => state().auth.device === device;
  const read = () => keepAsking(() => dispatch(readLocation()), isWanted);
  await read();
  while (isWanted()) {
    // No price changes under a customer, and a large menu would keep them waiting.
    do await asyncTimeout(MINUTE);
    while (!dispatch(isOutdated()) || !isQuiet() || state().kiosk.unique);
    await read();
    await keepAsking(async () => dispatch(renew), isWanted);
  }
}

/**
 * A tablet that starts before its router does would stay deaf until somebody restarts it. One lost reply is no outage: it
 * asks again after a second, then ever more slowly.
 */
function keepTrying(askToLogOut: () => void) {
  const { device } = state().auth;
  let pause = 1000;
  let isTrying = false;
  const attempt = async () => {
    if (isTrying) return;
    clearTimeout(next);
    isTrying = true;
    const outcome = state().auth.device === device ? await connect() : undefined;
    isTrying = false;
    if (outcome === "failed") {
      pause = Math.min(pause * 2, 30_000);
      next = setTimeout(attempt, pause);
      return;
    }
    stopListening();
    if (outcome === "ended") askToLogOut();
  };
  let next = setTimeout(attempt, pause);
  const stopListening = appState.onChange((now) => now === "active" && attempt());
}

/**
 * A customer display is one whatever the network does: as a register it would stand open in front of the customers. One
 * that the back office has switched off loses everything and starts as a signed-out device.
 */
async function startDisplay(): Promise<void> {
  const opening = setTimeout(show, 100, "Display");
  followLocation(renewDisplay());
  const { display, location } = state().auth;
  const { dispatch } = getStore()!;
  for (let pause = 2000; ; pause = Math.min(2 * pause, 30_000)) {
    const failure = await dispatch(loadDisplay()).then(
      () => null,
      (why) => why ?? "No answer",
    );
    if (!failure) break;
    if (pause === 2000) {
      const where = { DISPLAY: display, LOCATION: location };
      logException("POS_ENTER_FFD_FAILURE", failure, LOG_SEVERITY.fatal, where);
    }
    if (refusalCode(failure) === "DISPLAY_DISABLED") {
      clearTimeout(opening);
      dispatch(resetDisplay());
      return startSignedOut();
    }
    await asyncTimeout(pause);
    if (state().auth.display !== display) return; // it is being made a register again
  }
  await setupFFDListeners();
  handleCheckForCodepushUpdate().catch(ignore); // a display installs at once what it finds
}

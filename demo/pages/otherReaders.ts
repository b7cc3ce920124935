// What else takes cards at a register, for the Card Reader page.
import { cards, type Intent } from "../counter/cardReader";
import { connectCompanion, isCompanionOf, sendToRegister } from "../counter/companion";
import { testCards } from "../counter/keyedCards";
import { findWaiting, frontOf, type Gesture, holdToFrontReader, holdToHandheld } from "../counter/otherReaders";
import { deviceSettingsOf } from "../office/settings";
import type { Demo } from "../server";
import { lookAt } from "./askedReaders";
import { type Html, html } from "./layout";
import type { Actions } from "./pages";

/**
 * Wraps buttons in a form whose action completes a path of otherReaderActions. The hidden device
 * tells the action which register is meant, and which one to show afterwards.
 */
const form = (action: string, device: number, content: Html) =>
  html`<form action="/demo/reader/${action}" method="post"><input type="hidden" name="device" value="${device}">
${content}</form>`;

/**
 * A browser sends the value of the pressed button alone, so several of these can share one form.
 */
const gesture = (value: Gesture, label: string) => html`<button name="gesture" value="${value}">${label}</button>`;

/** The amount, and what the customer can do about it. */
const askForCard = ({ amount, last_payment_error: error }: Intent, more: Html) =>
  html`<div class="gestures"><b>$${(amount / 100).toFixed(2)}</b>${error && html`<p class="declined">Declined</p>`}
${gesture("overcapture", cards.overcapture.label)}${gesture("plain", cards.plain.label)}
${gesture("declined", "Let the bank decline")}${more}</div>`;

/** The part of a handheld's box that takes cards. */
export function handheldPayment({ office }: Demo, device: number, serial: string) {
  // Looks for a payment that waits at this very serial; without one the box explains itself
  // instead of offering cards.
  const intent = findWaiting(office, serial);
  if (!intent) return html`<p class="hint">It takes the cards of a register without a reader with a screen.</p>`;
  // Pulling the card out early is offered at handhelds alone. The hidden serial is needed because
  // the action finds the waiting payment by it, not by the register.
  const more = html`${gesture("fumbled", "Pull the card out early")}<input type="hidden" name="serial" value="${serial}">`;
  return form("handheld", device, askForCard(intent, more));
}

/** The reader on the customer's side, where the register has one. */
export function frontReader(demo: Demo, device: number) {
  const { office } = demo;
  // A companion is switched on by a setting of the register and needs no reader record, while a
  // front reader is known by its record. Either is enough for a box.
  const hasCompanion = deviceSettingsOf(office, device).CARD_READER_V2 === "1";
  const reader = office.cardReaders.find(
    ({ MODE, TARGET_DEVICE_ID, DATE_ARCHIVED }) => MODE === "FRONT" && TARGET_DEVICE_ID === device && !DATE_ARCHIVED,
  );
  // The null has a use beyond drawing nothing: readerPage calls this function to learn whether a
  // register belongs among its tabs.
  if (!reader && !hasCompanion) return null;
  const intent = findWaiting(office, frontOf(device));
  // The connection is asked about first: a companion that has not connected shows the button for
  // it even if a payment already waits.
  const content = () => {
    if (hasCompanion && !isCompanionOf(demo, device)) {
      return html`<p class="hint">The register listens for it from its second start on: reload it once.</p>
${form("connect", device, html`<button>Connect</button>`)}`;
    }
    if (!intent) return html`<p class="hint">It waits for a payment.</p>`;
    // Cancelling goes through the companion, so other front readers do not get the button. The
    // outer html makes an Html of the false that is left then, as askForCard expects.
    const cancel = html`${hasCompanion && html`<button class="danger" name="gesture" value="cancel">Cancel</button>`}`;
    return form("front", device, askForCard(intent, cancel));
  };
  return html`<section class="box handheld"><h2>${reader?.NAME ?? "Companion"}</h2>${content()}</section>`;
}

/**
 * Numbers are shown in groups of four: "1234567812345678" reads "1234 5678 1234 5678". The
 * lookahead asks for one more character, so no space trails the last group.
 */
export const keyedCards = () =>
  html`<section class="box keyed"><h2>Cards to key in</h2>
<p class="hint">With "Manual Card", any expiry to come and any three digits.</p>
<table>${Object.values(testCards).map(
    ({ number, label }) =>
      html`<tr><td><code>${number.replace(/(.{4})(?=.)/g, "$1 ")}</code></td><td>${label}</td></tr>`,
  )}</table></section>`;

/**
 * Whatever is not one of the two paying cards counts as declined, a missing gesture too. "fumbled"
 * would be lost here, so the handheld action picks it out beforehand.
 */
const toCard = (gesture?: string) => (gesture === "overcapture" || gesture === "plain" ? gesture : "declined");

export const otherReaderActions: Actions = {
  "/demo/reader/handheld": (demo, { device = "", serial = "", gesture }) => {
    const { office } = demo;
    // The serial finds the payment and the gesture decides how it ends, within one change of the
    // database.
    office.db.change(() => holdToHandheld(office, serial, gesture === "fumbled" ? gesture : toCard(gesture)));
    return lookAt(demo, device);
  },
  "/demo/reader/connect": (demo, { device = "" }) => {
    connectCompanion(demo, Number(device));
    return lookAt(demo, device);
  },
  "/demo/reader/front": (demo, { device = "", gesture }) => {
    const { office } = demo;
    // Cancelling holds no card to the reader: it is a message to the register, and no payment is
    // changed here.
    if (gesture === "cancel") sendToRegister(demo, "payment_cancel");
    else office.db.change(() => holdToFrontReader(office, Number(device), toCard(gesture)));
    return lookAt(demo, device);
  },
};

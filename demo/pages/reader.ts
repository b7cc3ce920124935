/*
 * Plays the card readers in a browser: one register's reader at a time, with a wallet of cards to
 * hold to it. What the screen shows is worked out at each request from the reader's action in the
 * office, so the page keeps no state but its address. The actions tap, decline or switch a reader
 * and then lead back to the same register. A register that newly asks for a card draws the page to
 * itself, unless the address says that this request was already known.
 */
import { type CardKind, cards, findIntent, findReader } from "../counter/cardReader";
import { awaitedSetup } from "../counter/cardSetups";
import { readerOf } from "../office/readers";
import { offeredTips } from "../office/readerTips";
import type { Demo } from "../server";
import { findAsked, lookAt } from "./askedReaders";
import { type Html, html } from "./layout";
import { frontReader, handheldPayment, keyedCards } from "./otherReaders";
import type { Actions } from "./pages";

/**
 * Amounts are in cents: 1234 gives "$12.34".
 */
const dollars = (cents: number) => `$${(cents / 100).toFixed(2)}`;
/** How long a reader thanks the customer. */
const APPROVED_FOR = 8000;

/** The reader of one register, and the cards that a customer may hold to it. */
export function readerPage(demo: Demo, query: Record<string, string>) {
  const { office } = demo;
  const hasScreen = (device: number) => Boolean(office.deviceSettings.get(device)?.SETTINGS.WIFI_READER);
  // A register gets a tab if it has a reader with a screen, one on the customer's side, or a
  // handheld paired to it.
  const devices = office.devices.filter(
    ({ ID }) => hasScreen(ID) || frontReader(demo, ID) || handhelds(demo, ID).some(Boolean),
  );
  // Skips requests that the address lists under "during", so that somebody who has turned to
  // another tab is not pulled back by the same request.
  const asked = findAsked(demo).find(({ request }) => !query.during?.includes(request));
  const find = (id: unknown) => devices.find(({ ID }) => String(ID) === String(id));
  // A new request goes first, then the register in the address, then the last one with a screen,
  // then the first of them. The page relies on there being at least one.
  const shown =
    find(asked?.device) ?? find(query.device) ?? devices.filter(({ ID }) => hasScreen(ID)).at(-1) ?? devices[0]!;
  const reader = findReader(office, readerOf(shown.ID));
  const { action } = reader;
  const amount = action?.payment ? findIntent(office, action.payment).amount : 0;
  // True while a card would be taken, be it for a payment or to be kept for an order. The wallet's
  // buttons are disabled otherwise.
  const waits = (action?.payment && action.status === "in_progress") || awaitedSetup(reader);
  // Needs the mark that the tap action puts into the address. A new request elsewhere suppresses
  // the question, as the mark was meant for the register looked at before.
  const asksTip = waits && !asked && action?.payment && query.card === "tipping" && !action.skipTip;

  // The sum stands below the label, so tip("15%", 75) shows $0.75 under it; "No Tip" with its 0
  // has no second line.
  const tip = (label: string, cents: number) =>
    html`<button name="tip" value="${cents}">${label}${cents > 0 && html`<br><small>${dollars(cents)}</small>`}</button>`;
  // The first state that fits is drawn, so the order counts. The tip question comes before the
  // plain wait, which is true at the same time.
  const screen = (): Html => {
    if (asksTip) {
      return html`<div class="screen"><h2>Add a tip?</h2><div>${dollars(amount)}</div>
<form action="/demo/reader/tap" method="post"><input type="hidden" name="device" value="${shown.ID}">
<input type="hidden" name="card" value="tipping"><div class="tips">${offeredTips(office, shown.ID, amount).map(({ percent, amount: cents }) => (percent === undefined ? html`<button name="tip" value="${cents}">${dollars(cents)}</button>` : tip(`${percent}%`, cents)))}${tip("No Tip", 0)}</div></form></div>`;
    }
    // Has to come before the next test: waits is true here as well, and would show an amount of
    // $0.00.
    if (awaitedSetup(reader))
      return html`<div class="screen"><h2>Tap, insert or swipe</h2>Your card is kept for this order</div>`;
    if (waits)
      return html`<div class="screen"><div class="amount">${dollars(amount)}</div><h2>Tap, insert or swipe</h2></div>`;
    if (action?.status === "failed")
      return html`<div class="screen no"><h2>Declined</h2>${action.failure_message}</div>`;
    // A reader that has approved nothing counts from 0, which is long past, so it shows no thanks.
    if (Date.now() - (reader.approved ?? 0) < APPROVED_FOR)
      return html`<div class="screen ok"><h2>Approved</h2>Thank you!</div>`;
    if (action?.cart) {
      return html`<div class="screen"><ul>${action.cart.line_items.map(
        (line) => html`<li><span>${line.quantity} × ${line.description}</span>${dollars(line.amount)}</li>`,
      )}</ul><div class="amount">${dollars(action.cart.total)}</div></div>`;
    }
    return html`<div class="screen"><h2>Marigold Café</h2>Welcome</div>`;
  };

  const terminal = html`<div class="terminal">${screen()}</div>
<div class="wallet">${Object.entries(cards).map(
    ([kind, { label, brand, last4 }]) => html`<form action="/demo/reader/tap" method="post">
<input type="hidden" name="device" value="${shown.ID}">
<button class="card ${kind}" name="card" value="${kind}" ${!waits && html`disabled`}><b>${label}</b>
<span>${brand.toUpperCase()} •• ${last4}</span></button></form>`,
  )}
<form action="/demo/reader/decline" method="post"><input type="hidden" name="device" value="${shown.ID}">
<button class="danger" ${!waits && html`disabled`}>Let the bank decline</button></form></div>`;

  // A kept card can be awaited at a register without a screen, and the terminal is then shown all
  // the same, since the card must be held to something.
  return html`<h1>Card Reader</h1>
<p class="hint">It wakes when a register takes a card. Then hold one of your cards to it, or let the bank refuse.</p>
<div class="tabs">${devices.map(
    ({ ID, NAME }) =>
      html`<a href="${lookAt(demo, ID)}" ${ID === shown.ID && html`aria-current="page"`}>${NAME}'s reader</a>`,
  )}</div>
<div class="row">${(hasScreen(shown.ID) || awaitedSetup(reader)) && terminal}
${handhelds(demo, shown.ID)}${frontReader(demo, shown.ID)}</div>${keyedCards()}`;
}

/** The Bluetooth readers that this register itself connects to. */
const handhelds = (demo: Demo, device: number) =>
  demo.office.handhelds.list().map(({ ID, ON, BATTERY }) => {
    // Ties a handheld to the register by serial and target. Those of other registers give
    // undefined, so the list has gaps, and readerPage asks whether any entry is filled.
    const reader = demo.office.cardReaders.find(
      ({ SERIAL_NUMBER, TARGET_DEVICE_ID, DATE_ARCHIVED }) =>
        SERIAL_NUMBER === ID && TARGET_DEVICE_ID === device && !DATE_ARCHIVED,
    );
    return (
      reader &&
      html`<section class="box handheld"><h2>${reader.NAME}</h2>
<p class="hint">${ON ? `Bluetooth, battery ${Math.round(BATTERY * 100)}%` : "Switched off"}</p>
<form action="/demo/reader/switch" method="post"><input type="hidden" name="device" value="${device}">
<button name="serial" value="${ID}">${ON ? "Switch off" : "Switch on"}</button></form>
${ON && handheldPayment(demo, device, ID)}</section>`
    );
  });

export const readerActions: Actions = {
  "/demo/reader/tap": (demo, { device = "", card, tip }) => {
    // A tipping card takes two posts. The first has no tip and leads back to the page with the
    // mark that asks for one; the second brings the chosen cents.
    const reader = demo.reader({ ID: Number(device) });
    // The reader asks before it takes this card.
    if (card === "tipping" && tip === undefined && reader.action?.payment && !reader.action.skipTip)
      return `${lookAt(demo, device)}&card=tipping`;
    // "No Tip" sends "0", which is not undefined, so the question is not asked twice. Cards that
    // bring no tip field pay with 0.
    reader.tap(card as CardKind, Number(tip ?? 0));
    return lookAt(demo, device);
  },
  "/demo/reader/decline": (demo, { device = "" }) => {
    demo.reader({ ID: Number(device) }).decline();
    return lookAt(demo, device);
  },
  "/demo/reader/switch": (demo, { device = "", serial = "" }) => {
    const { office } = demo;
    const reader = office.handhelds.get(serial);
    // Switching off also takes the handheld out of the "/bluetooth" list and hides its payment
    // buttons.
    if (reader) office.db.change(() => office.handhelds.put({ ...reader, ON: !reader.ON }));
    return lookAt(demo, device);
  },
};

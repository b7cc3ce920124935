// Below the Card Reader page: the readers as somebody sees them who sets them up.
import { recordOfSerial, showCode } from "../office/pairing";
import type { Demo } from "../server";
import { html } from "./layout";
import type { Actions } from "./pages";

/**
 * Lists new Wi-Fi readers, new handhelds and the paired Wi-Fi readers in one table. A reader moves
 * from new to paired by what the office has on record, not by anything this page does.
 */
export function pairingSection({ office }: Demo) {
  // The serial is the button's own value, so these forms need no hidden field.
  const button = (action: string, serial: string, label: string) =>
    html`<form action="/demo/reader/${action}" method="post"><button name="serial" value="${serial}">${label}</button></form> `;
  const code = (serial: string) => office.wifiReaders.get(serial)?.CODE;
  // Free means that the office has no record for this serial.
  const isFree = ({ ID }: { ID: string }) => !recordOfSerial(office, ID);
  // Archived readers are left out, and handhelds too, as the type must be "WIFI".
  const paired = office.cardReaders.filter(({ TYPE, DATE_ARCHIVED }) => TYPE === "WIFI" && !DATE_ARCHIVED);
  return html`<h1 style="margin-top:40px">Pairing</h1>
<p class="hint">Set them up in a register's settings, under "Card Readers". A new register is in simple mode: remove its reader there first.</p>
<section class="box"><table>${office.wifiReaders
    .filter((reader) => reader.CODE && isFree(reader))
    .map(
      ({ ID, CODE }) => html`<tr><th>New Wi-Fi reader</th><td>${ID}</td><td>Shows the code <b>${CODE}</b></td></tr>`,
    )}
${office.handhelds.filter(isFree).map(
  ({
    ID,
    BATTERY,
    UPDATE,
  }) => html`<tr><th>New handheld</th><td>${ID}, battery ${Math.round(BATTERY * 100)}%${UPDATE && ", an update waits"}</td>
<td>${button("battery", ID, BATTERY < 0.5 ? "Charge it" : "Run its battery down")}</td></tr>`,
)}
${paired.map(
  ({ NAME, MODE, SERIAL_NUMBER: serial }) => html`<tr><th>${NAME}</th><td>${serial}</td>
<td>${code(serial) ? html`Shows the code <b>${code(serial)}</b> ` : button("code", serial, "Show a code to repair it")}${
    MODE === "FRONT" &&
    button("network", serial, office.wifiReaders.get(serial)?.OFF ? "Give it its network back" : "Cut its network")
  }</td></tr>`,
)}</table></section>`;
}

export const pairingActions: Actions = {
  "/demo/reader/code": ({ office }, { serial = "" }) => {
    // The next drawing finds the code in wifiReaders and shows it in place of the button.
    showCode(office, serial);
    return "/reader";
  },
  "/demo/reader/network": ({ office: { wifiReaders } }, { serial: ID = "" }) => {
    // The ID is given after the spread so that a reader without an entry gets a complete one. Its
    // OFF is then undefined, which turns to true: the first press cuts the network, the second
    // gives it back.
    wifiReaders.put({ ...wifiReaders.get(ID), ID, OFF: !wifiReaders.get(ID)?.OFF });
    return "/reader";
  },
  "/demo/reader/battery": ({ office: { handhelds } }, { serial = "" }) => {
    const handheld = handhelds.get(serial);
    // Swings between two charges around the 0.5 that the button's label tests too: 0.9 falls to
    // 0.2, and the next press lifts it to 0.9 again. An unknown serial changes nothing.
    if (handheld) handhelds.put({ ...handheld, BATTERY: handheld.BATTERY < 0.5 ? 0.9 : 0.2 });
    return "/reader";
  },
  /** By the page that has played the reader's update. */
  "/bluetooth/updated": ({ office: { handhelds } }, { serial = "" }) => {
    const handheld = handhelds.get(serial);
    // The answer leads to "/bluetooth", so the page that asked gets the list of readers with
    // needsUpdate now false for this one.
    if (handheld) handhelds.put({ ...handheld, UPDATE: false });
    return "/bluetooth";
  },
};

/*
 * Shows what the demo's receipt and label printers have put out, and lets somebody make one of
 * them fail. Both kinds are drawn by one template, and a printer with a labeler counts as a label
 * printer. Choosing a state posts the printer's address to the action, which finds the printer by
 * it and switches it. The printers hold slips and state themselves, so each request draws what
 * they have at that moment.
 */
import { type PrinterState, printerStates } from "../counter/printers";
import type { Demo } from "../server";
import { ago, Html, html } from "./layout";
import type { Actions } from "./pages";

/** The network printers with their paper, the newest on top. */
export function printersPage({ printers, labelPrinters }: Demo) {
  // A slip without HTML still gets its line with the time, as one that merely opened the drawer
  // does. "Not cut off" appears just for slips with text, since there is nothing to cut otherwise.
  return html`<h1>Printers</h1>
<p class="hint">Real TCP ports that print to this page. Try what the register does when one of them fails.
The one on the patio and the first label printer wait to be set up, in the register's settings.</p>
<div class="row">${[...printers, ...labelPrinters].map(
    ({ name, address, state, slips, labeler }) => html`<section class="printer">
<header><div><h2>${name}</h2><small>${address}${labeler && html`<br>${labeler.modelName}`}</small></div>
<form action="/demo/printers/state" method="post"><input type="hidden" name="address" value="${address}">
<select name="state" aria-label="State of ${name}" onchange="this.blur(); this.form.requestSubmit()">${Object.entries(
      printerStates,
    ).map(([key, label]) => html`<option value="${key}" ${key === state && html`selected`}>${label}</option>`)}
</select><noscript><button>Set</button></noscript></form></header><div class="slot"></div>
${slips.map(
  ({
    HTML,
    TEXT,
    CUT,
    DRAWER,
    DATE_CREATED,
  }) => html`<p class="time">${ago(DATE_CREATED)}${labeler && ` · ${TEXT}`}${!CUT && TEXT && " · not cut off"}</p>
${DRAWER > 0 && html`<p class="kick">The cash drawer springs open.</p>`}
${labeler ? html`<div class="roll ${CUT && "cut"}">${new Html(HTML)}</div>` : HTML && html`<div class="strip ${CUT && "cut"}"><div class="paper">${new Html(HTML)}</div></div>`}`,
)}
${!slips.length && html`<p class="empty">No paper yet.</p>`}</section>`,
  )}</div>`;
}

export const printerActions: Actions = {
  "/demo/printers/state": async ({ printers, labelPrinters }, { address, state }) => {
    // The await covers setState, so the page that follows is drawn after the switch has finished.
    // The address is the key here, so it must be unique across both kinds of printers; an unknown
    // one changes nothing.
    await [...printers, ...labelPrinters]
      .find((printer) => printer.address === address)
      ?.setState(state as PrinterState);
    return "/printers";
  },
};

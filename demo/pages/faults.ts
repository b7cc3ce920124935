/*
 * Shows the switches for trouble and carries out what they ask. The page reads the current faults,
 * cut connections and update offer from the running demo; its forms post to the paths that key the
 * actions below, and each field's name is the key that an action takes from the posted values.
 * Each action alters the demo or calls on it, then returns the path of this page, where the new
 * state shows.
 */
import { type Fault, faultKinds } from "../faults";
import { EVERYBODY } from "../internet";
import type { Demo } from "../server";
import { html } from "./layout";
import type { Actions } from "./pages";

/** Makes the back office fail, to see what the app does about it. */
export function faultsPage({ faults, internet, updates, connectedSockets }: Demo) {
  const offered = updates.offered;
  // EVERYBODY is a marker among the addresses rather than a tablet, so it gets its label before
  // the lookup.
  const nameOf = (address: string) =>
    address === EVERYBODY ? "All devices" : `${internet.tablets.get(address)} (${address})`;
  // Some buttons carry the value themselves, such as the address to mend or the id to undo. It
  // arrives only if the button that was pressed is sent along, which is why the script in
  // layout.ts hands the submitter to FormData. A fault without a count shows as "always".
  return html`<h1>Trouble</h1>
<p class="hint">Make the back office fail, and see what the register does about it.</p>
<section class="box" style="margin-bottom: 24px"><h2>Internet</h2>
<form action="/demo/faults/cut" method="post"><p class="row" style="gap: 8px"><select name="address" aria-label="Whose">
${[EVERYBODY, ...internet.tablets.keys()].map(
  (address) => html`<option value="${address}">${nameOf(address)}</option>`,
)}</select> <button class="main">No internet</button></p></form>
${[...internet.cut].map(
  (address) => html`<form action="/demo/faults/mend" method="post"><p>${nameOf(address)}: no internet.
<button name="address" value="${address}">Bring it back</button></p></form>`,
)}</section>
<div class="row"><section class="box" style="flex: 2 1 480px"><h2>Requests</h2>
${
  faults.list().length === 0
    ? html`<p>All of them are answered.</p>`
    : html`<table><tr><th>Path</th><th>What happens</th><th>How often</th><th></th></tr>
${faults.list().map(
  ({ id, method, path, kind, error, count }) => html`<tr><td>${method} ${path}</td><td>${faultKinds[kind]} ${error}</td>
<td>${count ?? "always"}</td><td><form action="/demo/faults/remove" method="post"><button name="id" value="${id}">Undo</button>
</form></td></tr>`,
)}</table>`
}
<form action="/demo/faults" method="post"><p class="row" style="gap: 8px">
<input name="path" placeholder="tickets/*" aria-label="Path below /api/" required>
<select name="kind" aria-label="What happens">${Object.entries(faultKinds).map(
    ([kind, label]) => html`<option value="${kind}">${label}</option>`,
  )}</select>
<input name="count" type="number" min="1" placeholder="always" aria-label="How often" style="width: 110px">
<input name="error" placeholder="Error code" aria-label="Error code" style="width: 150px">
<button class="main">Add</button></p></form></section>
<section class="box" style="flex: 1 1 260px"><h2>Everything</h2>
<p>${connectedSockets()} ${connectedSockets() === 1 ? "device is" : "devices are"} connected.</p>
<form action="/demo/faults/drop" method="post"><p><button>Cut their connections</button></p></form>
<form action="/demo/faults/restart" method="post"><p><button>Restart the back office</button></p></form>
<form action="/demo/faults/expire" method="post"><p><button class="danger">Let all sign-ins expire</button></p></form>
</section>
<section class="box" style="flex: 1 1 260px"><h2>App Update</h2>
<p>${offered ? `${offered.mandatory ? "A required" : "An optional"} update is on offer.` : "No update is on offer."}</p>
<form action="/demo/faults/update" method="post"><p><select name="mandatory" aria-label="Kind">
<option value="">Optional</option><option value="1">Required</option></select></p>
<p><select name="download" aria-label="Download"><option value="fast">Downloads at once</option>
<option value="slow">Takes 15 seconds</option><option value="failing">Download fails</option></select></p>
<p><button class="main" name="offer" value="1">Offer</button> <button name="offer" value="">Withdraw</button></p></form>
</section></div>`;
}

const back = "/faults";

export const faultActions: Actions = {
  "/demo/faults": ({ faults }, { path = "*", kind, count, error, delay }) => {
    // Fields arrive as text, and one left blank arrives as "". A count of "3" becomes 3, while ""
    // becomes undefined, which the table shows as "always"; Number("") would have made it 0. The
    // form has no field for a delay, so from there it stays undefined.
    faults.add({
      path,
      kind: kind as Fault["kind"],
      count: count ? Number(count) : undefined,
      delay: delay ? Number(delay) : undefined,
      error: error || undefined,
    });
    return back;
  },
  "/demo/faults/remove": ({ faults }, { id }) => {
    faults.remove(Number(id));
    return back;
  },
  "/demo/faults/cut": (demo, { address }) => {
    demo.cutInternet(address);
    return back;
  },
  "/demo/faults/mend": ({ internet }, { address = EVERYBODY }) => {
    // Takes out just this one entry: bringing back EVERYBODY leaves a tablet that was cut by its
    // own address in the set.
    internet.cut.delete(address);
    return back;
  },
  "/demo/faults/drop": (demo) => {
    demo.dropSockets();
    return back;
  },
  "/demo/faults/restart": (demo) => {
    // Nobody awaits this restart, so its failure has to be caught here: an unhandled rejection
    // would end the process.
    setTimeout(() => demo.restart().catch(console.error), 200); // after this answer
    return back;
  },
  "/demo/faults/expire": (demo) => {
    demo.expireSessions();
    return back;
  },
  "/demo/faults/update": ({ updates }, { offer, mandatory, download }) => {
    // Withdraw sends an empty offer, which becomes null. "Optional" sends "" and so false,
    // "Required" sends "1" and so true. The cast is for the type checker alone: "slow" and
    // "failing" go through unchanged.
    updates.offer(offer ? { mandatory: Boolean(mandatory), download: download as "fast" } : null);
    return back;
  },
};

/*
 * Lists the reports that devices sent and offers a button that removes them. A report's fields can
 * hold anything, so the page checks their types before it shows them, and prints the whole report
 * as JSON below.
 */
import type { Demo } from "../server";
import { ago, html } from "./layout";
import type { Actions } from "./pages";

/** Anybody can send a report. */
const text = (value: unknown) => (typeof value === "string" ? value : "");

/** What the app's error reporting sent, the latest first. */
export function errorsPage({ office }: Demo) {
  const reports = office.reports.list().reverse();
  // Either the button or the closing sentence appears, since a false condition renders as nothing.
  // A time that isn't a number gives false too, and is left out.
  return html`<h1>Error Reports</h1>
<p class="hint">What devices reported to the people who look after the app.</p>
${reports.length > 0 && html`<form action="/demo/errors/clear" method="post"><button>Clear</button></form>`}
<div class="box">${reports.map(({ REPORT }) => {
    const { name, message, level, time } = REPORT;
    const when = typeof time === "number" && ago(time);
    return html`<details><summary><b>${text(name) || "Report"}</b> ${text(message)} <small>${text(level)}, ${when}</small></summary>
<pre>${JSON.stringify(REPORT, null, 2)}</pre></details>`;
  })}${!reports.length && html`<p class="empty">Nothing has gone wrong.</p>`}</div>`;
}

export const errorActions: Actions = {
  "/demo/errors/clear": ({ office }) => {
    // One change covers the whole loop, rather than one for each report.
    office.db.change(() => {
      for (const { ID } of office.reports.list()) office.reports.remove(ID);
    });
    return "/errors";
  },
};

import type { Demo } from "../server";
import { ago, html } from "./layout";
import type { Actions } from "./pages";

interface Report {
  name?: string;
  message?: string;
  level?: string;
  time?: number;
}

/** What the app's error reporting sent, the latest first. */
export function errorsPage({ office }: Demo) {
  const reports = office.reports.list().reverse();
  return html`<h1>Error Reports</h1>
<p class="hint">What devices reported to the people who look after the app.</p>
${reports.length > 0 && html`<form action="/demo/errors/clear" method="post"><button>Clear</button></form>`}
<div class="box">${reports.slice(0, 100).map(({ REPORT }) => {
    const { name = "Report", message = "", level = "", time = 0 } = REPORT as Report;
    return html`<details><summary><b>${name}</b> ${message} <small>${level}, ${ago(time)}</small></summary>
<pre>${JSON.stringify(REPORT, null, 2)}</pre></details>`;
  })}${!reports.length && html`<p class="empty">Nothing has gone wrong.</p>`}</div>`;
}

export const errorActions: Actions = {
  "/demo/errors/clear": ({ office }) => {
    office.db.change(() => {
      for (const { ID } of office.reports.list()) office.reports.remove(ID);
    });
    return "/errors";
  },
};

import type { Demo } from "../server";
import { ago, html } from "./layout";

/** The phones of everybody who got a message, the latest first. */
export function messagesPage({ office, phone }: Demo) {
  const messages = office.messages.list().reverse();
  const phones = [...new Set(messages.map(({ TO }) => TO))];
  return html`<h1>Messages</h1>
<p class="hint">What the back office texted and mailed. Sign in with ${format(phone)}: the code arrives here.</p>
<div class="row">${phones.map(
    (to) =>
      html`<section class="phone"><h2>${format(to)}</h2>${messages
        .filter(({ TO }) => TO === to)
        .slice(0, 8)
        .map(({ CONTENT, DATE_CREATED }) => {
          const [code] = /^\d{6}/.exec(CONTENT) ?? [];
          const text = code ? html`<mark>${code}</mark>${CONTENT.slice(code.length)}` : CONTENT;
          return html`<p class="bubble">${text}</p><small>${ago(DATE_CREATED)}</small>`;
        })}</section>`,
  )}</div>
${!messages.length && html`<p class="box empty">No messages yet.</p>`}`;
}

/** "14155550134" as (415) 555-0134; an e-mail address stays as it is. */
export const format = (to: string): string => to.replace(/^1(\d{3})(\d{3})(\d{4})$/, "($1) $2-$3");

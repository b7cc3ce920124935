/*
 * Draws the conversations of the demo office as one column of bubbles per phone, and lets somebody
 * act as a customer. The page merges two stores, what the office sent and what went through its
 * support chat, into one list and groups it by phone at each request. The form posts to the action
 * below, which writes or scans as that customer and answers with the address of the same page.
 * Phone and refusal travel back in that address, so nothing is kept between requests.
 */
import { Refusal } from "../call";
import { newcomers } from "../seed/customers";
import type { Demo } from "../server";
import { ago, html } from "./layout";
import type { Actions } from "./pages";

/** The phones of everybody who got a message or wrote one, the latest phone first; and a customer's phone to use. */
export function messagesPage({ office, phone }: Demo, query: Record<string, string>) {
  // A message dated ahead stays hidden until its time has come.
  const sent = office.messages.filter(({ DATE_CREATED }) => DATE_CREATED <= Date.now());
  const texts = office.supportTexts.list().map(({ PHONE, ...text }) => ({ ...text, TO: PHONE }));
  // Reversing first matters for equal dates: the sort is stable, so of two messages from the same
  // millisecond the one listed later comes first.
  const messages = [...texts, ...sent].reverse().sort((a, b) => b.DATE_CREATED - a.DATE_CREATED);
  // A Set keeps the order of first sight, so the phone with the latest message leads.
  const phones = [...new Set(messages.map(({ TO }) => TO))];
  const registers = office.devices.filter(({ STATUS }) => Number(STATUS) === 1).reverse();
  return html`<h1>Messages</h1>
<p class="hint">What the back office texted and mailed. Sign in with ${format(phone)}: the code arrives here.</p>
<form method="post" action="/demo/messages/customer"><section class="box customer"><h2>Be a customer</h2>
<input name="phone" aria-label="Your phone" size="14" value="${format(query.phone ?? newcomers.june.PHONE!)}">
<input name="text" aria-label="Your message" placeholder="Write to the café">
<button class="main" name="do" value="write">Send</button>
<select name="device" aria-label="Register">${registers.map(({ ID, NAME }) => html`<option value="${ID}">${NAME}</option>`)}</select>
<button name="do" value="scan">Scan its code</button>
${query.refused && html`<span role="alert">${query.refused}</span>`}</section></form>
<div class="row">${phones.map(
    (to) =>
      html`<section class="phone"><h2>${format(to)}</h2>${messages
        .filter(({ TO }) => TO === to)
        .slice(0, 8)
        .reverse() // an answer below its question
        .map((message) => {
          const { CONTENT, DATE_CREATED } = message;
          const [code] = /^\d{6}/.exec(CONTENT) ?? [];
          const text = code ? html`<mark>${code}</mark>${CONTENT.slice(code.length)}` : CONTENT;
          const isOwn = "USER_TEXT" in message && message.USER_TEXT === 1;
          return html`<p class="bubble ${isOwn && "own"}">${text}</p><small>${ago(DATE_CREATED)}</small>`;
        })}</section>`,
  )}</div>`;
}

export const messageActions: Actions = {
  "/demo/messages/customer": (demo, form) => {
    // "(415) 555-0134" and "+1 415 555 0134" both become "14155550134": the last ten digits are
    // kept and the 1 is put in front again.
    const phone = `1${(form.phone ?? "").replace(/\D/g, "").slice(-10)}`;
    const query = new URLSearchParams({ phone });
    try {
      // A scan ignores the text field, and an empty text does nothing.
      if (form.do === "scan") demo.customer(phone).scanAt({ ID: Number(form.device) });
      else if (form.text) demo.customer(phone).write(form.text);
    } catch (failure) {
      // A refusal is shown beside the form; other failures go on to the caller.
      if (!(failure instanceof Refusal)) throw failure;
      query.set("refused", failure.message);
    }
    return `/messages?${query}`;
  },
};

/** "14155550134" as (415) 555-0134; an e-mail address stays as it is. */
export const format = (to: string): string => to.replace(/^1(\d{3})(\d{3})(\d{4})$/, "($1) $2-$3");

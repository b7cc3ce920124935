// The card processor's own address, to which the app sends the digits of a keyed card. It isn't the back office: it
// takes forms, knows the app by its publishable key, and answers without an envelope.
import type { IncomingMessage, ServerResponse } from "node:http";
import { readBody } from "../body";
import { Refusal } from "../call";
import { createToken, holdCard, type KeyedCard } from "../counter/keyedCards";
import type { Office } from "../office/office";
import type { Demo } from "../server";

const paths = new Map<string, (office: Office, form: Record<string, unknown>) => KeyedCard>([
  ["/processor/tokens", createToken],
  ["/processor/payment_methods", (office, form) => holdCard(office, form["card[token]"])],
]);

/** Answers whether the request was for the processor. Any fault on "processor/…" cuts the line to it. */
export async function serveProcessor(
  { office, faults }: Demo,
  request: IncomingMessage,
  response: ServerResponse,
  path: string,
): Promise<boolean> {
  const work = paths.get(path);
  if (!work) return false;
  const headers = { "access-control-allow-origin": "*", "access-control-allow-headers": "authorization" };
  const answer = (status: number, reply: object) =>
    response.writeHead(status, { ...headers, "content-type": "application/json" }).end(JSON.stringify(reply));

  if (request.method !== "POST") answer(200, {});
  else if (faults.next("POST", path.slice(1))) request.socket.destroy();
  else if (!/^Bearer \S+/.test(request.headers.authorization ?? "")) {
    answer(401, { error: { message: "You did not provide an API key." } });
  } else {
    const form = (await readBody(request)) ?? {};
    try {
      const { ID, brand, last4 } = office.db.change(() => work(office, form));
      answer(200, { id: ID, card: { brand, last4 } });
    } catch (failure) {
      if (!(failure instanceof Refusal)) throw failure;
      answer(402, failure.more);
    }
  }
  return true;
}

import { readText } from "@/platform/readText";
import { isRecord } from "@/values/isRecord";
import { type Answer, fillGaps } from "./fillGaps";
import { noteOfficeTime } from "./officeTime";

export type Method = "GET" | "POST" | "PUT" | "PATCH" | "DELETE";

/** What every runtime's failure to reach the back office is called here. Callers look for it. */
export const NO_CONNECTION = "Network request failed";

/** A line can die without a word: a sale would wait for ever. Who has paid cash waits so long for the back office. */
export const PATIENCE = { usual: 60_000, long: 300_000, cash: 10_000 };

export interface Patience {
  /** Whole menus and whole lists take their time on a slow line, and the back office has to count for a report. */
  isLong?: boolean;
}

/** Asks with a JSON body. What a GET is given goes into the address instead. */
export function send<Data>(
  address: string,
  method: Method,
  headers: Record<string, string>,
  body: object | null | undefined,
  patience?: Patience,
): Promise<Answer<Data>> {
  if (method === "GET") return exchange(body ? address + toQuery(body) : address, { method, headers }, patience);
  return exchange(address, { method, headers, body: body ? JSON.stringify(body, leaveOut) : undefined }, patience);
}

/** A line has its product at hand, which is larger than all else of it. To the back office, `OBJECT_ID` says as much. */
const leaveOut = (key: string, value: unknown) =>
  key === "product" && isRecord(value) && "CUSTOMIZATIONS" in value ? undefined : value;

/**
 * Opens a reply's envelope: resolves with its `data`, rejects with the whole of it when the back office refused. The
 * HTTP status says nothing here.
 */
export async function exchange<Data>(address: string, init: RequestInit, patience?: Patience): Promise<Answer<Data>> {
  const asked = Date.now();
  const { text, date } = await ask(address, init, patience);
  const reply = JSON.parse(text);
  if (reply === null || typeof reply !== "object") throw new TypeError(`No reply of the back office: ${text}`);
  noteOfficeTime(date, asked);
  if (reply.success) return fillGaps(reply.data);
  if (isSignedOut(reply)) signedOut(reply.error, (init.headers as Record<string, string>).Authentication);
  throw reply;
}

let signedOut = (_code: string, _token?: string) => {};

/** Calls back at every refusal that says so, with its code and the token that no longer counts. Gives the end of it. */
export function onSignedOut(listener: typeof signedOut): () => void {
  signedOut = listener;
  return () => {
    if (signedOut === listener) signedOut = () => {};
  };
}

/** Whatever is answered, with any status. */
export const fetchText = async (address: string, init: RequestInit): Promise<string> => (await ask(address, init)).text;

async function ask(address: string, init: RequestInit, { isLong }: Patience = {}) {
  const waiting = new AbortController();
  const timer = setTimeout(() => waiting.abort(), isLong ? PATIENCE.long : PATIENCE.usual);
  try {
    const reply = await fetch(address, { ...init, signal: waiting.signal });
    return { text: await readText(reply), date: reply.headers.get("Date") };
  } catch (cause) {
    throw new TypeError(NO_CONNECTION, { cause });
  } finally {
    clearTimeout(timer);
  }
}

/** Whether the back office answered and said no. After any other failure nobody knows what it did. */
export const isRefusal = (failure: unknown): boolean =>
  typeof failure === "object" && failure !== null && !(failure instanceof Error);

/** For what a refusal makes needless: `removeItem(id, line).catch(passRefusal)`. Any other failure stands. */
export function passRefusal(failure: unknown): void {
  if (!isRefusal(failure)) throw failure;
}

/** Why the back office said no. It writes its code into `error`, `error.name` or `message`, path by path. */
export function refusalCode(failure: unknown): string | null {
  if (!isRefusal(failure)) return null;
  const { error, message } = failure as { error?: { name?: unknown }; message?: unknown };
  const texts = [error, error?.name, message].filter((text) => typeof text === "string");
  return texts.find((text) => /^[A-Z][A-Z0-9_]+$/.test(text)) ?? texts[0] ?? null;
}

/** Whether the back office says that this device's sign-in no longer counts. It then refuses whatever it is asked. */
export const isSignedOut = (failure: unknown): boolean =>
  ["SESSION_INVALID", "SESSION_EXPIRED", "DEVICE_INVALID"].includes(
    (failure as { error?: string } | null)?.error ?? "",
  );

/** What a cashier reads then. */
export const SIGNED_OUT = "This device has been signed out. Please log out and log back in.";

const toQuery = (body: object): string =>
  `?${Object.entries(body)
    .filter(([, value]) => value !== undefined)
    .map(([key, value]) => `${key}=${encodeURIComponent(toText(value))}`)
    .join("&")}`;

const toText = (value: unknown): string => (Array.isArray(value) ? value.map(toText).join(",") : String(value));

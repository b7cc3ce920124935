import { dropPicture, readPicture } from "@/platform/pictures";
import { getStore } from "@/running";
import { getURL, VERSION } from "./config";
import type { Answer } from "./fillGaps";
import { exchange, type Method, type Patience, send } from "./transport";

/**
 * Asks the back office. Resolves with the reply's `data`; rejects with the whole reply when the back office refused
 * (its `error` says why), else with a failure whose text says "Network request failed" when there was no answer.
 */
export async function request<Data = unknown>(
  path: string,
  method: Method = "GET",
  body?: object | null,
  patience?: Patience,
): Promise<Answer<Data>> {
  // Nothing may be awaited before this: the credentials are those of the moment of the call.
  const headers: Record<string, string> = {
    ...credentials(),
    "Content-Type": "application/json",
    Versioning: VERSION,
  };
  const account = getStore()?.getState().auth.account?.ID;
  if (account) headers.accountid = String(account);
  try {
    return await send<Data>(getURL() + path, method, headers, body, patience);
  } catch (failure) {
    // Callers that sent no JSON body get the failure's message as a text in quotes.
    const sentNone = body === null || (method === "GET" && body !== undefined);
    throw sentNone && failure instanceof Error ? JSON.stringify(failure.message) : failure;
  }
}

/**
 * Sends a picture of this device, deletes it there, and tells `done` what failed or where the picture lies now.
 */
export async function uploadImage<Stored = unknown>(
  path: string,
  picture: { path: string },
  done: (failure: unknown, stored?: Answer<Stored>) => void,
): Promise<void> {
  const headers = credentials();
  let outcome: [failure: unknown, stored?: Answer<Stored>];
  try {
    const form = new FormData(); // the transport adds the content type, since it chooses the boundary
    form.append("file", await readPicture(picture.path, "selfie.jpg", "image/jpg"), "selfie.jpg");
    outcome = [null, await exchange<Stored>(getURL() + path, { method: "POST", headers, body: form })];
  } catch (failure) {
    outcome = [failure];
  }
  dropPicture(picture.path);
  done(...outcome);
}

function credentials(): Record<string, string> {
  const auth = getStore()?.getState().auth;
  const headers: Record<string, string> = { Accept: "application/json", Authentication: String(auth?.token ?? null) };
  if (auth?.location != null) headers.location = String(auth.location);
  if (auth?.device != null) headers["device-token"] = auth.device;
  return headers;
}

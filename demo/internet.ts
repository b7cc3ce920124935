// The tablets' line to the back office, which can be gone for one of them or for all. What stands on the counter, and
// the app itself, stay within reach, as on a real tablet.

import type { IncomingMessage } from "node:http";
import { isLocalhost } from "./ownPage";

/** In the place of a tablet's address. */
export const EVERYBODY = "everybody";

const REMOTE = /^\/(api|processor|maps|updates)\//;

export function makeInternet() {
  /** What each is called, by its address. */
  const tablets = new Map<string, string>();
  const cut = new Set<string>();
  const isCut = (request: IncomingMessage) => cut.has(EVERYBODY) || cut.has(addressOf(request));
  return {
    tablets,
    cut,
    isCut,
    reaches: (request: IncomingMessage, path: string) => !REMOTE.test(path) || !isCut(request),
    /** A customer's display says no name: it keeps the one that it had before. */
    meet(request: IncomingMessage, name?: string) {
      const address = addressOf(request);
      if (name || !tablets.has(address)) tablets.set(address, name ?? "Tablet");
    },
  };
}

const addresses = new WeakMap<IncomingMessage, string>();

/** Each name of this machine is a tablet of its own, and so is each other machine. */
function addressOf(request: IncomingMessage): string {
  // A connection that has ended doesn't tell any more where it came from.
  const known = addresses.get(request);
  if (known) return known;
  const { host = "" } = request.headers;
  const address = isLocalhost(host.replace(/:\d+$/, "")) ? host : (request.socket.remoteAddress ?? host);
  addresses.set(request, address);
  return address;
}

import type { IncomingMessage } from "node:http";
import { isIP } from "node:net";
import { hostname, networkInterfaces } from "node:os";

/** Only a page that came from this very server may print. Programs outside a browser send no origin: not they. */
export function isOwnPage({ headers }: IncomingMessage): boolean {
  const { origin = "", host } = headers;
  return isOnThisMachine(origin) && new URL(origin).host === host;
}

/** That an origin equals the host asked for proves nothing: anybody can let a name of theirs lead here. */
export function isOnThisMachine(origin: string): boolean {
  if (!URL.canParse(origin)) return false;
  const name = new URL(origin).hostname;
  const own = hostname().toLowerCase();
  const addresses = Object.values(networkInterfaces()).flatMap((each = []) => each.map(({ address }) => address));
  const names = [own, own.split(".")[0], `${own.split(".")[0]}.local`, ...addresses];
  return isLocalhost(name) || names.includes(name.replace(/^\[|]$/g, ""));
}

/**
 * A website can let its own name lead here, and its visitor's browser would then take the two for one. An address is
 * nobody's: a tablet's emulator has one of its own for this machine.
 */
export function isForeignName(host = ""): boolean {
  const origin = `http://${host}`;
  return !isOnThisMachine(origin) && !(URL.canParse(origin) && isIP(new URL(origin).hostname));
}

/** Browsers lead these names to the machine that they run on, whatever the network says. */
export const isLocalhost = (name: string): boolean => /(^|\.)localhost$|^127\.0\.0\.1$/.test(name);

import { getStore } from "@/running";

const known = new Set<string>();

/**
 * The credentials that the app holds, or held since it started: a step recorded before a sign-out may be sent after
 * it. A device's unique id is its token, so those of the whole location count.
 */
export function knownSecrets(): string[] {
  const state = getStore()?.getState();
  if (state) {
    const { auth, shop } = state;
    const tokens = [auth.token, auth.device, auth.secret, ...shop.devices.map((device) => device.UNIQUE_ID)];
    for (const token of tokens) if (token && token.length >= 8) known.add(token);
  }
  return [...known];
}

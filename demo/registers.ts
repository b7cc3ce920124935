// What a register does that isn't one: for tests, and for the pages beside the app.

import { exampleDevices } from "@/records/examples";
import type { Settings } from "@/records/settings";
import { newToken } from "./office/secrets";
import { settingsOf } from "./office/settings";
import type { Run } from "./opening";
import { fillUp, findKnown } from "./requests";
import { accounts } from "./seed/accounts";

export function makeRegisters(getRun: () => Run) {
  /** What a register that is already set up keeps in its `auth` slice. */
  function signedIn(device: { ID: number } = exampleDevices.front) {
    const { sessions, devices } = getRun().office;
    const { ID: token } = sessions.put({ ID: newToken("user"), ACCOUNT: 1 });
    const { UNIQUE_ID, LOCATION_ID: location } = devices.get(device.ID)!;
    return { token, device: UNIQUE_ID, location };
  }

  /** One request as a register sends it, with null for the fields that aren't given; answers with the whole reply. */
  async function ask(method: string, path: string, body: object = {}, who = signedIn()) {
    const general = findKnown("general", method, path.split("?")[0]!);
    const known = general ?? findKnown("tickets", method, path);
    const headers = {
      "content-type": "application/json",
      authentication: who.token,
      location: String(who.location),
      "device-token": who.device,
      ...(!general && { source: "Somebody" }),
    };
    const reply = await fetch(`http://127.0.0.1:${getRun().port}/api/${path}`, {
      method,
      headers,
      ...(method !== "GET" && { body: JSON.stringify(known ? fillUp(known, body) : body) }),
    });
    // Whoever asks here may know why it was refused.
    return JSON.parse(await reply.text(), (key, value) =>
      typeof value === "string" && /^(error|message)$/.test(key) ? value.replace(/_[0-9A-F]{4}$/, "") : value,
    );
  }

  return {
    /** Signs in, with the code of `lastCode()`. */
    phone: accounts[0]!.PHONE,
    lastCode: () => /\d{6}/.exec(getRun().office.messages.list().at(-1)?.CONTENT ?? "")?.[0] ?? null,
    signedIn,
    ask,
    /** Another register changes settings of the location. */
    changeSettings(changes: Settings, device: { ID: number } = exampleDevices.bar) {
      const who = signedIn(device);
      const SETTINGS = { ...settingsOf(getRun().office, who.location), ...changes };
      return ask("PATCH", "settings", { SETTINGS }, who);
    },
    /** Everybody's sign-in has been too long ago. */
    expireSessions() {
      const { sessions } = getRun().office;
      for (const session of sessions.list()) sessions.put({ ...session, EXPIRED: true });
    },
  };
}

// From a phone number to a registered device.

import { randomInt } from "node:crypto";
import { DEVICE_TYPES, type Location } from "@/records/shop";
import { type Call, Refusal, type Routes } from "../call";
import type { OfficeDevice } from "../office/access";
import { sendMessage } from "../office/messages";
import type { Office } from "../office/office";
import { firstPrinters } from "../office/printing";
import { newToken } from "../office/secrets";
import { firstSettings } from "../office/settings";
import { accounts } from "../seed/accounts";

/**
 * Ten minutes in milliseconds, 600,000, because it is compared with a difference of two Date.now()
 * values.
 */
const CODE_LIFETIME = 10 * 60_000;
/**
 * Counts wrong codes for one login. The fifth wrong code raises TRIES to 5, and from then on even
 * the right code is refused.
 */
const MAX_TRIES = 5;

/**
 * The caller's write function picks the recipient and the wording, so both ways of sending share
 * one lookup and one kind of login. The returned ID must come back as UNIQUE when the login is
 * completed.
 */
function sendCode({ office, text }: Call, write: (code: string, phone: string) => [to: string, content: string]) {
  const phone = text("PHONE");
  const account = accounts.find(({ PHONE }) => PHONE === phone);
  if (!account) throw new Refusal("ACCOUNT_INVALID", `Nobody signs in with ${phone}`);
  if (account.UNSUBSCRIBED) throw new Refusal("PHONE_UNSUBSCRIBED", "This phone wrote STOP");
  // The upper bound of randomInt is exclusive, so codes run from 100000 to 999999 and have six
  // digits without padding. It is kept as a string because the later comparison with TOKEN is
  // strict.
  const login = { ID: newToken("login"), PHONE: phone, CODE: String(randomInt(100_000, 1_000_000)), TRIES: 0 };
  office.logins.put({ ...login, DATE: Date.now() });
  sendMessage(office, ...write(login.CODE, phone));
  return login.ID;
}

/** A location of the signed-in account. */
function locationOf({ account }: Call, id: unknown): Location {
  // An ID from the path is a string and one from the body may be a number. Number() lets "12" and
  // 12 find the same location.
  const location = account.LOCATIONS.find(({ ID }) => ID === Number(id));
  if (!location) throw new Refusal("LOCATION_INVALID", `No location of this account: ${id}`);
  return location;
}

export const loginRoutes: Routes = {
  "POST login/initiate": (call) => sendCode(call, (code, phone) => [phone, `${code} is your sign-in code.`]),
  "POST login/initiate/email": (call) =>
    sendCode(call, (code) => ["owner@example.com", `${code} is your sign-in code.`]),
  "POST login/complete": ({ office, text }) => {
    const login = office.logins.get(text("UNIQUE"));
    // An unknown, used up or expired login gets the same refusal, and this comes before the code
    // is looked at.
    if (!login || login.TRIES >= MAX_TRIES || Date.now() - login.DATE > CODE_LIFETIME) {
      throw new Refusal("LOGIN_INVALID", "Ask for a new code");
    }
    if (text("TOKEN") !== login.CODE) {
      // The raised count is stored first, and the refusal is returned, not thrown, so the handler
      // ends normally.
      office.logins.put({ ...login, TRIES: login.TRIES + 1 });
      return new Refusal("CODE_INVALID", "Not the code that was sent");
    }
    // Removing the login makes a code good for one session only.
    office.logins.remove(login.ID);
    // Sure to exist while the accounts stay as they are: sendCode stores a login only after
    // finding its phone among them.
    const account = accounts.find(({ PHONE }) => PHONE === login.PHONE)!;
    return office.sessions.put({ ID: newToken("user"), ACCOUNT: account.ID }).ID;
  },
  "POST logout": ({ office, token }) => office.sessions.remove(token),

  "GET partner/partners": ({ account }) => ({ locations: account.LOCATIONS, account: { ID: account.ID } }),
  "GET partner/devices/:location": (call) => {
    const { ID } = locationOf(call, call.param("location"));
    return call.office.devices.filter(({ LOCATION_ID }) => LOCATION_ID === ID);
  },
  "POST partner/setup": (call) => {
    const { ID } = locationOf(call, call.body.LOCATION_ID);
    return addDevice(call.office, ID, call.text("NAME").trim() || "Register").UNIQUE_ID;
  },
  "POST partner/devices/activate": (call) => {
    const { ID } = locationOf(call, call.body.LOCATION_ID);
    const device = call.office.devices.find(({ UNIQUE_ID }) => UNIQUE_ID === call.text("DEVICE_ID"));
    // A missing device gives undefined here, which differs from the ID and refuses before STATUS
    // is read.
    if (device?.LOCATION_ID !== ID || Number(device.STATUS) !== 1) throw new Refusal("RECORD_NOT_FOUND", "Not in use"); // DEVICE_INVALID would sign out whoever asks
  },

  /** Whether the tablet may go on as the register that it was. */
  "GET partner/valid/v2": ({ device, account }) => Boolean(device && account),
  "GET partner/validate": ({ device, account }) => Boolean(device && account),
};

/** A new register, with the settings and printers that it starts with. */
export function addDevice(office: Office, LOCATION_ID: number, NAME: string): OfficeDevice {
  const ID = office.db.next("device", 21);
  const TYPE = DEVICE_TYPES.REGISTER;
  const device = office.devices.put({
    ID,
    UNIQUE_ID: newToken("device"),
    NAME,
    TYPE,
    STATUS: 1,
    SETTINGS: {},
    LOCATION_ID,
  });
  office.deviceSettings.put({ ID, SETTINGS: firstSettings(ID) });
  for (const printer of firstPrinters(device)) office.printers.put(printer);
  return device;
}

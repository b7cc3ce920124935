// From a phone number to a registered device.
import { randomInt, randomUUID } from "node:crypto";
import { DEVICE_TYPES, type Location } from "@/records/shop";
import { type Call, Refusal, type Routes } from "../call";
import type { OfficeDevice } from "../office/access";
import { sendMessage } from "../office/messages";
import { firstPrinters } from "../office/printing";
import { firstSettings } from "../office/settings";
import { accounts } from "../seed/accounts";

const CODE_LIFETIME = 10 * 60_000;
const MAX_TRIES = 5;

const newToken = (kind: string) => `${kind}_${randomUUID().replaceAll("-", "")}`;

function sendCode({ office, text }: Call, write: (code: string, phone: string) => [to: string, content: string]) {
  const phone = text("PHONE");
  const account = accounts.find(({ PHONE }) => PHONE === phone);
  if (!account) throw new Refusal("ACCOUNT_INVALID", `Nobody signs in with ${phone}`);
  if (account.UNSUBSCRIBED) throw new Refusal("PHONE_UNSUBSCRIBED", "This phone wrote STOP");
  const login = { ID: newToken("login"), PHONE: phone, CODE: String(randomInt(100_000, 1_000_000)), TRIES: 0 };
  office.logins.put({ ...login, DATE: Date.now() });
  sendMessage(office, ...write(login.CODE, phone));
  return login.ID;
}

/** A location of the signed-in account. */
function locationOf({ account }: Call, id: unknown): Location {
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
    if (!login || login.TRIES >= MAX_TRIES || Date.now() - login.DATE > CODE_LIFETIME) {
      throw new Refusal("LOGIN_INVALID", "Ask for a new code");
    }
    if (text("TOKEN") !== login.CODE) {
      office.logins.put({ ...login, TRIES: login.TRIES + 1 });
      return new Refusal("CODE_INVALID", "Not the code that was sent");
    }
    office.logins.remove(login.ID);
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
    const { office, text } = call;
    const location = locationOf(call, call.body.LOCATION_ID);
    const device: OfficeDevice = {
      ID: office.db.next("device", 21),
      UNIQUE_ID: newToken("device"),
      NAME: text("NAME").trim() || "Register",
      TYPE: DEVICE_TYPES.REGISTER,
      STATUS: 1,
      SETTINGS: {},
      LOCATION_ID: location.ID,
    };
    office.devices.put(device);
    office.deviceSettings.put({ ID: device.ID, SETTINGS: firstSettings(device.ID) });
    for (const printer of firstPrinters(device)) office.printers.put(printer);
    return device.UNIQUE_ID;
  },
  "POST partner/devices/activate": (call) => {
    const { ID } = locationOf(call, call.body.LOCATION_ID);
    const device = call.office.devices.find(({ UNIQUE_ID }) => UNIQUE_ID === call.text("DEVICE_ID"));
    if (device?.LOCATION_ID !== ID || Number(device.STATUS) !== 1) throw new Refusal("DEVICE_INVALID", "Not in use");
  },

  /** Whether the tablet may go on as the register that it was. */
  "GET partner/valid/v2": ({ device, account }) => Boolean(device && account),
  "GET partner/validate": ({ device, account }) => Boolean(device && account),
};

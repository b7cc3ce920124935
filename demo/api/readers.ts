// Pairing card readers, and the log of how well they answer.
import { HOUR } from "@/records/common";
import type { CardReader, ReaderLogEntry } from "@/records/readers";
import { type Call, Refusal, type Routes } from "../call";
import { hasOwnRecord, isInSimpleMode, type Ping, readersOf, redeemCode, setWifiReader } from "../office/pairing";
import { isDeviceHere, namedDevice } from "../office/printing";
import { readerOf } from "../office/readers";

export const readerRoutes: Routes = {
  "GET readers": (call) =>
    call.office.cardReaders
      .filter(({ TARGET_DEVICE_ID }) => isDeviceHere(call, TARGET_DEVICE_ID))
      .map((reader) => shown(call, reader)),
  "POST readers": (call) => {
    // Any type other than "BLUETOOTH" is taken as "WIFI".
    const TYPE = call.text("TYPE") === "BLUETOOTH" ? "BLUETOOTH" : "WIFI";
    // Read before the code is redeemed, so a wrong mode or device refuses the request first.
    const fields = readFields(call, TYPE);
    const hardware =
      TYPE === "WIFI"
        ? { SERIAL_NUMBER: redeemCode(call.office, call.body.CODE), DEVICE_TYPE: "Countertop reader" }
        : { SERIAL_NUMBER: namedHandheld(call), DEVICE_TYPE: "Handheld reader" };
    return save(call, {
      ID: call.office.db.next("card reader", 101),
      TYPE,
      DATE_ARCHIVED: null,
      ...fields,
      ...hardware,
    });
  },
  "PATCH readers/:id": (call) => save(call, { ...findRecord(call), ...readFields(call, findRecord(call).TYPE) }),
  "DELETE readers/:id": (call) => save(call, { ...findRecord(call), DATE_ARCHIVED: Date.now() }),
  "POST readers/:id/repair": (call) => {
    // Repairing changes only the serial number: the record keeps its ID, name, mode and device.
    const reader = findRecord(call);
    return save(call, { ...reader, SERIAL_NUMBER: redeemCode(call.office, call.body.CODE, reader.ID) });
  },

  "POST partner/reader": ({ office, device, body }) => {
    // A device is served either by records or by this simple pairing. The check comes before the
    // code is redeemed.
    if (readersOf(office, device.ID).length) throw new Refusal("ADVANCED_READER_SETUP", "A record serves this device");
    redeemCode(office, body.CODE);
    setWifiReader(office, device.ID, readerOf(device.ID));
    return readerOf(device.ID);
  },
  "DELETE partner/reader": ({ office, device }) => setWifiReader(office, device.ID, null),

  /** A customer-facing reader answers a ping by way of the back office. */
  "POST readers/ping/:id": (call) => {
    const { office, body, text, number, tell, device } = call;
    const { ID: READER_ID, SERIAL_NUMBER } = findRecord(call);
    // Only a reader found and marked OFF stays silent. A serial number without an entry in
    // wifiReaders counts as answering.
    const responded = office.wifiReaders.get(SERIAL_NUMBER)?.OFF ? null : Date.now();
    const ping = { READER_ID, created: number("DATE_CREATED"), responded, confirmed: null, isDropped: false };
    office.pings.put({ ID: text("UNIQUE_ID"), ...ping });
    // Old pings are cleared whenever a new one comes, so the store needs no timer to stay small.
    for (const old of office.pings.filter((other) => !isRecent(other))) office.pings.remove(old.ID);
    // A silent reader sends no pong. The request's own fields go back with it, but READER_ID and
    // DEVICE_ID are set here and win.
    if (responded) tell("STATUS_PONG", { ...body, READER_ID, DEVICE_ID: device.ID });
  },
  "POST readers/ponged/:id": (call) => notePing(call, { confirmed: call.number("DATE_CONFIRMED") }),
  "POST readers/dropped/:id": (call) => notePing(call, { isDropped: true }),
  "GET readers/:id/logs": (call): ReaderLogEntry[] => {
    const { ID } = findRecord(call);
    const pings = call.office.pings.filter((ping) => ping.READER_ID === ID && isRecent(ping)).reverse();
    // Dropped outranks confirmed, so a ping that was both shows as dropped. One that was answered
    // but not confirmed is still pending, and one without an answer has no connection or battery
    // details.
    return pings.map(({ created, responded, confirmed, isDropped }) => ({
      status: isDropped ? "dropped" : confirmed ? "confirmed" : "pending",
      ...{ created, responded, confirmed },
      ...(responded && { connectionInfo: { strength: 82 }, powerState: { batteryLevel: 1 } }),
    }));
  },
};

function findRecord(call: Call): CardReader {
  const reader = call.office.cardReaders.get(Number(call.param("id")));
  // An archived reader counts as missing, so it can't be changed, repaired or archived again.
  if (!reader || reader.DATE_ARCHIVED || !isDeviceHere(call, reader.TARGET_DEVICE_ID)) {
    throw new Refusal("READER_INVALID", "No such reader");
  }
  return reader;
}

function readFields(call: Call, type: CardReader["TYPE"]) {
  // The mode must suit the type: "FRONT" is accepted for WIFI but refused for BLUETOOTH.
  const modes = type === "WIFI" ? (["POS", "FRONT"] as const) : (["CHIPPER"] as const);
  const MODE = modes.find((mode) => mode === call.body.MODE);
  const TARGET_DEVICE_ID = namedDevice(call, "TARGET_DEVICE_ID");
  if (!MODE) throw new Refusal("REQUEST_INVALID", `No mode of such a reader: ${call.body.MODE}`);
  if (isInSimpleMode(call.office, TARGET_DEVICE_ID)) throw new Refusal("BASIC_READER_SETUP");
  return { NAME: call.text("NAME"), MODE, TARGET_DEVICE_ID, SETTINGS: call.record<CardReader["SETTINGS"]>("SETTINGS") };
}

function namedHandheld({ office, record }: Call): string {
  const handheld = office.handhelds.get(String(record("READER").serialNumber));
  if (!handheld) throw new Refusal("READER_INVALID", "No such reader");
  return handheld.ID;
}

/** A device takes its payments on an internet reader while a record of the mode "POS" serves it. */
function save(call: Call, reader: CardReader): CardReader {
  const { office, tell } = call;
  // Must be read before the put below, which replaces it.
  const before = office.cardReaders.get(reader.ID);
  office.cardReaders.put(reader);
  // Both the old and the new device are set anew. When a "POS" reader moves from device 3 to 5,
  // device 3 loses its internet reader unless hasOwnRecord still finds a record for it, and 5 gets
  // one. A new reader has no earlier state and stands in for it, which only repeats the same step.
  for (const { MODE, TARGET_DEVICE_ID: host } of [before ?? reader, reader]) {
    if (MODE === "POS") setWifiReader(office, host, hasOwnRecord(office, host) ? readerOf(host) : null);
  }
  tell("CARD_READER_UPSERT", shown(call, reader));
  return shown(call, reader);
}

function shown({ office }: Call, reader: CardReader): CardReader {
  // The name is looked up on the way out and isn't stored with the reader, so renaming a device
  // shows at once.
  const DEVICE_NAME = office.devices.get(reader.TARGET_DEVICE_ID)?.NAME ?? "";
  return reader.MODE === "FRONT" ? { ...reader, FRONT_FACING_DISPLAY: { DEVICE_NAME } } : reader;
}

/**
 * Both the clearing and the log use this limit, so they agree on which pings count. Exactly an
 * hour old is no longer recent.
 */
const isRecent = ({ created }: Ping) => Date.now() - created < HOUR;

function notePing({ office, text }: Call, news: Partial<Ping>) {
  const ping = office.pings.get(text("UNIQUE_ID"));
  // News of a ping that is unknown or already cleared is dropped without a refusal.
  if (ping) office.pings.put({ ...ping, ...news });
}

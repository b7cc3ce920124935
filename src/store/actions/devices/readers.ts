import { fetchReaders } from "@/backoffice/readers";
import { request } from "@/backoffice/request";
import {
  type CardReader,
  gradeLink,
  READER_DISCONNECTED,
  READER_SLOW_CONNECTION,
  type WifiReader,
} from "@/records/readers";
import { deviceSetting } from "@/records/settings";
import { perStore } from "@/store/perStore";
import type { RootState, Thunk } from "@/store/reducer";
import { type ReaderPing, updateReaderPingID, updateReaderPings, updateReaderStatus } from "@/store/slices/connection";
import { updateCardReaders } from "@/store/slices/hardware";
import { storeReply } from "@/store/whileBound";
import { randomSecureString } from "@/values/ids";
import { ignore } from "@/values/ignore";
import { keepAsking } from "@/values/keepAsking";
import { asyncTimeout } from "@/values/wait";

const PING_PERIOD = 15_000;

/** Loads the location's card readers, and from then on watches the link to the customer-facing one. */
export const setupCardReaders = (): Thunk => (dispatch, getState) => {
  dispatch(updateReaderStatus(null));
  const { device } = getState().auth;
  const load = async () => {
    await dispatch(storeReply(fetchReaders(), updateCardReaders));
    // The companion app's own link is measured elsewhere.
    if (deviceSetting(getState().shop.deviceSettings, "CARD_READER_V2") !== "1") dispatch(setupReaderPolling());
  };
  keepAsking(load, () => getState().auth.device === device); // until then, those known before stay
};

const polling = perStore(() => ({ stop: () => {} }));

/** Starts, or starts anew, to ask the customer-facing reader for a sign of life. */
export const setupReaderPolling = (): Thunk => (dispatch, getState) => {
  polling(getState).stop();
  dispatch(updateReaderPings({}));
  const ping = () => void dispatch(pingReader());
  const first = setTimeout(ping, 1000);
  const loop = setInterval(ping, PING_PERIOD);
  polling(getState).stop = () => {
    clearTimeout(first);
    clearInterval(loop);
  };
  dispatch(updateReaderPingID(Number(loop)));
};

const pingReader = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const reader = frontReaderOf(getState());
  if (!getState().hardware.connected || !reader) return;
  const ping = { UNIQUE_ID: `ping_${randomSecureString()}`, DATE_CREATED: Date.now() };
  // Before it leaves: its answer can overtake the reply.
  dispatch(updateReaderPings({ ...getState().connection.readerPings, [ping.UNIQUE_ID]: ping }));
  try {
    await request(`readers/ping/${reader.ID}`, "POST", ping);
  } catch {
    return dispatch(forgetPing(ping));
  }
  await asyncTimeout(PING_PERIOD);

  // The answer comes as an event, which takes the ping off the list.
  const { connection, hardware } = getState();
  if (!hardware.connected || !connection.readerPings[ping.UNIQUE_ID]) return;
  request(`readers/dropped/${reader.ID}`, "POST", { ...ping, DATE_DROPPED: Date.now() }).catch(ignore);
  const wasSlow = connection.readerStatus === READER_SLOW_CONNECTION;
  dispatch(updateReaderStatus(wasSlow ? READER_DISCONNECTED : READER_SLOW_CONNECTION));
};

const forgetPing =
  ({ UNIQUE_ID }: ReaderPing): Thunk =>
  (dispatch, getState) => {
    const { [UNIQUE_ID]: _, ...unanswered } = getState().connection.readerPings;
    dispatch(updateReaderPings(unanswered));
  };

/** What a reader answers to a ping. */
interface ReaderPong extends ReaderPing {
  /** The register that asked. */
  DEVICE_ID: number;
  READER_ID: number;
}

/** Takes the ping off the list, and grades the link by the time that the answer took. */
export const takePong =
  (pong: ReaderPong): Thunk =>
  (dispatch, getState) => {
    if (pong.DEVICE_ID !== getState().shop.device?.ID) return;
    dispatch(forgetPing(pong));
    const now = Date.now();
    request(`readers/ponged/${pong.READER_ID}`, "POST", { DATE_CONFIRMED: now, ...pong }).catch(ignore);
    dispatch(updateReaderStatus(gradeLink(now - pong.DATE_CREATED, { good: 2000, decent: 5000, slow: 10_000 })));
  };

/** The reader of this register's customer-facing device. */
const frontReaderOf = ({ hardware, shop }: RootState): CardReader | undefined =>
  hardware.readers.find(
    (reader) => reader.MODE === "FRONT" && reader.DATE_ARCHIVED === null && reader.TARGET_DEVICE_ID === shop.device?.ID,
  );

/** Whether there is such a reader, not how its link works. */
export const isCardReaderConnected = (): Thunk<boolean> => (_, getState) => !!frontReaderOf(getState());

/** "" without an internet reader. */
export const fetchWifiReaderId = (): Thunk<string> => (_, getState) =>
  deviceSetting(getState().shop.deviceSettings, "WIFI_READER");

/** Whether this device has an internet reader, which the back office drives. */
export const isWifiReader = (): Thunk<boolean> => (dispatch) => !!dispatch(fetchWifiReaderId());

/** Whether it was online when last asked. One that was removed since is nobody's any more. */
export const hasWifiReader = (): Thunk<boolean> => (dispatch, getState) =>
  !!getState().hardware.wifiReader && dispatch(isWifiReader());

export const getWifiReader = (): Thunk<Promise<WifiReader | undefined>> => async (dispatch) => {
  const id = dispatch(fetchWifiReaderId());
  return id ? request<WifiReader>(`terminal/reader/${id}`) : undefined;
};

/** Null without a reader, and when the back office can't tell. */
const ask =
  <Field extends keyof WifiReader>(field: Field): Thunk<Promise<WifiReader[Field] | null>> =>
  async (dispatch) =>
    (await dispatch(getWifiReader()).catch(ignore))?.[field] ?? null;
/** "online" or "offline". */
export const getWifiReaderStatus = () => ask("status");
/** What the reader is busy with; null when it is idle, too. */
export const getWifiReaderAction = () => ask("action");

export const cancelWifiReaderAction = (): Thunk<Promise<unknown>> => async (dispatch) => {
  const id = dispatch(fetchWifiReaderId());
  return id ? request(`terminal/reader/${id}/cancel`, "POST", {}) : undefined;
};

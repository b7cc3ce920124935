import { request } from "@/backoffice/request";
import type { Settings } from "@/records/settings";
import { perStore } from "@/store/perStore";
import type { RootState, Thunk } from "@/store/reducer";
import { mergeDeviceSettings, mergeSettings } from "@/store/slices/shop";
import { whileBound } from "@/store/whileBound";
import { ignore } from "@/values/ignore";
import { untilCaughtUp } from "./readLocation";

const fields = { location: "settings", device: "deviceSettings" } as const;
type Scope = keyof typeof fields;

/** The keys to change. A function gives those that build on a stored value, and is asked when the save's turn comes. */
export type SettingsChanges = Settings | ((stored: Settings) => Settings);

/** The saves of one map wait for each other: each builds on the one before it, and the last tap counts. */
const queues = perStore((): Record<Scope, { last: Promise<unknown>; changed: Settings }> => {
  const begin = () => ({ last: Promise.resolve(), changed: {} });
  return { location: begin(), device: begin() };
});

function inTurn(getState: () => RootState, scope: Scope, save: () => Promise<void>): Promise<void> {
  const queue = queues(getState)[scope];
  const saved = whileBound(getState, queue.last).then(save);
  const last = saved.catch(ignore).then(() => {
    if (queue.last === last) queue.changed = {};
  });
  queue.last = last;
  return saved;
}

/** Saves settings of the location or of this device. Rejects, and leaves the store as it is, when that fails. */
export const saveSettings =
  (scope: Scope, changes: SettingsChanges): Thunk<Promise<void>> =>
  (dispatch, getState) =>
    inTurn(getState, scope, async () => {
      await dispatch(untilCaughtUp()); // the back office takes a map only as a whole
      // The event of an earlier save may hide a later one, until that one's comes, too.
      const stored = { ...getState().shop[fields[scope]], ...queues(getState)[scope].changed };
      const changed = typeof changes === "function" ? changes(stored) : changes;
      const SETTINGS = { ...stored, ...changed };
      if (scope === "location") return dispatch(saveBy(() => request("settings", "PATCH", { SETTINGS }), changed));
      await whileBound(getState, request("settings/device", "PATCH", { SETTINGS }));
      dispatch(mergeDeviceSettings(changed)); // no event tells of them
    });

const saveBy =
  (send: () => Promise<unknown>, changed: Settings): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const before = getState().shop.settings;
    await whileBound(getState, send());
    Object.assign(queues(getState).location.changed, changed);
    const { shop, hardware } = getState();
    // Once an event has come, this change has come by one, too, or is about to; and somebody may have undone it since.
    if (shop.settings === before || !hardware.connected) dispatch(mergeSettings(changed));
  };

/** Saves settings of the location by a request of their own. */
export const saveSettingBy =
  (send: () => Promise<unknown>, changed: Settings): Thunk<Promise<void>> =>
  (dispatch, getState) =>
    inTurn(getState, "location", () => dispatch(saveBy(send, changed)));

/** Resolves once the saves that are under way have ended, well or not. */
export const untilSettingsSaved = (): Thunk<Promise<unknown>> => (_, getState) =>
  Promise.all(Object.values(queues(getState)).map(({ last }) => last));

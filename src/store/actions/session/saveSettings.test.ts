/*
 * Checks how saveSettings keeps changes apart that overlap, with a mocked request that decides
 * what happens while a save is under way. Each save sends the whole map, so the saves of one scope
 * take turns and build on the stored map and on the changes accepted before. Where the line is
 * connected, slice actions dispatched inside the mock play the part of events.
 */
import { request } from "@/backoffice/request";
import type { LocationSettings } from "@/records/settings";
import { setupStore } from "@/store/setupStore";
import { updateSocketConnected } from "@/store/slices/hardware";
import { mergeSettings, updateSettings } from "@/store/slices/shop";
import { saveSettings } from "./saveSettings";

jest.mock("@/backoffice/request", () => ({ request: jest.fn() }));

test("of two settings changed at once neither undoes the other, and a refused one stays as it was", async () => {
  const store = setupStore();
  store.dispatch(updateSettings({ TIP_MODE: "AFTER", A: "0", B: "0", C: "0" }));
  jest.mocked(request).mockImplementation(async (_path, _method, body) => {
    // Refuses only the save of B. C is sent afterwards with B still "0", so it isn't refused.
    if ((body as { SETTINGS: { B?: string } }).SETTINGS.B === "1") throw { success: false };
  });

  const saves = ["A", "B", "C"].map((key) => store.dispatch(saveSettings("location", { [key]: "1" })));
  const device = store.dispatch(saveSettings("device", { SOUND_LOOPS: "2" }));
  expect((await Promise.allSettled(saves)).map(({ status }) => status)).toEqual(["fulfilled", "rejected", "fulfilled"]);
  await device;

  const stored = { TIP_MODE: "AFTER", A: "1", B: "0", C: "1" };
  expect(store.getState().shop).toMatchObject({ settings: stored, deviceSettings: { SOUND_LOOPS: "2" } });
  // The device's map has a queue of its own and doesn't wait behind the three saves, so the last
  // request is that of C.
  expect(request).toHaveBeenLastCalledWith("settings", "PATCH", { SETTINGS: stored });
  expect(request).toHaveBeenCalledWith("settings/device", "PATCH", { SETTINGS: { SOUND_LOOPS: "2" } });
});

test("a reply that comes late doesn't bring back what was changed again since", async () => {
  const store = setupStore();
  store.dispatch(updateSocketConnected(true));
  store.dispatch(updateSettings({ MINE: "0" }));
  jest.mocked(request).mockImplementationOnce(async () => {
    for (const MINE of ["1", "0"]) store.dispatch(mergeSettings({ MINE })); // this save's event, and another manager's
  });
  await store.dispatch(saveSettings("location", { MINE: "1" }));
  // The settings object changed during the request and the line is connected, so the save doesn't
  // merge its "1" again.
  expect(store.getState().shop.settings.MINE).toBe("0");
});

test("quick taps all hold, though the event of the first comes while the second is under way", async () => {
  const store = setupStore();
  store.dispatch(updateSocketConnected(true));
  store.dispatch(updateSettings({ A: "0", B: "0", C: "0" }));
  const sent: LocationSettings[] = [];
  jest.mocked(request).mockImplementation(async (_path, _method, body) => {
    // The event of A still says that B is "0". C has to take B from the changes remembered in the
    // queue, or it would send the old value.
    if (sent.length === 1) store.dispatch(updateSettings(sent[0]!));
    sent.push((body as { SETTINGS: LocationSettings }).SETTINGS);
  });
  await Promise.all(["A", "B", "C"].map((key) => store.dispatch(saveSettings("location", { [key]: "1" }))));
  expect(sent.at(-1)).toEqual({ A: "1", B: "1", C: "1" });
});

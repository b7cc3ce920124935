/*
 * Builds a register's state for tests that need no screens. The demo back office's address goes
 * into the environment first; then a new store is given the sign-in, the menu, the shop and a
 * connected socket, in that order. The caller gets the store's members together with actions
 * already bound to its dispatch, so a test calls an action and reads the state after it.
 */
import { bindActionCreators } from "@reduxjs/toolkit";
import { setupKestrelTickets } from "@/backoffice/tickets";
import { exampleLocation, exampleSettings } from "@/records/examples";
import { exampleMenu } from "@/records/examples/menu";
import type { DeviceSettings, LocationSettings } from "@/records/settings";
import { setRunning } from "@/running";
import { getActions } from "@/store/getActions";
import type { WithActions } from "@/store/setupReduxConnection";
import { setupStore } from "@/store/setupStore";
import { updateAuthCredentials } from "@/store/slices/auth";
import { updateSocketConnected } from "@/store/slices/hardware";
import { updateMenu } from "@/store/slices/menu";
import { updateShop } from "@/store/slices/shop";
import type { Demo } from "../demo/server";

interface Options {
  settings?: LocationSettings;
  deviceSettings?: DeviceSettings;
}

/** A register without its screens: a new store, signed in at the demo back office, with the café's menu. */
export function openRegister(demo: Demo, { settings, deviceSettings = {} }: Options = {}) {
  // One slash ends the address either way: "host" and "host/" both become "host/".
  const server = demo.url.replace(/\/?$/, "/");
  Object.assign(process.env, { EXPO_PUBLIC_LOCAL_SERVER: server, EXPO_PUBLIC_LOCAL_TICKETS: server });
  setRunning({ store: null });
  const store = setupStore();
  const auth = demo.signedIn();
  setupKestrelTickets({ ...auth, account: auth.token, platform: "POS", product: "TAVERO" });
  store.dispatch(updateAuthCredentials(auth));
  const { ruleDiscounts: _, ...menu } = exampleMenu; // a test that wants an automatic discount says so
  store.dispatch(updateMenu(menu));
  const device = demo.office.devices.get(1)!;
  // The test's settings lie over the example ones, one level deep, so a test names only what it
  // changes. `deviceSettings` has no examples beneath it and is taken whole.
  store.dispatch(
    updateShop({
      location: exampleLocation,
      device,
      devices: demo.office.devices.list(),
      settings: { ...exampleSettings, ...settings },
      deviceSettings,
    }),
  );
  store.dispatch(updateSocketConnected(true)); // a test tells the events itself
  const actions = bindActionCreators(getActions(), store.dispatch) as unknown as WithActions["actions"];
  return { ...store, actions };
}

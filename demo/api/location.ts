// Everything that a device copies from its location when it starts.

import { exampleMenu } from "@/records/examples/menu";
import { examplePrompt, exampleRedeemRules } from "@/records/examples/offers";
import { type Call, findLocation, Refusal, type Routes } from "../call";
import { followPreauth } from "../counter/cardSetups";
import { followRegister } from "../counter/otherReaders";
import type { OfficeDevice } from "../office/access";
import { findPaired } from "../office/displays";
import { caches, type Office } from "../office/office";
import { deviceSettingsOf, settingsOf } from "../office/settings";
import { exampleSecondLocation } from "../seed/accounts";
import { exampleTables } from "../seed/tables";

const redeemRules = Object.values(exampleRedeemRules);

/** A device as the others see it: with its colour in the kitchen. */
function publicDevice(office: Office, { LOCATION_ID: _, ...device }: OfficeDevice) {
  const color = deviceSettingsOf(office, device.ID).DEVICE_COLOR;
  return { ...device, SETTINGS: color ? { DEVICE_COLOR: { _VALUE: color } } : {} };
}

/** A customer's display names itself, and no device. */
function displayOf({ office, body }: Call) {
  const display = findPaired(office, body);
  if (!display) throw new Refusal("DISPLAY_DISABLED");
  return display;
}

export const displayRoutes: Routes = {
  "POST displays/validate": (call) => {
    const { LOCATION_ID } = displayOf(call);
    return {
      location: findLocation(LOCATION_ID),
      settings: settingsOf(call.office, LOCATION_ID),
      redeemRules,
      products: call.office.products.list(),
    };
  },
  /** What the customer chose on the display, for its register. */
  "PATCH displays/state": (call) => {
    const { LOCATION_ID: location, DEVICE_ID: device } = displayOf(call);
    if (device === null) return;
    const { KEY, VALUE } = call.body;
    const payload = { KEY, VALUE };
    call.news.push({ name: "DISPLAY_STATE", payload, to: "device", location, device });
  },
};

export const locationRoutes: Routes = {
  "GET partner/cache": (call) => {
    const { office, location, device } = call;
    return {
      location,
      settings: settingsOf(office, location.ID),
      deviceSettings: deviceSettingsOf(office, device.ID),
      device: publicDevice(office, device),
      devices: office.devices
        .filter(({ LOCATION_ID }) => LOCATION_ID === location.ID)
        .map((each) => publicDevice(office, each)),
      tabs: [],
      tabPayoffs: [],
      ...Object.assign({}, ...caches.map((cache) => cache(call))),
    };
  },
  // Only at the second, so that not every first sale begins with a question.
  "GET marketing/fundraisers/active": ({ office, location }) =>
    location.ID === exampleSecondLocation.ID ? office.fundraisers : [],
  "GET tables": () => exampleTables,
  "GET prompts/cache": () => ({ PROMPTS: [examplePrompt] }),

  /** A kiosk loads a menu of its own, with the products inside their categories. */
  "GET kiosk": ({ office, location, device }) => ({
    location: {
      ...location,
      CATEGORIES: exampleMenu.categories.map((category) => ({
        ...category,
        PRODUCTS: office.products.filter(({ CATEGORY_ID }) => CATEGORY_ID === category.ID),
      })),
      REDEEM_RULES: redeemRules,
    },
    settings: settingsOf(office, location.ID),
    deviceSettings: deviceSettingsOf(office, device.ID),
    device: publicDevice(office, device),
  }),
  /** What a register shows its customer. */
  "POST displays/state": ({ office, device, body, record, tell }) => {
    followRegister(office, device.ID, body.state, record<{ paymentIntent?: { id: string } }>("payload").paymentIntent);
    followPreauth(office, device.ID, body.state, record("payload").client_secret);
    tell("DISPLAY_STATE", { state: body.state, payload: body.payload });
  },
};

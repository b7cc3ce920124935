/*
 * Runs a register's store against the demo back office, to show that a save from outdated records
 * doesn't undo what others have changed. Each test gets a new server and a register that has
 * loaded its location. Changes from elsewhere are made through atTheBar, through
 * demo.changeSettings or directly in the office's records; then the register saves by its actions,
 * and the test reads what the office holds. noteOutage marks the register's records as possibly
 * outdated, which makes a save of settings read the location first.
 */
import { exampleDevices } from "@/records/examples";
import { exampleGroups, exampleProducts } from "@/records/examples/products";
import { exampleZones } from "../../../../demo/seed/zones";
import { type Demo, startDemo } from "../../../../demo/server";
import { openRegister } from "../../../../tests/openRegister";
import { noteOutage } from "./readLocation";

let demo: Demo;
let register: ReturnType<typeof openRegister>;
beforeEach(async () => {
  demo = await startDemo();
  register = openRegister(demo);
  await register.actions.loadLegacyData();
});
afterEach(() => demo.close());

/**
 * Asks as the bar's device, so the change comes from another register than the one under test. A
 * refusal is thrown, so that a failed preparation ends the test here and not in a later
 * expectation.
 */
const atTheBar = async (method: string, path: string, body: object) => {
  const reply = await demo.ask(method, path, body, demo.signedIn(exampleDevices.bar));
  if (!reply.success) throw reply;
  return reply.data;
};
const { croissant, latte } = exampleProducts;
const [harbor] = exampleZones;

test("what another register has changed stays, also where this one has heard nothing of it", async () => {
  const { actions, getState } = register;
  const { office } = demo;
  const { location } = getState().auth;

  // From now on the store doesn't count as current. The save of TIP_MODE therefore reads the
  // location first and finds PIN_PROTECT_REFUNDS before it sends the whole map.
  register.dispatch(noteOutage(false));
  await demo.changeSettings({ PIN_PROTECT_REFUNDS: "1" });
  await actions.saveSettings("location", { TIP_MODE: "BEFORE" });
  expect(office.settings.get(location!)!.SETTINGS).toMatchObject({ PIN_PROTECT_REFUNDS: "1", TIP_MODE: "BEFORE" });

  const { COLOR: _, POINTS, ID, ...fields } = harbor!;
  await atTheBar("PATCH", `delivery/zones/${ID}`, { ...fields, DELIVERY_COMPENSATION: 300 });
  await actions.changeDeliveryZone(harbor!.ID, { NAME: "Old Harbor" });
  expect(office.deliveryZones.get(harbor!.ID)).toMatchObject({ NAME: "Old Harbor", DELIVERY_COMPENSATION: 300 });

  const { milk } = exampleGroups;
  const [whole, skim] = milk.OPTIONS;
  const soldOut = {
    ...milk,
    OPTIONS: milk.OPTIONS.map((option) => (option === skim ? { ...skim, ENABLED: 0 } : option)),
  };
  await atTheBar("PATCH", `customization/${milk.ID}`, { PAYLOAD: soldOut });
  // Options are matched by ID, as these groups come from the register and not from the example
  // objects. The register changes only the price of the first option.
  await actions.saveProduct(latte.ID, {}, (groups) =>
    groups.map((group) =>
      group.ID === milk.ID
        ? {
            ...group,
            MODIFIED: 1 as const,
            OPTIONS: group.OPTIONS.map((o) => (o.ID === whole!.ID ? { ...o, PRICE: 30 } : o)),
          }
        : group,
    ),
  );
  // toMatchObject also compares the length of arrays, hence the slice. The price of 30 is the
  // register's, the ENABLED of 0 the bar's, and both have to stand.
  const saved = office.products.get(latte.ID)!.CUSTOMIZATIONS.find(({ ID }) => ID === milk.ID)!;
  expect(saved.OPTIONS.slice(0, 2)).toMatchObject([{ PRICE: 30 }, { ENABLED: 0 }]);
});

test("what goes only as a whole is sent after what was missed in an outage, or not at all", async () => {
  const { actions, dispatch } = register;
  const { deviceSettings } = demo.office;
  const { ID } = exampleDevices.front;
  const settings = () => deviceSettings.get(ID)!.SETTINGS;
  // While the line is down, no reading makes the store current again, so both saves below have to
  // read first.
  dispatch(noteOutage(true));
  deviceSettings.put({ ID, SETTINGS: { ...settings(), WIFI_READER: "tmr_new" } });
  // Refuses one reading. The save rejects with it and sends no map, so the new reader stays; the
  // second try gets through.
  demo.faults.add({ kind: "refuse", path: "partner/cache", count: 1 });
  await expect(actions.saveSettings("device", { SOUND_LOOPS: "2" })).rejects.toMatchObject({ success: false });
  expect(settings().WIFI_READER).toBe("tmr_new");
  await actions.saveSettings("device", { SOUND_LOOPS: "2" });
  expect(settings()).toMatchObject({ WIFI_READER: "tmr_new", SOUND_LOOPS: "2" });
});

test("fast-add buttons that are tapped on two registers at once all count", async () => {
  const { office } = demo;
  const add = async (QUANTITY: number) =>
    atTheBar("POST", `inventory/product/${croissant.ID}/button`, { TYPE: 1, QUANTITY });
  const [six, twelve] = [await add(6), await add(12)];
  office.products.put({ ...office.products.get(croissant.ID)!, INVENTORY: 24 });
  await Promise.all([
    register.actions.fastAdd(croissant.ID, six),
    atTheBar("PATCH", `inventory/product/${croissant.ID}`, { QUANTITY: 36, BUTTON: twelve.ID }),
  ]);
  // From 24, the buttons alone would give 30 and 36. Storing either sum would lose the other tap;
  // 24 + 6 + 12 is 42.
  expect(office.products.get(croissant.ID)!.INVENTORY).toBe(42);
});

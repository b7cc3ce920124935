import { exampleMenu } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import { seedLabeler } from "../../../../demo/seed/labels";
import { type Demo, startDemo } from "../../../../demo/server";
import { openRegister } from "../../../../tests/openRegister";
import { hasId } from "../../changeList";
import { addSupportText, mergeSettings } from "../../slices/shop";
import { catchUp } from "./catchUp";

let demo: Demo;
beforeEach(async () => {
  demo = await startDemo();
});
afterEach(() => demo.close());

test("takes in what was missed, but keeps what events brought while the reply was on its way", async () => {
  const { dispatch, getState, actions } = openRegister(demo);
  await actions.loadLegacyData();
  const { croissant, cookie, latte } = exampleProducts;
  const product = (id: number) => getState().menu.products.find(({ ID }) => ID === id)!;
  const untouched = product(latte.ID);
  const { products } = demo.office;
  products.put({ ...products.get(croissant.ID)!, INVENTORY: 3 });
  products.put({ ...products.get(cookie.ID)!, INVENTORY: 9, PRICE: 333 });
  await demo.changeSettings({ TIP_MODE: "BEFORE", ORDER_ESTIMATE: "15" });

  const caughtUp = dispatch(catchUp());
  actions.updateProductStock(cookie.ID, 8);
  dispatch(mergeSettings({ ORDER_ESTIMATE: "20" }));
  const text = { ID: 99_999, PHONE: "14155550161", NAME: null, CONTENT: "Hi", DATE_CREATED: 1, DATE_CLOSED: null };
  dispatch(addSupportText({ ...text, USER_TEXT: 1 }));
  await caughtUp;

  expect(product(croissant.ID).INVENTORY).toBe(3);
  expect(product(cookie.ID)).toMatchObject({ INVENTORY: 8, PRICE: 333 });
  expect(product(latte.ID)).toBe(untouched);
  expect(getState().shop.settings).toMatchObject({ TIP_MODE: "BEFORE", ORDER_ESTIMATE: "20" });
  expect(getState().shop.supportTexts.at(-1)).toMatchObject(text);
});

test("also the fees, order types, categories, tables and card readers, whose events were missed", async () => {
  const { getState, actions } = openRegister(demo);
  actions.updateMenu({ serviceFees: [], orderTypes: [], categories: [] });
  await actions.catchUp();
  const { menu, table, hardware } = getState();
  const { serviceFees, orderTypes, categories } = exampleMenu;
  expect(menu).toMatchObject({ serviceFees, orderTypes, categories });
  expect(table.data).not.toEqual([]);
  expect(hardware.readers).not.toEqual([]);
});

test("also what another register has set up, of which no event tells", async () => {
  const { getState, actions } = openRegister(demo);
  await actions.catchUp();
  const { printers, deliveryZones, dashboards } = demo.office;
  const [printer, zone, page] = [printers.list()[0]!, deliveryZones.list()[0]!, dashboards.list()[0]!];
  printers.put({ ...printer, IP_ADDRESS: "10.0.0.7" });
  seedLabeler(demo.office);
  deliveryZones.put({ ...zone, DELIVERY_FEE: 777 });
  dashboards.put({ ...page, NAME: "Summer" });
  await actions.catchUp();
  const { hardware, label, delivery, menu } = getState();
  expect(hardware.printers.find(hasId(printer.ID))).toMatchObject({ IP_ADDRESS: "10.0.0.7" });
  expect(label.devices).toMatchObject([{ NAME: "Prep Labels" }]);
  expect(delivery.zones.find(hasId(zone.ID))).toMatchObject({ DELIVERY_FEE: 777 });
  expect(menu.dashboard.data.find(hasId(page.ID))).toMatchObject({ NAME: "Summer" });
});

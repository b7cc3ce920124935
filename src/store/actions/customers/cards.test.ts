import { startDemo } from "../../../../demo/server";
import { openRegister } from "../../../../tests/openRegister";

test("digital and physical gift cards never share an id", async () => {
  const demo = await startDemo();
  const { actions, getState } = openRegister(demo);
  await Promise.all([actions.loadDigitalCards(), actions.loadPhysicalCards()]);
  const { digital, physical } = getState().cards;
  const ids = demo.office.giftCards.list().map(({ ID, PAN_ID }) => `${PAN_ID ? "P" : "D"}${ID}`);
  expect([...digital, ...physical].map(({ ID }) => ID).sort()).toEqual(ids.sort());
  await demo.close();
});

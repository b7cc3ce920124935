/*
 * Types counts into a register, publishes them to a demo back office and compares the stock that
 * results there. Faults hide whether a count was booked, and stock changed directly at the office
 * stands for sales and deliveries during the count. Spies on the count requests show what was
 * sent, or play an office that tells nothing. Rows carry the time they were typed, so some tests
 * wait a moment to keep the order of events unambiguous.
 */
import { IngredientCountRequests } from "@/backoffice/SupplyRequests";
import { Unconfirmed } from "@/backoffice/sendOnce";
import { fileStorage } from "@/platform/fileStorage";
import { exampleEmployees } from "@/records/examples";
import type { Ingredient } from "@/records/stock";
import { type Demo, startDemo } from "../../../../demo/server";
import { openRegister } from "../../../../tests/openRegister";
import { countOf } from "./counting";

let demo: Demo;
let register: ReturnType<typeof openRegister>;
beforeEach(async () => {
  demo = await startDemo();
  register = openRegister(demo);
  // `noteCount` takes the expected stock from the register's ingredients, and a published count
  // lists each of them, so they have to be there first.
  await register.actions.loadLegacyData();
});
afterEach(() => demo.close());

const stockOf = (id: number) => demo.office.ingredients.get(id)!.DISPLAY_STOCK;
const count = () => countOf(register.getState(), "ingredients");
/**
 * Reads the count anew each time: the held one is replaced by identity, so an outdated object
 * would match nothing and its rows would stay.
 */
const publish = () => register.actions.publishCount(count());

test("a count without an answer is looked up, never booked twice, and leaves alone what wasn't counted", async () => {
  const { noteCount } = register.actions;
  const [milk, oat] = demo.office.ingredients.list().map(({ ID }) => ID) as [number, number];
  const before = stockOf(oat);
  noteCount("ingredients", milk, "7");
  // The count is booked and only the answer is lost. The lookup that follows finds it booked, so
  // `publish` resolves.
  demo.faults.add({ kind: "lose", path: "counts/*/execute", count: 1 });
  await publish();
  expect([stockOf(milk), stockOf(oat), count().rows]).toEqual([7, before, {}]);

  noteCount("ingredients", milk, "6");
  demo.faults.add({ kind: "lose", path: "counts/*/execute", count: 1 });
  // Now the lookup fails as well, until `mend` is called, which leaves the count `Unconfirmed`.
  const mend = demo.faults.add({ kind: "unreachable", method: "GET", path: "counts/*" });
  await expect(publish()).rejects.toThrow(Unconfirmed);
  expect(await fileStorage.get("counting")).toContain('"sent"'); // a restart looks first, too
  mend();
  await demo.ask("PATCH", `stocks/reset/${milk}`, { NEW_QUANTITY: 0 }); // all of it is sold
  await register.actions.catchUp();
  // Only rows typed later than the sending are kept as a new count. Within the same millisecond
  // the oat row would be dropped along with the booked milk.
  await new Promise((resolve) => setTimeout(resolve, 2));
  noteCount("ingredients", oat, "3");
  await publish();
  // Milk stays at 0: booking the 6 again would bring back what was sold. The three counts are milk
  // 7, milk 6 and oat 3.
  expect([stockOf(milk), stockOf(oat), count().rows]).toEqual([0, 3, {}]);
  expect(demo.office.ingredientCounts.list()).toHaveLength(3);
});

test("all ingredients are sent: what wasn't counted with what it should have, an emptied row with nothing", async () => {
  const { noteCount, catchUp } = register.actions;
  // The spy only records; the request still reaches the demo.
  const execute = jest.spyOn(IngredientCountRequests, "execute");
  const [milk, oat, beans] = demo.office.ingredients.list() as [Ingredient, Ingredient, Ingredient];
  noteCount("ingredients", milk.ID, "7");
  noteCount("ingredients", beans.ID, "");
  await demo.ask("PATCH", `stocks/reset/${oat.ID}`, { NEW_QUANTITY: oat.CURRENT_STOCK - 6000 });
  // The oat was never counted, so it has to be sent with its stock after this change, not with the
  // one first loaded.
  await catchUp();
  await publish();
  const { INGREDIENTS } = execute.mock.lastCall![1] as { INGREDIENTS: object };
  expect(INGREDIENTS).toMatchObject({ [milk.ID]: 7, [oat.ID]: stockOf(oat.ID), [beans.ID]: null });
  expect(Object.keys(INGREDIENTS)).toHaveLength(demo.office.ingredients.list().length);
});

test("what is sold or delivered while the rest is counted stays so", async () => {
  const { actions } = register;
  const [milk, oat] = demo.office.ingredients.list() as [Ingredient, Ingredient];
  actions.noteCount("ingredients", milk.ID, "7");
  actions.noteCount("ingredients", oat.ID, "3");
  await demo.ask("PATCH", `stocks/reset/${milk.ID}`, { NEW_QUANTITY: milk.CURRENT_STOCK - 2000 });
  await demo.ask("PATCH", `stocks/reset/${oat.ID}`, { NEW_QUANTITY: oat.CURRENT_STOCK + 12_000 });
  await actions.catchUp();
  await publish();
  // The typed number moves with the stock since: 7 - 2 = 5 and 3 + 12 = 15, as 1000 of
  // `CURRENT_STOCK` make one display unit here.
  expect([stockOf(milk.ID), stockOf(oat.ID)]).toEqual([5, 15]);
});

test("what two have counted is corrected once", async () => {
  const [milk] = demo.office.ingredients.list() as [Ingredient];
  register.actions.noteCount("ingredients", milk.ID, "7");
  // The other count has to be booked later than this row was typed. Then the typed 7 stands as it
  // is, instead of having the other's correction added to it.
  await new Promise((resolve) => setTimeout(resolve, 2));
  const { data } = await demo.ask("POST", "counts/", { NAME: "Another" });
  await demo.ask("POST", `counts/${data.ID}/execute`, { INGREDIENTS: { [milk.ID]: 7 } });
  await register.actions.catchUp();
  await publish();
  expect(stockOf(milk.ID)).toBe(7);
});

test("a count is booked, and leaves no drafts, also where the back office tells nothing of earlier ones", async () => {
  const [milk] = demo.office.ingredients.list() as [Ingredient];
  const fetchCounts = jest.spyOn(IngredientCountRequests, "fetchCounts").mockResolvedValue(null as never);
  // An answer without `EXECUTED_ON` counts as not knowing, unlike null, which says that the count
  // isn't booked.
  const fetchCount = jest.spyOn(IngredientCountRequests, "fetchCount").mockResolvedValue({ ID: 1 } as never);
  const { noteCount } = register.actions;
  noteCount("ingredients", milk.ID, "7");
  await publish();
  expect(stockOf(milk.ID)).toBe(7);

  noteCount("ingredients", milk.ID, "6");
  demo.faults.add({ kind: "lose", path: "counts/*/execute", count: 1 });
  // The first try sends and loses the reply; the second looks first, learns nothing and sends
  // nothing. So there are two counts in all, one for the 7 and one for the 6.
  for (let tries = 0; tries < 2; tries++) await expect(publish()).rejects.toThrow(Unconfirmed);
  expect([stockOf(milk.ID), demo.office.ingredientCounts.list().length]).toEqual([6, 2]);
  fetchCounts.mockRestore();
  fetchCount.mockRestore();
});

test("a count waits for its own employee while the register is locked or in other hands", () => {
  const { noteCount, updateEmployee } = register.actions;
  const { manager, cook } = exampleEmployees;
  updateEmployee(manager);
  noteCount("ingredients", 1, "7");
  for (const other of [null, cook]) {
    updateEmployee(other);
    expect(count().rows).toEqual({});
  }
  // The loop ended with the cook signed in, so this 5 goes into the cook's count and the manager's
  // 7 is untouched.
  noteCount("ingredients", 1, "5");
  updateEmployee(manager);
  expect(count().rows).toMatchObject({ 1: { typed: "7" } });
});

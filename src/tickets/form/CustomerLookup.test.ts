import { exampleMenu } from "@/records/examples/menu";
import { newcomers } from "../../../demo/seed/customers";
import { type Demo, startDemo } from "../../../demo/server";
import { openRegister } from "../../../tests/openRegister";
import { CustomerLookup, NOBODY } from "./CustomerLookup";
import { rulesFor, startingValues } from "./orderValues";

const { june, omar } = newcomers;
const [JUNE, OMAR, STRANGER] = ["(415) 555-0161", "(415) 555-0163", "(415) 555-0199"];

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
  openRegister(demo);
});
afterEach(() => demo.faults.clear());
afterAll(() => demo.close());

function openForm(phone: string) {
  const form = {
    values: { phone, email: "" } as { phone: string; email: string } | null,
    shown: NOBODY,
    welcomed: 0,
    left: 0,
  };
  const lookup = new CustomerLookup({
    values: () => form.values,
    show: (shown) => Object.assign(form, { shown }),
    welcome: () => form.welcomed++,
    leave: () => form.left++,
  });
  return { form, lookup };
}

test.each([
  ["typed over", { phone: OMAR, email: "" }],
  ["closed", null],
])("an answer for a field that was %s meanwhile counts for nothing", async (_, values) => {
  const { form, lookup } = openForm(JUNE);
  const asked = lookup.fetchAccountPhone();
  form.values = values;
  await asked;
  expect(form).toMatchObject({ shown: NOBODY, welcomed: 0 });
});

test.each([
  ["an unknown customer", STRANGER, true],
  ["a failure", JUNE, false],
])("%s leaves nothing of the one before", async (_, phone, isNew) => {
  const { form, lookup } = openForm(OMAR);
  await lookup.fetchAccountPhone();
  expect(form.shown).toMatchObject({ patron: { ID: omar.ID }, billings: [{}] });
  demo.faults.add({ kind: "refuse", path: "patrons/*/addons" });
  form.values = { phone, email: "" };
  await lookup.fetchAccountPhone();
  expect([form.shown, await lookup.isNew()]).toEqual([NOBODY, isNew]);
});

test("a regular isn't taken for new while the lookup runs, nor when none has run", async () => {
  const { form, lookup } = openForm(JUNE);
  expect(await lookup.isNew()).toBe(false);
  const asked = lookup.fetchAccountPhone();
  expect(await lookup.isNew()).toBe(false);
  await asked;
  await lookup.fetchAccountPhone();
  expect(form).toMatchObject({ shown: { patron: { ID: june.ID } }, welcomed: 1 });
});

test.each([
  [{ name: "  " }, "Please select a name"],
  [{ phone: "(415) 55" }, "Please enter a valid phone"],
  [{ email: " ada@example.com" }, "Please enter a valid email"],
])("the form refuses %j", async (wrong, message) => {
  const start = startingValues(null, exampleMenu.orderTypes, "null");
  await expect(rulesFor(start).validate({ ...start, name: "Ada", ...wrong })).rejects.toThrow(message);
});

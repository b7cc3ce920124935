import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import { openApp } from "./harness";

test("a slip that the kitchen didn't get stays on the screen until it is printed", async () => {
  const { page, demo, errors, close } = await openApp();
  const kitchen = demo.printers.find(({ name }) => name === "Kitchen")!;
  await kitchen.setState("refusing");
  const register = demo.office.devices.list().at(-1)!;
  const line = exampleLine(exampleProducts.latte);
  const cash = { TYPE: "CASH", AMOUNT: line.TOTAL, AMOUNT_TIP: 0, CONTENT: line.TOTAL, ITEMS: [] };
  const sale = {
    NAME: "Ada",
    TICKET_TYPE_ID: 1,
    DEVICE_ID: register.ID,
    ITEMS: [line],
    DISCOUNTS: [],
    SOURCES: [cash],
  };
  const { data: ticket } = await demo.ask("POST", "tickets", sale, demo.signedIn(register));
  const notice = page.getByText(`Kitchen did not print #${ticket.TICKET_NUMBER}`);
  await notice.waitFor();
  await page.getByRole("button", { name: "Menu" }).first().click();
  await page.getByRole("button", { name: "Tickets", exact: true }).click();
  await page.getByText("Scheduled Orders (0)").click(); // the notice covers nothing
  await page.getByText("Back", { exact: true }).click();

  const printAgain = page.getByRole("button", { name: "Print again" });
  await printAgain.click();
  await page.locator('[aria-busy="true"]').waitFor({ state: "detached" });
  expect(await notice.isVisible()).toBe(true); // still off
  await kitchen.setState("online");
  await printAgain.click();
  await notice.waitFor({ state: "detached" });
  expect(kitchen.slips[0]).toMatchObject({ CUT: true, TEXT: expect.stringContaining("1x Latte") });
  expect(errors).toEqual([]);
  await close();
});

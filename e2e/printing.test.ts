import { exampleProducts } from "@/records/examples/products";
import { exampleLine } from "@/records/examples/tickets";
import type { TicketRecord } from "@/records/tickets";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { restart } from "./steps";

test("a slip that the kitchen didn't get stays on the screen, also over a restart, until it is printed", async () => {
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
  const notice = page.getByText(new RegExp(`Kitchen did not print.* #${ticket.TICKET_NUMBER}`));
  await notice.waitFor();
  await restart(page);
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
  const orders = () => kitchen.slips.filter(({ TEXT }) => TEXT.includes("1x Latte"));
  expect(orders()).toMatchObject([{ CUT: true }]);

  // What is ordered while the register is off gets its slip at the start, and nothing gets a second one. After a while
  // somebody has to say whether it is still wanted.
  await page.goto("about:blank");
  const sell = async (NAME: string) =>
    (await demo.ask("POST", "tickets", { ...sale, NAME }, demo.signedIn(register))).data as TicketRecord;
  const late = demo.office.tickets.get((await sell("Dora")).ID)!;
  const DATE_SENT = Date.now() - 30 * 60_000;
  demo.office.tickets.put({
    ...late,
    DATE_SENT,
    BATCHES: late.BATCHES.map((batch) => ({ ...batch, DATE_SENT, DATE_CREATED: DATE_SENT })),
  });
  await sell("Ben");
  await page.goto(demo.url);
  await until(() => kitchen.slips.some(({ TEXT }) => TEXT.includes("Ben")));
  expect(orders()).toHaveLength(2);
  await restart(page);
  const offer = page.getByRole("alert").filter({ hasText: `while this device was away): #${late.TICKET_NUMBER}` });
  await offer.getByRole("button", { name: "Print" }).click();
  await offer.waitFor({ state: "detached" });
  await until(() => kitchen.slips.some(({ TEXT }) => TEXT.includes("Dora")));
  expect(orders()).toHaveLength(3);

  // The printer has no Greek letters: the line of the name is drawn, and the others are not.
  await sell("Ωμέγα");
  await until(() => orders().length === 4);
  expect(orders()[0]!.TEXT).toMatch(/\[picture\]\nPoint of Sale\nFor Here/);

  // Of what was on its way when the app ended, nobody knows.
  await kitchen.setState("stuck");
  await demo.ask("POST", "tickets", { ...sale, NAME: "Cleo" }, demo.signedIn(register));
  await until(() => kitchen.isBusy);
  await restart(page);
  await page.getByText(/did not print .*#\d+ \(interrupted: look whether it came out\)/).waitFor();
  expect(errors).toEqual([]);
  await close();
});

/*
 * Follows employees' time cards from the punch to the payout, through the Time Clock screen and
 * the records of the demo office. The first test runs two registers on one office, so what is done
 * on one has to show on the other. The second punches in and out without a connection, under a
 * shifted clock, and then upsets the sending to see that each stamp still counts once. Steps build
 * on the cards left by earlier ones, so their order matters.
 */
import type { Page } from "playwright-core";
import { fetchTipLineItem } from "@/pricing/lines";
import { HOUR } from "@/records/common";
import { exampleEmployees } from "@/records/examples";
import { openCardOf } from "../demo/office/staff";
import { inCash, sell } from "../tests/pastSales";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { setLocation } from "./paySteps";
import { typePin } from "./signIn";
import { choosePhoto, dialog, dismissAlert, givePin, openScreen, placeOf, press, restart, see, tap } from "./steps";

const { manager, barista, cook } = exampleEmployees;

/**
 * Only enters the PIN. What opens next depends on the employee: clocking in for one who is off,
 * breaks and roles for one on shift.
 */
async function punch(page: Page, pin: string) {
  await page.getByPlaceholder("Enter Employee Pin").fill(pin);
  await tap(page, "Punch In/Out");
}

test("a shift from the punch to the payout of its tips, which a second register follows", async () => {
  const { page, demo, errors, close } = await openApp({ viewport: { width: 1024, height: 728 } });
  const other = await openApp({ demo });
  for (const each of [page, other.page]) await openScreen(each, "Time Clock");
  setLocation(demo, { TIP_CALCULATION_METHOD: "TRANSACTION" });
  // Sold before the cook clocks in, so the $25.00 tip is shared by two, $12.50 each, and not by
  // three.
  await sell(demo, [inCash], { ITEMS: [fetchTipLineItem(2500)] }); // for the two who are on shift

  await punch(page, cook.PIN);
  await tap(page, "Clock in Photo");
  await choosePhoto(page);
  await see(page, "Photo Taken");
  const role = await placeOf(page.getByRole("radio", { name: "Baker" }));
  const button = await placeOf(page.getByRole("button", { name: "Clock In", exact: true }));
  expect(role.y + role.height).toBeLessThan(button.y); // the dialog fits, and isn't cut
  await press(page, "Clock In");
  // The two from before and the cook, seen on the register where nobody touched anything.
  await see(other.page, "On Shift (3)");
  expect(demo.office.pictures.get(openCardOf(demo.office, cook.ID)!.URL_IN!)).toBeDefined();
  await see(page, "Open Checklist");
  await tap(page, "Open Checklist");
  await see(page, "Switch on the espresso machine");
  await openScreen(page, "Time Clock");

  await punch(page, barista.PIN);
  await tap(page, "Start Break");
  await page.getByRole("radio", { name: "Lunch" }).click();
  await tap(page, "Create Break");
  await see(other.page, "On Break");
  // Clocking out is refused as long as the break runs.
  await press(page, "Clock Out");
  await dismissAlert(page, "Employee on Break");
  // The first tap opens the break with its expected duration, the second ends it.
  await tap(page, "End Break");
  await see(page, "Expected Duration");
  await tap(page, "End Break");
  await see(page, "Start Break");
  // A swap closes the card of the old role and starts another, so the barista has two cards from
  // here on.
  await tap(page, "Swap Roles");
  await press(page, "Swap Role");
  await givePin(page, "Enter Manager Pin", barista.PIN);
  await see(page, "Theo Okafor Bell (Shift Lead)");
  await page.keyboard.press("Escape");

  // From a row anybody may have tapped: it asks for a PIN.
  await tap(other.page, /Theo Okafor Bell Shift Lead/);
  await press(other.page, "Clock Out");
  // A colleague's PIN doesn't clock somebody else out, but the manager's does.
  await givePin(other.page, "Enter employee pin", cook.PIN);
  await dismissAlert(other.page, "Invalid Pin");
  await press(other.page, "Clock Out");
  await givePin(other.page, "Enter employee pin", manager.PIN);
  await see(other.page, "Hours Worked");
  await press(other.page, "Close");

  await page.getByRole("tab", { name: "Today's Cards" }).click();
  // The card of the old role, which holds the lunch break. The swap has closed it, so it is looked
  // for among today's cards.
  await tap(page, /Theo Okafor Bell Barista/);
  await page.getByRole("tab", { name: "Breaks (1)" }).click();
  await press(page, "Select Break to Modify");
  await page.getByRole("radio", { name: / - / }).click();
  await page.getByRole("tab", { name: "Time Card" }).click();
  await tap(page, /^Date Start/);
  await tap(page, "Confirm"); // the same minute, without its seconds
  await tap(page, "Change Dates");
  await givePin(page, "Enter Manager Pin", manager.PIN);
  const cards = () => demo.office.timesheets.filter(({ EMPLOYEE_ID }) => EMPLOYEE_ID === barista.ID);
  // Confirming the unchanged start cuts it to the full minute: 9:14:37 would become 9:14:00. That
  // shows the change has reached the office.
  await until(() => cards()[0]!.DATE_START % 60_000 === 0);

  await tap(other.page, /Requires Tip Payout/);
  await givePin(other.page, "Enter Manager Pin", manager.PIN);
  await see(other.page, "$12.50");
  await page.getByRole("tab", { name: "On Shift" }).click();
  // This register still counts the payout as open, until it is confirmed on the other one.
  await see(page, "Tip Payouts (1)");
  await tap(other.page, "Confirm Tips");
  await page.getByText("Tip Payouts (1)").waitFor({ state: "detached" });
  // The tip was earned under the first role. The card begun by the swap came after the sale and
  // gets nothing.
  expect(cards().map(({ AMOUNT_TIPS_PAYED }) => AMOUNT_TIPS_PAYED)).toEqual([1250, 0]);
  expect([...errors, ...other.errors]).toEqual([]);
  await other.close();
  await close();
});

test("punches without a connection outlast a restart and a lost reply, and count once", async () => {
  const { page, context, demo, errors, close } = await openApp();
  await openScreen(page, "Time Clock");
  await context.setOffline(true);
  demo.dropSockets();
  // In three hours ago and out one hour ago, which makes one shift of two hours.
  const times = [Date.now() - 3 * HOUR, Date.now() - HOUR];
  // `count` is also the number of stamps that wait before this punch: 0, then 1. So the second
  // round shows that the first double click left only one stamp.
  for (const [count, time] of times.entries()) {
    await page.getByText(`pending offline time cards, tap to view (${count})`).waitFor();
    // Shifts the page's clock so that it runs on from `time`: at a true noon, a wanted 9:00 gives
    // a lag of three hours. `trueNow` keeps the real clock for the second round.
    await page.evaluate(
      `{ globalThis.trueNow ??= Date.now; const lag = trueNow() - ${time}; Date.now = () => trueNow() - lag }
      document.dispatchEvent(new Event("visibilitychange"))`,
    );
    if (count > 0) await typePin(page); // two hours later the register is locked
    await punch(page, cook.PIN);
    await dialog(page).getByRole("button", { name: "Record Offline Time Stamp" }).dblclick();
    await dismissAlert(page, "Time Stamp Registered in Offline Mode");
  }
  await context.setOffline(false);

  const process = async () => {
    await openScreen(page, "Time Clock Not sent yet");
    await tap(page, /pending offline time cards/);
    await tap(page, "Process Time Cards");
  };
  const cards = () => demo.office.timesheets.filter(({ EMPLOYEE_ID }) => EMPLOYEE_ID === cook.ID);
  // Holds the reply and not the work: the office records the stamp, but the page can't learn of
  // it.
  const release = demo.faults.add({ kind: "hold", path: "team/clock/offline" });
  await restart(page);
  await process();
  await until(() => cards().length === 1); // the page is closed while the first stamp's reply is on its way
  // Leaving before the release makes sure the reply finds no page, so the stamp still counts as
  // unsent and is sent again.
  await page.goto("about:blank");
  release();
  await page.goto(demo.url);
  await typePin(page);
  // This time a single reply is lost while the page stays open. It reports an error, and the next
  // try gets through.
  demo.faults.add({ kind: "lose", path: "team/clock/offline", count: 1 });
  await process();
  await dismissAlert(page, "Error processing time cards.");
  await tap(page, "Process Time Cards");
  await see(page, "No time stamps are waiting.");
  const lags = cards().map(({ DATE_START, DATE_END }) => [DATE_START - times[0]!, DATE_END! - times[1]!]);
  // One pair means one card, though stamps were sent repeatedly. Start and end each lie within a
  // minute after the time set, so the time of the punch was kept and not that of sending.
  expect(lags.map((each) => each.map((lag) => lag >= 0 && lag < 60_000))).toEqual([[true, true]]);
  expect(errors).toEqual([]);
  await close();
});

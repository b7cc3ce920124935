import { deviceSettingsOf } from "../demo/office/settings";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { save } from "./printerSteps";
import { openSettings } from "./settingsSteps";
import { dismissAlert, enter, newestDevice, openScreen, see, tap } from "./steps";

test("readers are paired in both modes, never in both at once, and the new one takes the next payment", async () => {
  const { page, demo, errors, close } = await openApp();
  const { office } = demo;
  const shownCode = () => office.wifiReaders.find(({ CODE }) => CODE)!.CODE!;
  const chip = (name: string) => page.getByRole("radio", { name }).click();
  const removeSimpleReader = async () => {
    await tap(page, "Remove the wifi reader");
    await dismissAlert(page, "Restart App");
    await page.getByText("Reader Status: Disconnected").waitFor();
  };
  await openSettings(page, "Card Readers");

  // A new register is in simple mode.
  await tap(page, "Add Reader");
  await page.getByLabel("Pairing Code").fill(shownCode());
  await page.getByLabel("Reader Label").fill("Window");
  await tap(page, "Save");
  await dismissAlert(page, "Simple Reader Mode");
  await tap(page, "Back");
  await removeSimpleReader();
  const usedCode = shownCode();
  await enter(page, "Reader Authentication Code", usedCode);
  await dismissAlert(page, "Restart App");
  await removeSimpleReader();
  demo.faults.add({ kind: "lose", path: "partner/reader", count: 1 });
  await enter(page, "Reader Authentication Code", shownCode());
  await see(page, "No Answer");
  await tap(page, "Continue");
  await see(page, "Reader is Setup"); // its code would pair no second time
  await removeSimpleReader();

  const switchHandhelds = (ON: boolean) => {
    for (const one of office.handhelds.list()) office.handhelds.put({ ...one, ON });
  };
  switchHandhelds(false);
  await tap(page, "Add Reader");
  await chip("Bluetooth");
  await see(page, "No Readers Found");
  switchHandhelds(true);
  await tap(page, "Search Again");
  await chip("EX-0004");
  await page.getByLabel("Reader Label").fill("Handheld");
  office.handhelds.put({ ...office.handhelds.get("EX-0004")!, BATTERY: 0.2 });
  await tap(page, "Save");
  await dismissAlert(page, "Battery Low");
  office.handhelds.put({ ...office.handhelds.get("EX-0004")!, BATTERY: 0.9 });
  demo.faults.add({ kind: "refuse", path: "readers/", count: 1 });
  await tap(page, "Save");
  await see(page, "Reader Connected & Updating...");
  await see(page, "Not Saved");
  await tap(page, "Continue");
  await tap(page, "Save"); // it is connected already
  await see(page, "CHIPPER");
  await page.getByRole("dialog", { name: "Reader Settings" }).waitFor({ state: "detached" });
  await enter(page, "Reader Authentication Code", shownCode());
  await dismissAlert(page, "Advanced Reader Mode");

  await tap(page, "Add Reader");
  await chip("Bluetooth");
  await chip("EX-0003");
  await chip("Wifi"); // the one that was chosen is forgotten
  await page.getByLabel("Pairing Code").fill(usedCode);
  await page.getByLabel("Reader Label").fill("Window");
  await tap(page, "Save");
  await dismissAlert(page, "Pairing Code Invalid");
  await page.getByLabel("Pairing Code").fill(shownCode());
  await save(page, "Reader Settings");
  await see(page, "FRONT Journey Register");

  await tap(page, /^Edit Window/);
  await tap(page, /^Repair Reader - /);
  await page.getByLabel("Pairing Code").fill(shownCode());
  await save(page, "Repair Card Reader");
  await see(page, "Repair Reader - EX-0104");
  await until(() => office.pings.find(({ confirmed }) => confirmed));
  await tap(page, "Connection Log");
  await see(page, "confirmed");
  await see(page, "Dropped Packets: 0");
  await page.keyboard.press("Escape");
  await chip("Point of Sale");
  await save(page, "Reader Settings");
  await see(page, "Reader is Setup");
  expect(deviceSettingsOf(office, newestDevice(demo).ID).WIFI_READER).toBe(demo.reader(newestDevice(demo)).id);

  const { ID, MODE, TYPE, TARGET_DEVICE_ID, SETTINGS } = office.cardReaders.find(({ NAME }) => NAME === "Handheld")!;
  const renamed = { NAME: "Patio", MODE, TYPE, TARGET_DEVICE_ID, SETTINGS };
  await demo.ask("PATCH", `readers/${ID}`, renamed, demo.signedIn(newestDevice(demo)));
  await tap(page, /^Edit Patio/);
  await tap(page, "Remove Reader");
  await tap(page, "Yes");
  await page.getByRole("button", { name: /^Edit Patio/ }).waitFor({ state: "detached" });
  await openScreen(page, "Register");
  await page.getByText("Latte", { exact: true }).first().click();
  for (const button of [/^Add \$/, /^Charge \$/, "To Go", /^Card$/]) await tap(page, button);
  await until(() => demo.reader(newestDevice(demo)).action?.payment);
  expect(errors).toEqual([]);
  await close();
});

// What a user does in every journey.
import { join } from "node:path";
import type { Locator, Page, Request } from "playwright-core";
import { ignore } from "@/values/ignore";
import type { Demo } from "../demo/server";
import { until } from "../tests/until";
import { typeInto, typePin } from "./signIn";

/** The button that lies on top, of those with this name. */
export const tap = (page: Page, name: string | RegExp) => page.getByRole("button", { name }).last().click();

export const see = (page: Page, text: string | RegExp) =>
  page.getByText(text, { exact: true }).filter({ visible: true }).first().waitFor();

/** The button that lies on top, of those with exactly this name. */
export const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).last().click();

/** A long press: the finger stays until it has had its effect. */
export async function hold(target: Locator, effect: () => Promise<unknown>): Promise<void> {
  await target.hover();
  await target.page().mouse.down();
  await effect();
  await target.page().mouse.up();
}

export const field = (page: Page, label: string) => page.getByRole("textbox", { name: label, exact: true });

type Box = Record<"x" | "y" | "width" | "height", number>;

/** Waits until the element lies as expected. While its screen is drawn anew, it lies nowhere. */
export const untilDrawn = (target: Locator, isRight: (box: Box) => boolean) =>
  until(async () => {
    const box = await target.boundingBox();
    return box !== null && isRight(box);
  });

/** Ten drawings, however long the page takes for them. */
const drawAgain = `new Promise((resolve) => {
  const draw = (left) => requestAnimationFrame(() => (left ? draw(left - 1) : resolve()));
  draw(10);
})`;

/** Waits until the page has done all that the last input leads to by itself, such as a list that moves its rows. */
export const settle = (page: Page) => page.evaluate<void>(drawAgain);

/** Where the element lies, once its screen has come to rest. */
export async function placeOf(target: Locator): Promise<Box> {
  let place: Box | null = null;
  await until(async () => {
    const before = await target.boundingBox();
    await settle(target.page());
    place = await target.boundingBox();
    return place !== null && JSON.stringify(place) === JSON.stringify(before);
  });
  return place!;
}

/** The dialog that lies on top. */
export const dialog = (page: Page) => page.getByRole("dialog").last();

export const allClosed = (page: Page) => page.locator("[role=dialog]").first().waitFor({ state: "detached" });

/** Taps a switch, and waits until it has turned. */
export async function turn(page: Page, name: string): Promise<void> {
  const checked = await page.getByRole("switch", { name, exact: true }).isChecked();
  await page.getByRole("switch", { name, exact: true }).click();
  await page.getByRole("switch", { name, exact: true, checked: !checked }).waitFor();
}

export async function choose(page: Page, list: string, entry: string): Promise<void> {
  await page.getByRole("button", { name: list, exact: true }).click();
  await page.getByRole("radio", { name: entry, exact: true }).click();
}

/** Types into a field, and presses the submit key. */
export async function enter(page: Page, label: string, text: string): Promise<void> {
  await page.getByLabel(label, { exact: true }).fill(text);
  await page.keyboard.press("Enter");
}

/** Waits for an alert that says this, and dismisses it. */
export const dismissAlert = (page: Page, text: string | RegExp) =>
  page.getByRole("alertdialog").filter({ hasText: text }).getByRole("button").click();

/** Answers a dialog that asks for a PIN. */
export async function givePin(page: Page, label: string, pin: string): Promise<void> {
  await typeInto(page, label, () => pin);
  await page.keyboard.press("Enter");
}

/** Lets the cart edit a saved order. */
export async function chooseOrder(page: Page, name: string | RegExp): Promise<void> {
  await press(page, "Saved tickets");
  await page.getByRole("dialog").getByRole("button", { name }).first().click();
  await page.keyboard.press("Escape");
  await allClosed(page);
}

/** This browser has no camera, so the camera's dialog asks for a file. */
export async function choosePhoto(page: Page): Promise<void> {
  const chooser = page.waitForEvent("filechooser");
  await press(page, "Choose a File");
  await (await chooser).setFiles(join(__dirname, "../demo/pictures/kiosk.png"));
}

/** Through the side menu, by the name of its entry. */
export async function openScreen(page: Page, entry: string): Promise<void> {
  await page.getByRole("button", { name: "Menu", exact: true }).last().click();
  await page.getByRole("button", { name: entry, exact: true }).first().click();
}

/** Starts the tablet again, and opens its lock. */
export async function restart(page: Page): Promise<void> {
  await page.reload();
  await typePin(page);
}

/** A device reads its settings when it starts, and opens the link at the start after that: soon, unless the machine is busy. */
export async function openCompanionLink(page: Page, demo: Demo): Promise<number> {
  for (let patience = 1000; !demo.companionPort; patience *= 2) {
    await restart(page);
    await until(() => demo.companionPort, patience).catch(ignore);
  }
  return demo.companionPort;
}

/** Counts the page's requests from now on. Gives what waits until all are answered, and no other has followed. */
export function watchRequests(page: Page): () => Promise<void> {
  const underWay = new Set<Request>();
  page.on("request", (request) => request.url().includes("/api/") && underWay.add(request));
  page.on("requestfinished", (request) => underWay.delete(request));
  page.on("requestfailed", (request) => underWay.delete(request));
  return async () => {
    do {
      await until(() => underWay.size === 0);
      await page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 100)));
    } while (underWay.size > 0);
  };
}

/** The device that was set up last: the one that `signIn` has made. */
export const newestDevice = ({ office }: Demo) => office.devices.list().at(-1)!;

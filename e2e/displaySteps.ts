// Setting a customer display up, and what a customer does on it.
import type { Page } from "playwright-core";
import { openSettings } from "./settingsSteps";
import { choose, openScreen, press, see, tap, turn } from "./steps";

/** As staff do it: the register becomes a host, and the other tablet its display. */
export async function pair(register: Page, host: string, display: Page): Promise<void> {
  await openSettings(register, "Front Facing Displays");
  await turn(register, "Host Device");
  await openScreen(register, "Register");

  await openSettings(display, "Front Facing Displays");
  await tap(display, "Make Display");
  await choose(display, "Host Device", "Journey Register");
  await tap(display, "Save");
  await tap(display, "Edit display of Journey Register");
  await see(display, "Cannot Enter Front Facing Mode if Host Device is this Device");
  await choose(display, "Host Device", host);
  await tap(display, "Enter into Front Facing Mode");
  await see(display, "Powered by Tavero");
}

/** On the display's own keys. */
export async function typeOn(display: Page, text: string): Promise<void> {
  for (const key of text) await press(display, key === " " ? "Space" : key);
}

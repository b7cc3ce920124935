import { execFileSync } from "node:child_process";
import { chromium } from "playwright-core";

/** A browser that reaches this machine and nothing else. */
export const launchBrowser = (...more: string[]) =>
  chromium.launch({
    executablePath: findBrowser(),
    args: [
      ...["--disable-gpu", "--disable-quic", "--no-first-run", "--disable-background-networking", "--disable-sync"],
      "--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1, EXCLUDE localhost, EXCLUDE *.localhost",
      ...more,
    ],
  });

const names = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable", "chrome"];

function find(): string | null {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  for (const name of names) {
    try {
      return execFileSync("which", [name], { encoding: "utf8", stdio: ["ignore", "pipe", "ignore"] }).trim();
    } catch {} // not this one
  }
  return null;
}

/** The browser that the journeys drive: from the setting CHROMIUM, or found on PATH; installed where we may. */
export function findBrowser(): string {
  const found = find();
  if (found) return found;
  if (process.getuid?.() === 0) {
    console.log("No browser found: installing chromium, which takes a minute ...");
    execFileSync("sh", ["-c", "apt-get update -qq && apt-get install -y -qq chromium"], { stdio: "ignore" });
    const installed = find();
    if (installed) return installed;
  }
  throw new Error("The journeys need Chromium: install it (apt install chromium) or name it in the setting CHROMIUM.");
}

import { execFileSync } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Figure } from "./run";

/**
 * What ten tablets take of the café's line in an ordinary hour, there and back, as it crosses the line: the back office
 * compresses its answers and events, as servers do. Without that it is about three times as much.
 */
export default async function benchTraffic(): Promise<Figure[]> {
  const traffic = playHour().sort((a, b) => b[1] - a[1]);
  for (const [what, bytes] of traffic.filter(([, bytes]) => bytes >= 10_000))
    console.log(`  ${what.padEnd(58)} ${(bytes / 1e6).toFixed(2).padStart(8)} MB`);
  const measured = traffic.reduce((all, [, bytes]) => all + bytes, 0) / 1e6;
  return [{ what: "ten tablets, an hour, 90 orders", measured, goal: 5, unit: "MB" }];
}

/** The bytes by what was asked. */
function playHour(): [string, number][] {
  const folder = mkdtempSync(join(tmpdir(), "traffic-"));
  const OUT = join(folder, "traffic.json");
  const [unit] = require("../jest.config").projects;
  const config = { ...unit, rootDir: join(__dirname, ".."), testMatch: [join(__dirname, "hour.ts")] };
  const options = ["--config", JSON.stringify(config), "--runInBand", "--silent", "--forceExit"];
  try {
    execFileSync(process.execPath, [require.resolve("jest/bin/jest"), ...options], {
      env: { ...process.env, OUT },
      stdio: "pipe",
    });
    return JSON.parse(readFileSync(OUT, "utf8"));
  } finally {
    rmSync(folder, { recursive: true });
  }
}

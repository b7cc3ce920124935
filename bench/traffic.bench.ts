import { execFileSync } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Figure } from "./run";

/** What a café's tablets take of its line in an ordinary hour. */
export default async function benchTraffic(): Promise<Figure[]> {
  const folder = mkdtempSync(join(tmpdir(), "traffic-"));
  try {
    const { projects } = require("../jest.config");
    const config = { ...projects[0], rootDir: join(__dirname, ".."), testMatch: [join(__dirname, "hour.ts")], silent: true };
    const OUT = join(folder, "bytes.json");
    execFileSync(process.execPath, [require.resolve("jest/bin/jest"), "--config", JSON.stringify(config)], {
      env: { ...process.env, OUT },
      stdio: ["ignore", "inherit", "inherit"],
    });
    const traffic: [string, number][] = JSON.parse(readFileSync(OUT, "utf8"));
    for (const [what, bytes] of traffic.sort((a, b) => b[1] - a[1])) console.log(`  ${what.padEnd(50)} ${(bytes / 1e6).toFixed(3).padStart(8)} MB`);
    const measured = traffic.reduce((sum, [, bytes]) => sum + bytes, 0) / 1e6;
    return [{ what: "ten tablets, an ordinary hour on the line", measured, goal: 5, unit: "MB" }];
  } finally {
    rmSync(folder, { recursive: true });
  }
}

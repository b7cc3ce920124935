import { execFileSync } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { sum } from "@/values/sum";
import type { Figure } from "./run";

/**
 * What ten tablets take of the café's line in an ordinary hour, there and back. Most servers compress what they send, but no
 * tablet can count on that: where none does, what the tablets themselves ask and send has to stay below the goal. The news
 * of each order, which the back office sends to every register, come on top.
 */
export default async function benchTraffic(): Promise<Figure[]> {
  const [compact, plain, broken] = [playHour(true), playHour(false), playHour(true, true)];
  console.log(`  ${"".padEnd(50)} compressed    plain`);
  for (const [what, bytes] of [...plain].filter(([, bytes]) => bytes >= 10_000).sort((a, b) => b[1] - a[1]))
    console.log(`  ${what.padEnd(50)} ${inMegabytes(compact.get(what) ?? 0)} ${inMegabytes(bytes)} MB`);
  const asked = [...plain].flatMap(([what, bytes]) => (what === "events" ? [] : bytes));
  return [
    { what: "ten tablets, an hour, 90 orders", measured: sum([...compact.values()]) / 1e6, goal: 5, unit: "MB" },
    { what: "what they ask and send in it, nothing compressed", measured: sum(asked) / 1e6, goal: 5, unit: "MB" },
    {
      what: "an hour in which each loses its line once",
      measured: sum([...broken.values()]) / 1e6,
      goal: 5,
      unit: "MB",
    },
  ];
}

const inMegabytes = (bytes: number) => (bytes / 1e6).toFixed(2).padStart(8);

/** The bytes by what was asked. */
function playHour(isCompact: boolean, hasBreaks = false): Map<string, number> {
  const folder = mkdtempSync(join(tmpdir(), "traffic-"));
  const OUT = join(folder, "traffic.json");
  const [unit] = require("../jest.config").projects;
  const config = { ...unit, rootDir: join(__dirname, ".."), testMatch: [join(__dirname, "hour.ts")] };
  const options = ["--config", JSON.stringify(config), "--runInBand", "--silent", "--forceExit"];
  try {
    execFileSync(process.execPath, [require.resolve("jest/bin/jest"), ...options], {
      env: { ...process.env, OUT, COMPACT: isCompact ? "1" : "0", BREAKS: hasBreaks ? "1" : "0" },
      stdio: "pipe",
    });
    return new Map(JSON.parse(readFileSync(OUT, "utf8")));
  } finally {
    rmSync(folder, { recursive: true });
  }
}

// How fast the app is, beside its goals. A bench is a file `NAME.bench.ts` whose default export measures.
// `npm run bench -- kitchen start` runs only those.
import { readdirSync } from "node:fs";

/** One measured figure: the smaller, the better. */
export interface Figure {
  what: string;
  measured: number;
  goal: number;
  unit: string;
}

/** A busy machine misses a goal now and then. Missing it by more than this fails the run. */
const TOLERANCE = 3;

async function run() {
  const all = readdirSync(__dirname).flatMap((file) => /^(.+)\.bench\.ts$/.exec(file)?.[1] ?? []);
  const named = process.argv.slice(2);
  const unknown = named.find((name) => !all.includes(name));
  if (unknown) {
    if (unknown !== "--help") console.error(`There is no bench '${unknown}'.`);
    process.exitCode = unknown === "--help" ? 0 : 1;
    return console.log(
      `Usage: npm run bench -- [names]\n\nThere are ${all.join(", ")}. Without names, all of them run.`,
    );
  }
  for (const name of named.length > 0 ? named : all) {
    const bench: () => Promise<Figure[]> = require(`./${name}.bench`).default;
    for (const { what, measured, goal, unit } of await bench()) {
      const verdict = measured <= goal ? "" : measured <= goal * TOLERANCE ? "  missed" : "  MISSED BY FAR";
      if (measured > goal * TOLERANCE) process.exitCode = 1;
      console.log(`${what.padEnd(60)} ${measured.toFixed(2).padStart(8)} ${unit.padEnd(5)} goal ${goal}${verdict}`);
    }
  }
}

run();

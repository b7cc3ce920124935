// How fast the app is, beside its goals. A bench is a file that measures, and a line in this list.
import { benchKitchen } from "./kitchen";
import { benchPricing } from "./pricing";
import { benchRegister } from "./register";
import { benchStart } from "./start";

const benches = [benchPricing, benchRegister, benchStart, benchKitchen];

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
  for (const bench of benches) {
    for (const { what, measured, goal, unit } of await bench()) {
      const verdict = measured <= goal ? "" : measured <= goal * TOLERANCE ? "  missed" : "  MISSED BY FAR";
      if (measured > goal * TOLERANCE) process.exitCode = 1;
      console.log(`${what.padEnd(60)} ${measured.toFixed(2).padStart(8)} ${unit.padEnd(5)} goal ${goal}${verdict}`);
    }
  }
}

run();

import type Forge from "node-forge";
import { getRandomValues } from "./random";

/** The parts of the library that RSA needs. */
export function openLibrary(): typeof Forge {
  const forge: typeof Forge = require("node-forge/lib/forge");
  require("node-forge/lib/pki");
  require("node-forge/lib/sha256");
  // On a tablet it finds no source of randomness by itself, and would take `Math.random` without a word.
  const seedFileSync = (count: number) => String.fromCharCode(...getRandomValues(new Uint8Array(count)));
  Object.assign(forge.random, { seedFileSync });
  return forge;
}

// npm start: the back office and the app, at one address.

import { mkdirSync } from "node:fs";
import { networkInterfaces } from "node:os";
import { dirname, join } from "node:path";
import { exampleEmployees } from "@/records/examples";
import { buildSite } from "./build";
import { readOptions, USAGE } from "./options";
import { format } from "./pages/messages";
import { addOddSales, addOddStaff } from "./plain";
import { newcomers } from "./seed/customers";
import { openCafe } from "./seed/openCafe";
import { startDemo } from "./server";

async function main() {
  const values = readOptions(process.argv.slice(2));
  const { port, fresh, quiet, help, plain: isPlain } = values;
  if (help) return console.log(USAGE);
  // Two that run side by side must not write into one file.
  const data = values.data ?? join(__dirname, `../dist/back-office-${port}.jsonl`);
  mkdirSync(dirname(data), { recursive: true });
  const demo = await startDemo({
    port: Number(port),
    isCompact: true,
    data,
    fresh,
    isPlain: isPlain || undefined,
    host: "0.0.0.0",
  }).catch((error) => {
    if (error.code !== "EADDRINUSE") throw error;
    throw new Error(`Port ${port} is taken. Stop what runs there, or choose another: npm start -- --port 7000`);
  });
  openCafe(demo.office);
  if (isPlain) {
    addOddSales(demo.office);
    addOddStaff(demo.office);
  }
  // Every change is written whole or not at all: whatever a stranger still gets to throw, the café can go on.
  process.on("uncaughtException", (error) => console.error(error));
  if (quiet) return console.log(demo.url);
  await buildSite();
  console.log(welcome(demo.url, demo.port, demo.phone));
}

function welcome(url: string, port: number, phone: string) {
  const [network] = Object.values(networkInterfaces())
    .flat()
    .filter((each) => each?.family === "IPv4" && !each.internal);
  const pins = Object.values(exampleEmployees).map(({ FULL_NAME, PIN }) => `${FULL_NAME.split(" ")[0]} ${PIN}`);
  return `
  Open ${url}${network ? `  (on a tablet: http://${network.address}:${port})` : ""}

  Sign in   ${format(phone)}, the code arrives at ${url}/messages
  PINs      ${pins.join(", ")}
  Regular   ${newcomers.priya.FULL_NAME}, ${format(newcomers.priya.PHONE!)}, has points to spend
  Counter   ${url}/reader takes cards, ${url}/printers shows the receipts
  Tablets   one tab runs the app; http://kitchen.localhost:${port} and the like are further ones
  Trouble   ${url}/faults makes things fail

  Stop with Ctrl+C. Everything is kept; npm start -- --fresh begins anew.
`;
}

main().catch((error) => {
  console.error(error.message);
  process.exit(1);
});

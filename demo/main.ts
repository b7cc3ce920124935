// npm start: the back office and the app, at one address.

import { mkdirSync } from "node:fs";
import { networkInterfaces } from "node:os";
import { dirname, join } from "node:path";
import { parseArgs } from "node:util";
import { exampleEmployees } from "@/records/examples";
import { buildSite } from "./build";
import { format } from "./pages/messages";
import { seedDeliveries } from "./seed/deliveries";
import { seedHistory } from "./seed/history";
import { openAccounts } from "./seed/openAccounts";
import { addReaderRegisters } from "./seed/readerRegisters";
import { seedSavedOrders } from "./seed/savedOrders";
import { seedStaffHistory } from "./seed/staffHistory";
import { startMorning } from "./seed/startMorning";
import { startDemo } from "./server";

const { values } = parseArgs({
  options: {
    port: { type: "string", default: "6969" },
    data: { type: "string" },
    fresh: { type: "boolean", default: false },
    quiet: { type: "boolean", default: false },
  },
});

async function main() {
  const { port, fresh, quiet } = values;
  // Two that run side by side must not write into one file.
  const data = values.data ?? join(__dirname, `../dist/back-office-${port}.jsonl`);
  mkdirSync(dirname(data), { recursive: true });
  const demo = await startDemo({ port: Number(port), data, fresh, host: "0.0.0.0" }).catch((error) => {
    if (error.code !== "EADDRINUSE") throw error;
    throw new Error(`Port ${port} is taken. Stop what runs there, or choose another: npm start -- --port 7000`);
  });
  seedHistory(demo.office);
  startMorning(demo.office);
  addReaderRegisters(demo.office);
  seedSavedOrders(demo.office);
  openAccounts(demo.office);
  seedStaffHistory(demo.office);
  seedDeliveries(demo.office);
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
  Counter   ${url}/reader takes cards, ${url}/printers shows the receipts
  Trouble   ${url}/faults makes things fail

  Stop with Ctrl+C. Everything is kept; npm start -- --fresh begins anew.
`;
}

main().catch((error) => {
  console.error(error.message);
  process.exit(1);
});

/*
 * Starts demo servers, changes their data through requests, then restarts or kills them and
 * compares what the next start finds. Three of the four tests name a data file in one temporary
 * folder, which is removed after the last. The final two share a file, so the last one starts with
 * the ticket that its predecessor left; its check looks for its own IDs and isn't disturbed by it.
 */
import { type ChildProcess, spawn } from "node:child_process";
import { appendFileSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { exampleLine } from "@/records/examples/tickets";
import { ignore } from "@/values/ignore";
import { until } from "../../tests/until";
import { startDemo } from "../server";

const folder = mkdtempSync(join(tmpdir(), "demo-data-"));
const data = join(folder, "data.jsonl");
afterAll(() => rmSync(folder, { recursive: true }));

const sale = (UNIQUE_ID: string) => ({
  ...{ TYPE: "REGISTER", PLATFORM: "POS", NAME: "Ada", TICKET_TYPE_ID: 1 },
  ITEMS: [exampleLine()],
  UNIQUE_ID,
});

test("a restart keeps what was changed, added and removed", async () => {
  const demo = await startDemo();
  const who = demo.signedIn();
  const { port } = demo;
  await demo.ask("PATCH", "settings", { SETTINGS: { TIP_ENABLED: "0" } }, who);
  const { data: kept } = await demo.ask("POST", "tickets", sale("tick_kept"), who);
  // Made last and then deleted, so it had the higher ID of the two. A counter rebuilt from the
  // remaining tickets would hand that ID out again, which the last expectation rules out.
  const { data: deleted } = await demo.ask("POST", "tickets", sale("tick_deleted"), who);
  await demo.ask("DELETE", `tickets/${deleted.ID}`, {}, who);
  await demo.restart();
  expect(demo.port).toBe(port);
  const { data: cache } = await demo.ask("GET", "partner/cache?FORCE_FULL=true", undefined, who); // still signed in
  expect(cache.settings).toEqual({ TIP_ENABLED: "0" });
  const { data: tickets } = await demo.ask("GET", "tickets", undefined, who);
  expect(tickets).toMatchObject([{ ID: kept.ID }]);
  const { data: next } = await demo.ask("POST", "tickets", sale("tick_next"), who);
  expect(next.ID).toBeGreaterThan(deleted.ID);
  await demo.close();
});

test("a line that a full disk has cut in two costs that change alone", async () => {
  const cut = join(folder, "cut.jsonl");
  const demo = await startDemo({ data: cut });
  await demo.ask("POST", "tickets", sale("tick_before"));
  // The newline matters: the next change starts on a line of its own, so only the broken one is
  // unreadable.
  appendFileSync(cut, '[["tickets",1,{"ID":1,"NA\n');
  await demo.ask("POST", "tickets", sale("tick_after"));
  // Silences a single console.error; a further one would still be printed.
  jest.spyOn(console, "error").mockImplementationOnce(() => {});
  await demo.restart();
  expect(demo.office.tickets.list().map(({ UNIQUE_ID }) => UNIQUE_ID)).toEqual(["tick_before", "tick_after"]);
  await demo.close();
});

test("a second one on the same port leaves the first one's file alone", async () => {
  const demo = await startDemo({ data });
  const who = demo.signedIn();
  // Even with `fresh`, the failed start must not touch the file: the sale after it has to survive
  // the restart.
  await expect(startDemo({ data, port: demo.port, fresh: true })).rejects.toThrow("EADDRINUSE");
  await demo.ask("POST", "tickets", sale("tick_first"), who);
  await demo.restart();
  expect(demo.office.tickets.list()).toHaveLength(1);
  await demo.close();
});

test("a process killed at its busiest has lost nothing that it had acknowledged", async () => {
  const start = (): Promise<[string, ChildProcess]> => {
    // Port 0 lets the system choose a free one, so the address is read from the child's first
    // output. Anything on stderr before that fails the start.
    const child = spawn(process.execPath, [
      "--import",
      "tsx",
      "demo/main.ts",
      "--quiet",
      "--port",
      "0",
      "--data",
      data,
    ]);
    return new Promise((resolve, reject) => {
      child.stdout.once("data", (text) => resolve([String(text).trim(), child]));
      child.stderr.once("data", (text) => reject(new Error(String(text))));
    });
  };
  // A sign-in that the process finds in its file, and a line that an earlier stop has cut short.
  const setup = await startDemo({ data });
  const who = setup.signedIn();
  await setup.close();
  // No newline here, unlike above: the child has to cope with a file that ends in the middle of a
  // line.
  appendFileSync(data, '[["tickets",1,{"ID":1,"NA');

  const [url, child] = await start();
  const headers = {
    ...{ authentication: who.token, location: String(who.location), "device-token": who.device },
    source: "Somebody",
  };
  const acknowledged: string[] = [];
  // Has no exit of its own: the loop ends when the kill makes a request fail, and `ignore` takes
  // that error. An ID is noted only after its reply has been read.
  const sell = async (register: number) => {
    for (let count = 0; ; count++) {
      const id = `tick_${register}_${count}`;
      const reply = await fetch(`${url}/api/tickets`, { method: "POST", headers, body: JSON.stringify(sale(id)) });
      if ((await reply.json()).success) acknowledged.push(id);
    }
  };
  const registers = [1, 2, 3, 4].map((register) => sell(register).catch(ignore));
  await until(() => acknowledged.length >= 100);
  // SIGKILL can't be caught, so the process gets no chance to write anything on its way out.
  child.kill("SIGKILL");
  await Promise.all(registers);

  const demo = await startDemo({ data });
  const found = new Set(demo.office.tickets.list().map(({ UNIQUE_ID }) => UNIQUE_ID));
  // Checks one direction only: a ticket may be in the file though its reply was lost in the kill.
  expect(acknowledged.filter((id) => !found.has(id))).toEqual([]);
  await demo.close();
});

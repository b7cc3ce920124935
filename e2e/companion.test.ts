import { connect } from "node:net";
import { exampleFundraiser } from "@/records/examples/offers";
import type { Demo } from "../demo/server";
import { until } from "../tests/until";
import { openApp } from "./harness";
import { openCompanionLink } from "./steps";

type Value = Record<string, unknown>;

/** An app on the customer's side, as it connects to a register. */
function connectCompanion(port: number) {
  const packets: { unique?: string; key: string; value: Value }[] = [];
  const socket = connect(port, "127.0.0.1").setEncoding("utf8");
  const send = (packet: object) => void socket.write(JSON.stringify(packet));
  let text = "";
  socket.on("data", (piece) => {
    const frames = (text + piece).split("___EOM___");
    text = frames.pop()!;
    for (const frame of frames) {
      const packet = JSON.parse(frame.slice(frame.indexOf("{")));
      packets.push(packet);
      if (packet.unique) send({ key: "confirm", value: packet.unique });
    }
  });
  return {
    send: (key: string, value?: unknown) => send({ key, value, unique: `${key} ${Date.now()}` }),
    /** The next packet of a key that says so. */
    async hear(key: string, isMeant: (value: Value) => unknown = () => true) {
      for (;;) {
        const at = packets.findIndex((packet) => packet.key === key && isMeant(packet.value));
        if (at >= 0) return packets.splice(0, at + 1).at(-1)!.value;
        await new Promise((resolve) => setTimeout(resolve, 10));
      }
    },
    close: () => socket.destroy(),
  };
}

function installCompanion(demo: Demo) {
  const { ID } = demo.office.devices.list().at(-1)!;
  const { SETTINGS } = demo.office.deviceSettings.get(ID)!;
  demo.office.db.change(() => demo.office.deviceSettings.put({ ID, SETTINGS: { ...SETTINGS, CARD_READER_V2: "1" } }));
}

test("a customer follows the sale on a companion, donates, tips and leaves", async () => {
  const { page, demo, errors, close } = await openApp();
  const tap = (name: string | RegExp) => page.getByRole("button", { name }).last().click();
  installCompanion(demo);
  const companion = connectCompanion(await openCompanionLink(page, demo));
  companion.send("refresh");
  expect(await companion.hear("refresh")).toMatchObject({ step: null, cart: { items: [] } });

  await page.getByText("Latte", { exact: true }).first().click();
  await tap(/^Add \$/);
  await companion.hear("cart", ({ items }) => JSON.stringify(items).includes("Latte"));
  await companion.hear("total", ({ cart }) => cart === 514);
  await tap("Charge $5.14");
  await tap("To Go");
  await page.getByText("Payment Method").waitFor();
  companion.send("fundraiser", { fundraiser: exampleFundraiser(), amount: -1 });
  await page.getByText("$6.00", { exact: true }).waitFor();

  await tap(/^Card$/);
  const reader = demo.reader(demo.office.devices.list().at(-1));
  await until(() => reader.action?.type === "process_payment_intent");
  reader.tap("overcapture");
  expect((await companion.hear("tip")).settings).toHaveProperty("TIP_OPTIONS");
  companion.send("tip", 100);
  await page.getByText("ORDER COMPLETE").waitFor();
  expect(await companion.hear("receipt")).toMatchObject({ PAYMENT_INTENT: { TOTAL: 700 } });
  expect(demo.office.intents.list().map(({ status, amount }) => [status, amount])).toEqual([["succeeded", 700]]);

  companion.send("leave");
  await page.getByText("ORDER COMPLETE").waitFor({ state: "detached" });
  companion.close();
  expect(errors).toEqual([]);
  await close();
});

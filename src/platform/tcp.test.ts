import net from "node:net";
import { type Demo, startDemo } from "../../demo/server";
import { connectPrinters } from "../../tests/paper";
import type { ConnectTcp } from "./contracts";

jest.mock("react-native-tcp-socket", () => require("node:net"));

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
  connectPrinters(demo);
  const { setTimeout } = globalThis;
  const hurried = (work: () => void, ms?: number) => setTimeout(work, ms === 30_000 ? 500 : ms);
  jest.spyOn(globalThis, "setTimeout").mockImplementation(hurried as typeof setTimeout);
});
afterAll(() => demo.close());

test.each(["web", "native"])("a job fails when the printer stops reading (%s)", async (side) => {
  const connectTcp: ConnectTcp = require(`./tcp.${side}`).connectTcp;
  const printer = demo.printers[0]!;
  await printer.setState("stuck");
  const [host, port] = side === "web" ? [printer.address, 9100] : ["127.0.0.1", printer.port];
  const connection = await connectTcp(host, port, 5000);
  connection.write(new Uint8Array(10_000));
  await expect(connection.end()).rejects.toThrow("has stopped");
});

test("a printer that is off is asked once for all slips that wait for it, and anew for the next", async () => {
  const { connectTcp } = require("./tcp.native") as { connectTcp: ConnectTcp };
  const [printer] = demo.printers;
  await printer!.setState("refusing");
  const asked = jest.spyOn(net, "createConnection");
  const print = () => connectTcp("127.0.0.1", printer!.port, 5000);
  const slips = await Promise.allSettled([print(), print(), print()]);
  expect(slips.map(({ status }) => status)).toEqual(Array(3).fill("rejected"));
  expect(asked).toHaveBeenCalledTimes(1);
  await expect(print()).rejects.toThrow("ECONNREFUSED");
});

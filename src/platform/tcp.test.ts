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

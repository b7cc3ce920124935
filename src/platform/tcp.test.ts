/*
 * Runs the printer connections and the listener for companions over real sockets of Node: node:net
 * takes the place of the native socket library, and a demo server plays the printers. The platform
 * is iOS, so going to the background closes the listening port. Long waits are shortened for all
 * tests, once the demo runs.
 */
import { once } from "node:events";
import net from "node:net";
import { type Demo, startDemo } from "../../demo/server";
import { connectPrinters } from "../../tests/paper";
import { until } from "../../tests/until";
import type { AppStateName, ConnectTcp, ListenTcp } from "./contracts";

jest.mock("react-native-tcp-socket", () => require("node:net"));
jest.mock("react-native", () => ({ Platform: { OS: "ios" } }));
let mockChange: (state: AppStateName) => void;
jest.mock("./appState", () => ({
  appState: {
    onChange(listener: typeof mockChange) {
      mockChange = listener;
      return () => {};
    },
  },
}));

let demo: Demo;
beforeAll(async () => {
  demo = await startDemo();
  connectPrinters(demo);
  // Taken before the spy replaces it; otherwise hurried would call itself without end.
  const { setTimeout } = globalThis;
  // The 30 seconds without progress become 400 ms and the 3 seconds before listening again become
  // 50 ms. Other delays stay, such as the 100 ms that a fresh connection must last.
  const hurried = (work: () => void, ms = 0) => setTimeout(work, { 30000: 400, 3000: 50 }[ms] ?? ms);
  jest.spyOn(globalThis, "setTimeout").mockImplementation(hurried as typeof setTimeout);
});
afterAll(() => demo.close());

test.each(["web", "native"])("a job fails when the printer stops reading (%s)", async (side) => {
  const connectTcp: ConnectTcp = require(`./tcp.${side}`).connectTcp;
  const printer = demo.printers[0]!;
  await printer.setState("stuck");
  const [host, port] = side === "web" ? [printer.address, 9100] : ["127.0.0.1", printer.port];
  const connection = await connectTcp(host, port, 5000);
  // The native side cuts this into pieces of 8192 and 1808 bytes. What ends the job is the time
  // without progress, not the 5000 ms for connecting.
  connection.write(new Uint8Array(10_000));
  await expect(connection.end()).rejects.toThrow("has stopped");
});

test("a printer that is off is asked once for all slips that wait for it, and anew for the next", async () => {
  const { connectTcp } = require("./tcp.native") as { connectTcp: ConnectTcp };
  const [printer] = demo.printers;
  await printer!.setState("refusing");
  // The native module calls this same node:net object, so the spy counts its real attempts.
  const asked = jest.spyOn(net, "createConnection");
  const print = () => connectTcp("127.0.0.1", printer!.livePort, 5000);
  // All three start before the first has failed. The second and third wait for that attempt and
  // fail with it, without a connection of their own.
  const slips = await Promise.allSettled([print(), print(), print()]);
  expect(slips.map(({ status }) => status)).toEqual(Array(3).fill("rejected"));
  expect(asked).toHaveBeenCalledTimes(1);
  // The failed attempt has left the map by now, so this call connects itself and gets the error of
  // its own socket.
  await expect(print()).rejects.toThrow("ECONNREFUSED");
});

test("a printer that hangs up at once has taken nothing, though Android may tell of that before the connection", async () => {
  const { connectTcp } = require("./tcp.native") as { connectTcp: ConnectTcp };
  const connect = (_: object, connected: () => void) => {
    const socket = new net.Socket();
    // Waits until createConnection has returned and the "end" listener is attached. The refusal
    // comes first, so the connection that follows can't resolve the promise any more.
    setImmediate(() => {
      socket.emit("end");
      connected();
    });
    return socket;
  };
  jest.spyOn(net, "createConnection").mockImplementationOnce(connect as typeof net.createConnection);
  await expect(connectTcp("127.0.0.1", 9100, 5000)).rejects.toThrow("hung up");
});

test("a companion is heard again after an iPad has slept, and when the port was taken at first", async () => {
  const { listenTcp } = require("./tcp.native") as { listenTcp: ListenTcp };
  // Port 0 lets the system choose a free one. It stays occupied, so the first attempt to listen
  // fails.
  const taken = net.createServer().listen(0, "0.0.0.0");
  await once(taken, "listening");
  const { port } = taken.address() as net.AddressInfo;
  const heard: string[] = [];
  const say = async (text: string) => {
    const companion = net.connect(port, "127.0.0.1");
    const isThere = await once(companion, "connect").then(
      () => true,
      () => false,
    );
    companion.end(text);
    return isThere;
  };
  const fail = jest.fn();
  const stop = listenTcp(port, () => (text) => heard.push(text), fail);
  await until(() => fail.mock.calls.length === 1);
  taken.close();
  await until(() => say("awake"));
  mockChange("background");
  expect(await say("asleep")).toBe(false);
  mockChange("active");
  await until(() => say("back"));
  // A companion knows that it is connected before its text has been read, so the texts are waited
  // for separately.
  await until(() => heard.length === 2);
  expect(heard).toEqual(["awake", "back"]);
  stop();
  expect(await say("over")).toBe(false);
});

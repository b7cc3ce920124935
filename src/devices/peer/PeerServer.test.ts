import type { ListenTcp } from "@/platform/contracts";
import { listenTcp } from "@/platform/tcp";
import { setRunning } from "@/running";
import { setupStore } from "@/store/setupStore";
import { createPeerServer, setupPeerListener } from "./PeerServer";

jest.mock("@/platform/tcp");

const heard = jest.fn();

function open() {
  setRunning({ store: null, peerServer: null });
  const store = setupStore();
  const server = createPeerServer({ port: 12398, listeners: [setupPeerListener("tip", heard)] });
  const [, onClient] = jest.mocked(listenTcp).mock.lastCall as Parameters<ListenTcp>;
  /** A companion that has connected: what it got, and a way to send. */
  const connect = () => {
    const frames: string[] = [];
    const client = { isOpen: true, write: (text: string) => void frames.push(text) };
    const send = onClient(client);
    const packets = () => frames.map((frame) => JSON.parse(frame.slice(6, -"___EOM___".length)));
    const confirm = () => send(JSON.stringify({ key: "confirm", value: packets().at(-1).unique }));
    return { frames, packets, send, confirm, close: () => Object.assign(client, { isOpen: false }) };
  };
  return { server, connect, connection: () => store.getState().connection };
}

beforeEach(() => {
  heard.mockReset();
  jest.useFakeTimers({ now: 1_700_000_000_000 });
  jest.spyOn(console, "log").mockImplementation(() => {});
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

const wait = (ms: number) => jest.advanceTimersByTimeAsync(ms);

test("a packet is framed, sent three times, and fails after 15 seconds", async () => {
  const { server, connect } = open();
  const { frames } = connect();
  const outcome = server.write("route", "café").catch((failure) => failure);
  const text = /^000095(\{"unique":"packet_\w{24}","key":"route","value":"café","epoch":1700000000000\})___EOM___$/;
  expect(frames).toEqual([expect.stringMatching(text)]);
  expect(text.exec(frames[0]!)![1]).toHaveLength(95);
  await wait(4999);
  expect(frames).toHaveLength(1);
  await wait(5001);
  expect(frames).toEqual([frames[0], frames[0], frames[0]]);
  await wait(5000);
  expect(frames.filter((frame) => frame === frames[0])).toHaveLength(3);
  expect(await outcome).toBe("TIMEOUT");
});

test("a confirmation ends it, with the time since the first send", async () => {
  const { server, connect } = open();
  const companion = connect();
  const outcome = server.write("exit_tip", undefined);
  expect(companion.packets()[0]).not.toHaveProperty("value");
  await wait(5100);
  companion.confirm();
  companion.confirm(); // once more: nobody waits
  expect(await outcome).toBe(5100);
  await wait(5000);
  expect(companion.frames).toHaveLength(2);
});

test("without a companion nothing is kept for the next one", async () => {
  const { server, connect } = open();
  expect(await server.write("route", "cart")).toBeUndefined();
  const first = connect();
  first.close();
  const outcome = server.write("route", "tip").catch((failure) => failure);
  const second = connect();
  await wait(14_999);
  expect([first.frames, second.frames]).toEqual([[], []]);
  await wait(1);
  expect(await outcome).toBe("TIMEOUT");
});

test("a connection that has closed counts, also an earlier one, and also when another has come since", () => {
  const { server, connect } = open();
  const first = connect();
  connect();
  expect(server.isClosed()).toBe(false);
  first.close();
  connect();
  expect(server.isClosed()).toBe(true);
});

const TIP = '{"key":"tip","value":150,"unique":"a\\"}"}';
const NEXT = '{"key":"tip","value":200,"unique":"b"}';
const cut = (text: string, ...at: number[]) => [0, ...at].map((start, i) => text.slice(start, at[i]));

test.each<[string, string[], number[]]>([
  ["two in one piece", [TIP + NEXT], [150, 200]],
  ["one in many pieces", cut(TIP + NEXT, 1, 9, 30, 34, 50), [150, 200]],
  ["the register's own frame", [`000040${TIP}___EOM___`], [150]],
  ["nonsense before it", ["hello", "{nonsense}", TIP], [150]],
  ["one before it that was never finished", [TIP.slice(0, 20), NEXT], [200]],
  ["one that comes again", [TIP, TIP], [150]],
])("packets arrive: %s", (_, pieces, tips) => {
  const { send } = open().connect();
  for (const piece of pieces) send(piece);
  expect(heard.mock.calls.flat()).toEqual(tips);
});

test("a packet is confirmed once it has been handled, also when it comes again", () => {
  const { server, connect } = open();
  const { send, packets } = connect();
  heard.mockImplementationOnce(() => {
    throw new Error("Not an amount");
  });
  send(TIP);
  expect(packets()).toEqual([]);
  const scanned = jest.fn();
  const id = server.on("code", scanned);
  send(TIP);
  send(TIP);
  send('{"key":"code","value":"4006","unique":"c"}');
  server.off("code", id);
  send('{"key":"code","value":"4007","unique":"d"}');
  expect(packets().map(({ value }) => value)).toEqual(['a"}', 'a"}', "c", "d"]);
  expect(heard).toHaveBeenCalledTimes(2);
  expect(scanned.mock.calls).toEqual([["4006"]]);
});

test.each([
  [150, "CONNECTED"],
  [151, "DECENT"],
  [400, "DECENT"],
  [401, "SLOW"],
  [800, "SLOW"],
  [801, "VERY_SLOW"],
  [5200, "VERY_SLOW"],
])("a ping that takes %i ms is graded %s", async (time, grade) => {
  const { connect, connection } = open();
  const { confirm } = connect();
  await wait(15_000 + time);
  confirm();
  await wait(0);
  expect(connection()).toMatchObject({ readerStatus: grade, ping: `${time} MS (${time}.00 AVG)` });
});

test("the last pings are averaged, and one without an answer changes nothing", async () => {
  const { connect, connection } = open();
  await wait(15_000);
  expect(connection()).toMatchObject({ readerStatus: "DISCONNECTED", ping: "" });
  const { confirm, packets, close } = connect();
  for (let time = 10; time <= 120; time += 10) {
    await wait(15_010); // 10 ms longer each
    confirm();
  }
  await wait(0);
  expect(connection().ping).toBe("120 MS (70.00 AVG)"); // the last eleven
  expect(packets().map(({ value }) => value)).toEqual([0, 10, 20, 30, 40, 50, 60, 70, 80, 90, 100, 110]);
  close();
  await wait(45_000);
  expect(connection()).toMatchObject({ readerStatus: "CONNECTED", ping: "120 MS (70.00 AVG)" });
});

/*
 * Sends a running back office what its own clients wouldn't, over raw sockets, WebSockets,
 * socket.io and HTTP, and checks that it refuses this and still answers. The tests share one back
 * office and run in order, so the sessions, reports and tickets that one leaves behind are there
 * for the next. The token test starts a second one to compare with, and restarts the shared one.
 * The last test needs none: it only reads arguments.
 */
import { once } from "node:events";
import { request } from "node:http";
import { connect } from "node:net";
import { io } from "socket.io-client";
import WebSocket from "ws";
import { exampleLine } from "@/records/examples/tickets";
import { readOptions } from "./options";
import { type Demo, startDemo } from "./server";

// It listens on the whole network. What would end its process ends this test's, too.

let demo: Demo;
beforeAll(async () => {
  jest.spyOn(console, "log").mockImplementation(() => {});
  demo = await startDemo();
});
// Closing also throws if demo.strays holds anything, so a request that was noted there fails the
// suite at this point.
afterAll(() => demo.close());

const PRINT = "/tcp?host=192.168.50.21&port=9100";

/**
 * Resolves once the handshake is done, and rejects if it fails. `_socket` is the TCP stream
 * beneath ws: what is written there goes out as it is, without a frame around it.
 */
async function openSocket(path: string) {
  const socket = new WebSocket(demo.url.replace("http", "ws") + path, { headers: { origin: demo.url } });
  await once(socket, "open");
  return socket as WebSocket & { _socket: NodeJS.WritableStream };
}

test("nothing that comes over a socket ends it", async () => {
  // Without resume() an unread answer would hold back the end of the stream, and "close" might not
  // come.
  const raw = connect(demo.port, "127.0.0.1").resume();
  raw.write("GET // HTTP/1.1\r\nHost: localhost\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n");
  await once(raw, "close");

  const printing = await openSocket(PRINT);
  printing._socket.write(Buffer.from([0xff, 0xff, 0xff]));
  await once(printing, "close");
  // No JSON at all, JSON that isn't a list, and a list whose first item names something that every
  // array has. Each gets a socket of its own, as the one before is closed by then.
  for (const text of ["x", "null", '["length", 5]']) {
    const listening = await openSocket("/tcp/listen?port=12398");
    listening.send(text);
    await once(listening, "close");
  }

  // Both messages are sent before the connection stands: socket.io holds them back and delivers
  // them in this order. With forceNew, no client shares a connection with the one before.
  for (const event of [["device"], ["display", {}], ["display", null]] as [string, unknown?][]) {
    const client = io(demo.url, { forceNew: true });
    client.emit("join-device-room", null);
    client.emit(...event);
    await new Promise((resolve) => client.on("disconnect", resolve));
  }
  // An ordinary request has to succeed after all that; closed sockets alone wouldn't show that the
  // back office still works.
  expect((await demo.ask("GET", "tickets")).success).toBe(true);
});

test("a device's token is this café's own, and serves only an account of its location", async () => {
  const { device } = demo.signedIn();
  const other = await startDemo();
  expect(other.signedIn().device).not.toBe(device);
  expect(other.office.displays.list()[0]!.SECRET_ID).not.toBe(demo.office.displays.list()[0]!.SECRET_ID);
  await other.close();
  // It comes back with what its file holds, so an equal token afterwards means that the token was
  // kept, not made anew.
  await demo.restart();
  expect(demo.signedIn().device).toBe(device);

  // A session's ID is its token. The device stays the valid one from signedIn(), so only the
  // account behind the session can be the reason for the refusal.
  const { ID: token } = demo.office.sessions.put({ ID: "user_stranger", ACCOUNT: 2 });
  const reply = await demo.ask("GET", "partner/cache?FORCE_FULL=true", undefined, { ...demo.signedIn(), token });
  expect(reply.error).toBe("DEVICE_INVALID");
});

test("takes no endless body, no picture that could hold a script, and shows any report", async () => {
  expect((await demo.ask("POST", "offline/log", { CONTENT: "x".repeat(21_000_000) })).error).toBe("REQUEST_INVALID");

  const { token, device, location } = demo.signedIn();
  const body = new FormData();
  // Both the type and the file name claim a PNG. Only the content tells otherwise, so the refusal
  // has to come from there.
  body.append("file", new Blob(["<svg><script>alert(1)</script></svg>"], { type: "image/png" }), "a.png");
  const headers = { authentication: token, "device-token": device, location: String(location) };
  const upload = await fetch(`${demo.url}/api/shop/image`, { method: "POST", headers, body });
  expect((await upload.json()).error).toMatch(/^REQUEST_INVALID/);

  // Valid JSON, but turning these objects into text throws a TypeError, since their toString is no
  // function. Showing the list has to cope with that, not just taking the report in.
  const report = { name: { toString: 1 }, message: [{ toString: 1 }], time: { valueOf: 1, toString: 1 } };
  await fetch(`${demo.url}/errors`, { method: "POST", body: JSON.stringify(report) });
  expect((await fetch(`${demo.url}/errors`)).status).toBe(200);
});

test("a stranger's long reports are refused, and what they sent never keeps the café from opening", async () => {
  const body = JSON.stringify({ name: "x".repeat(1_000_000) });
  for (let times = 0; times < 3; times++) await fetch(`${demo.url}/errors`, { method: "POST", body });
  // Looks at what was kept, not at the replies. The odd report of the test before may still be in
  // the list, and is far shorter than 1000 characters.
  expect(demo.office.reports.list().some(({ REPORT }) => JSON.stringify(REPORT).length > 1000)).toBe(false);
});

test("a sale that is sent again opens nothing for somebody who isn't signed in, and one location's tickets are no other's", async () => {
  const headers = { "content-type": "application/json", source: "Somebody" };
  const { token, device, location } = demo.signedIn();
  const who = { authentication: token, "device-token": device, location: String(location) };
  const names = { TYPE: "REGISTER", PLATFORM: "POS", NAME: "Ada", UNIQUE_ID: "tick_used" };
  const order = { ...names, TICKET_TYPE_ID: 1, ITEMS: [exampleLine()], DISCOUNTS: [] };
  const ask = async (more: object) => {
    const request = { method: "POST", headers: { ...headers, ...more }, body: JSON.stringify(order) };
    return (await fetch(`${demo.url}/api/tickets`, request)).json();
  };
  const { data } = await ask(who);
  // The items run one after the other: the same UNIQUE_ID gives the signed-in sender the first
  // ticket's ID again, while without `who` the same body gets an error and no ticket.
  expect([(await ask(who)).data.ID, (await ask({})).error]).toEqual([data.ID, "DEVICE_INVALID"]);

  // Moves the ticket to another location straight in the records; reading, changing and printing
  // it must then all fail alike.
  demo.office.tickets.put({ ...demo.office.tickets.get(data.ID)!, LOCATION_ID: 99 });
  const asked = [
    demo.ask("GET", `ticket/${data.ID}`),
    demo.ask("PATCH", "tickets/tax/status", { ID: data.ID, TAX: false }),
    demo.ask("POST", `receipts/order/${data.ID}`, {}),
  ];
  expect((await Promise.all(asked)).map(({ error }) => error)).toEqual(Array(3).fill("TICKET_INVALID"));
});

test.each([
  ["evil.example", 403],
  ["kitchen.localhost", 303],
])("a form of a page at %s, which leads to this machine, gets %d", async (name, status) => {
  const host = `${name}:${demo.port}`;
  // Host and Origin agree in both cases, so comparing them with each other can't tell the two
  // apart: the name itself has to decide.
  const headers = { host, origin: `http://${host}` };
  const [reply] = await once(request(`${demo.url}/demo/errors/clear`, { method: "POST", headers }).end(), "response");
  expect(reply.resume().statusCode).toBe(status);
});

test("a tablet's emulator reaches it by the address that only emulators have for their machine", async () => {
  // Only the header names this address. The connection goes to demo.url, so the test needs no
  // emulator.
  const headers = { host: `10.0.2.2:${demo.port}` };
  const [reply] = await once(request(`${demo.url}/api/partner/valid/v2`, { headers }).end(), "response");
  expect(reply.resume().statusCode).toBe(200);
});

// A misspelt name, a value without a name, a name without its value, and a port that is no number.
test.each([["--frsh"], ["7000"], ["--port"], ["--port=x"]])("the argument %s is answered with the usage", (arg) => {
  expect(() => readOptions([arg])).toThrow("Usage: npm start");
});

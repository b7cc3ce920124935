import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { storage } from "@/platform/storage";
import { HOUR, MINUTE } from "@/records/common";
import type { ReportRequest } from "@/records/reports";
import { setRunning } from "@/running";
import type { Store } from "@/store/setupStore";
import { fetchDriverBank } from "./cash";
import { generateTicket } from "./generateTicket";
import { fetchGiftCards } from "./giftCards";
import { officeTime } from "./officeTime";
import { addPatron } from "./patrons";
import { fetchReport } from "./reports";
import { request, uploadImage } from "./request";
import * as tickets from "./tickets";

/** What arrived last, and what to answer. */
let asked: IncomingMessage & { body: string };
let answer: (reply: ServerResponse) => void;

const server = createServer(async (message, reply) => {
  const parts: Buffer[] = [];
  for await (const part of message) parts.push(part);
  asked = Object.assign(message, { body: Buffer.concat(parts).toString() });
  answer(reply);
});

const signedIn = (auth: object) => setRunning({ store: { getState: () => ({ auth }) } as unknown as Store });
const replyWith = (body: unknown, status = 200) => {
  answer = (reply) => reply.writeHead(status).end(typeof body === "string" ? body : JSON.stringify(body));
};

beforeAll(async () => {
  await new Promise<void>((listening) => server.listen(0, listening));
  process.env.EXPO_PUBLIC_LOCAL_SERVER = `http://localhost:${(server.address() as AddressInfo).port}/`;
});
afterAll(() => {
  server.closeAllConnections();
  server.close();
});
beforeEach(() => {
  setRunning({ store: null });
  replyWith({ success: true, data: "done" });
});

test.each<[string, () => Promise<unknown>, number]>([
  ["a ticket, which a sale may wait for", () => request("tickets/4"), 1],
  ["all gift cards", fetchGiftCards, 5],
  ["a report", () => fetchReport("report/productsales", {} as ReportRequest), 5],
])("a line that has gone dead under %s counts as no connection after its time", async (_what, ask, minutes) => {
  jest.useFakeTimers({ doNotFake: ["nextTick", "setImmediate", "queueMicrotask"] });
  const arrived = new Promise<void>((resolve) => {
    answer = () => resolve();
  });
  let isOver = false;
  const failure = ask()
    .catch(String)
    .finally(() => {
      isOver = true;
    });
  await arrived;
  jest.advanceTimersByTime(minutes * MINUTE - 1);
  await new Promise(setImmediate);
  expect(isOver).toBe(false);
  jest.advanceTimersByTime(1);
  jest.useRealTimers();
  expect(await failure).toContain("Network request failed");
});

test.each([
  ["20 minutes behind", 20 * MINUTE, 20 * MINUTE],
  ["3 hours ahead", -3 * HOUR, -3 * HOUR],
  ["right, but for a slow line", -3000, 0],
])("a driver's bank has the orders until now on a tablet whose clock is %s", async (_what, off, corrected) => {
  const bank = JSON.stringify({ success: true, data: { cashbox: { EMPLOYEE_ID: 7, DATE_OPEN: 1, DATE_CLOSE: null } } });
  answer = (reply) => reply.writeHead(200, { Date: new Date(Date.now() + off).toUTCString() }).end(bank);
  const before = Date.now();
  await fetchDriverBank(3);
  const { DATE_END } = JSON.parse(asked.body);
  expect(Math.abs(DATE_END - before - corrected)).toBeLessThan(2000);

  const rightTime = Date.now() + off;
  const sleep = jest.spyOn(performance, "now").mockReturnValue(performance.now() - 5 * HOUR); // it stands still meanwhile
  expect(Math.abs(officeTime() - before - corrected)).toBeLessThan(4000);
  sleep.mockRestore();
  await jest.isolateModulesAsync(async () => {
    jest.doMock("@/platform/storage", () => ({ storage }));
    const restarted = require("./officeTime") as typeof import("./officeTime");
    await restarted.recallOfficeTime();
    expect(Math.abs(restarted.officeTime() - before - corrected)).toBeLessThan(4000);
  });

  jest.spyOn(Date, "now").mockReturnValue(rightTime + MINUTE); // somebody has set the clock
  expect(Math.abs(officeTime() - rightTime - MINUTE)).toBeLessThan(4000);
  jest.restoreAllMocks();
});

test("a birthday is the day that was chosen, at whatever hour and in whatever zone", async () => {
  for (const hour of [0, 23]) {
    await addPatron("Ada", "15550100", new Date(1990, 4, 17, hour, 30));
    expect(JSON.parse(asked.body).BIRTH_DATE_UTC).toMatch(/^1990-05-17/);
  }
});

test("the credentials of the moment of the call go along", async () => {
  signedIn({ token: "user", device: "tablet", location: 0, account: { ID: 0 } });
  const asking = request("logout", "POST", {});
  signedIn({ token: null });
  expect(await asking).toBe("done");
  expect([asked.method, asked.url, asked.body]).toEqual(["POST", "/api/logout", "{}"]);
  expect(asked.headers).toMatchObject({
    authentication: "user",
    "device-token": "tablet",
    location: "0",
    versioning: "1.11.56-1a",
  });
  expect(asked.headers).not.toHaveProperty("accountid");

  await request("partner/valid/v2");
  expect(asked.headers.authentication).toBe("null");
  expect(asked.headers).not.toHaveProperty("location");
});

test.each([
  [undefined, "/api/cards"],
  [null, "/api/cards"],
  [{ ID: 42, NAME: "x y&z" }, "/api/cards?ID=42&NAME=x%20y%26z"],
  [{ IDS: [1, [2, null]], ON: true }, "/api/cards?IDS=1%2C2%2Cnull&ON=true"],
])("a GET with %j asks for %s", async (body, address) => {
  await request("cards", "GET", body);
  expect(asked.url).toBe(address);
  expect(asked.body).toBe("");
});

test("only `success` decides, whatever the status", async () => {
  replyWith({ success: false, error: "SESSION_EXPIRED" });
  await expect(request("cards")).rejects.toEqual({ success: false, error: "SESSION_EXPIRED" });
  replyWith({ success: 1, data: [7] }, 500);
  expect(await request("cards")).toEqual([7]);
  replyWith({ success: true });
  expect(await request("cards")).toBeUndefined();
  for (const page of ["<html>Bad Gateway</html>", "null", '"OK"']) {
    replyWith(page, 502);
    await expect(request("cards")).rejects.toBeInstanceOf(Error);
  }
});

test("no connection reads the same on every runtime", async () => {
  answer = (reply) => reply.destroy();
  await expect(request("cards")).rejects.toThrow("Network request failed");
  await expect(request("cards", "GET", null)).rejects.toBe('"Network request failed"');
  await expect(request("cards", "GET", { ID: 1 })).rejects.toBe('"Network request failed"');
  await expect(request("cards", "POST", {})).rejects.toThrow("Network request failed");
});

test("a picture is sent as a form with one file", async () => {
  signedIn({ token: "user", device: "tablet", location: 5, account: { ID: 1 } });
  const done = jest.fn();
  await uploadImage("shop/image", { path: "data:image/png;base64,QUJD" }, done);
  expect(done).toHaveBeenLastCalledWith(null, "done");
  expect(asked.headers["content-type"]).toMatch(/^multipart\/form-data; ?boundary=/);
  expect(asked.headers).not.toHaveProperty("accountid");
  expect(asked.body).toMatch(/name="file"; filename="selfie.jpg"\r\nContent-Type: image\/jpg\r\n\r\nABC\r\n/);

  replyWith({ success: false, error: "TOO_LARGE" });
  await uploadImage("shop/image", { path: "data:image/png;base64,QUJD" }, done);
  expect(done).toHaveBeenLastCalledWith({ success: false, error: "TOO_LARGE" });
});

test("the tickets service knows who asks by its own set-up, which is changed but never cleared", async () => {
  jest.spyOn(console, "log").mockImplementation();
  tickets.setupKestrelTickets({ account: "user", device: "tablet", product: "TAVERO", platform: "POS" });
  tickets.setupKestrelTickets({ account: "", mode: "LOCAL", location: 5 });
  await generateTicket({ PLATFORM: "KIOSK", NAME: "Ada" } as object);
  expect([asked.method, asked.url]).toEqual(["POST", "/api/tickets"]);
  expect(JSON.parse(asked.body)).toEqual({ NAME: "Ada", TYPE: "TAVERO", PLATFORM: "POS" });
  expect(asked.headers).toMatchObject({ authentication: "user", "device-token": "tablet", location: "5" });
  expect(asked.headers).not.toHaveProperty("application");
});

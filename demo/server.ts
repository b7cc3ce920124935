// The back office in one process: the app's requests (api/), its events (events.ts), the built app (site.ts) and the
// devices on the counter (pages/, printers.ts). Whatever changes goes through the database, so that it outlives a stop.

import { mkdtempSync, rmSync } from "node:fs";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { setTimeout as wait } from "node:timers/promises";
import { MINUTE } from "@/records/common";
import { exampleDevices } from "@/records/examples";
import { servePicture } from "./api/pictures";
import { serveProcessor } from "./api/processor";
import { findRoute } from "./api/routes";
import { MAX_BODY, readBody } from "./body";
import { Call, Refusal } from "./call";
import { openBridge } from "./counter/bridge";
import { type CardKind, decline, findReader, tap } from "./counter/cardReader";
import { makePrinters } from "./counter/printers";
import { openEvents } from "./events";
import { makeFaults } from "./faults";
import { EVERYBODY, makeInternet } from "./internet";
import { serveMaps } from "./maps";
import { startDay } from "./office/checklists";
import { addText } from "./office/customers";
import { Database } from "./office/database";
import { openOffice } from "./office/office";
import { readerOf } from "./office/readers";
import { scanOf } from "./office/scans";
import { newToken } from "./office/secrets";
import { passTime } from "./office/stockRules";
import { isForeignName, isOnThisMachine } from "./ownPage";
import { servePage } from "./pages/pages";
import { addOddProducts, makePlain } from "./plain";
import { rememberReplies } from "./replies";
import { accounts } from "./seed/accounts";
import { serveSite } from "./site";
import { makeUpdates } from "./updates";

interface Options {
  /** 0: any free one. */
  port?: number;
  /** The file that keeps the data. Without one, it ends with the back office. */
  data?: string;
  /** Forgets what the file holds. */
  fresh?: boolean;
  /** The address to listen on; tablets reach "0.0.0.0". */
  host?: string;
  /** It sends each record as sparsely as its definition allows, and knows no repeated request. */
  isPlain?: boolean;
}

export type Demo = Awaited<ReturnType<typeof startDemo>>;

/** Brings up a back office of its own. Many can run side by side. */
export async function startDemo({
  port = 0,
  data,
  fresh = false,
  host = "127.0.0.1",
  isPlain = process.env.PLAIN === "1",
}: Options = {}) {
  const file = data ?? join(mkdtempSync(join(tmpdir(), "demo-")), "data.jsonl");
  const faults = makeFaults();
  const internet = makeInternet();
  const updates = makeUpdates();
  const once = rememberReplies();
  let isFirst = true;
  let running = await open(port);

  /** Listens, then reads the file: where the port is taken, that is somebody else's. */
  async function open(onPort: number, printerPorts: number[] = []) {
    let start = () => {};
    const started = new Promise<void>((resolve) => {
      start = resolve;
    });
    const server = createServer(async (request, response) => {
      await started;
      await answer(request, response).catch((error) => {
        console.error(error);
        response.destroy();
      });
    });
    server.keepAliveTimeout = MINUTE; // a busy client would find its connection closed just as it asks
    // While this restarted, a neighbour may have been given the port for a moment.
    const listen = (resolve: () => void, reject: (failure: unknown) => void) => {
      server.once("error", isFirst ? reject : () => setTimeout(listen, 100, resolve, reject));
      server.listen(onPort, host, resolve);
    };
    await new Promise<void>(listen);
    const address = server.address();
    if (fresh && isFirst) rmSync(file, { force: true });
    isFirst = false;
    const db = new Database(file);
    const office = openOffice(db);
    if (isPlain) addOddProducts(office);
    const printers = makePrinters(office);
    const events = openEvents(server, office, isPlain ? makePlain : (payload) => payload, internet.isCut);
    const bridge = openBridge(server, (at) => printers.find((printer) => printer.address === at)?.livePort);
    for (const [at, printer] of printers.entries()) {
      printer.port = printerPorts[at] ?? 0;
      await printer.open();
    }
    const calendar = setInterval(() => {
      db.change(() => [...startDay(office), ...passTime(office)]).forEach(events.tell);
    }, MINUTE);
    setImmediate(start); // once `running` is what this returns
    return {
      office,
      printers,
      events,
      bridge,
      port: address && typeof address === "object" ? address.port : onPort,
      async close() {
        clearInterval(calendar);
        bridge.close();
        server.close();
        server.closeAllConnections(); // a client that keeps asking would hold its connection open for ever
        await events.close();
        await Promise.all(printers.map((printer) => printer.close()));
        db.close();
      },
    };
  }

  async function answer(request: IncomingMessage, response: ServerResponse) {
    if (isForeignName(request.headers.host)) return void response.writeHead(403).end();
    const url = new URL(request.url ?? "/", "http://localhost");
    if (!internet.reaches(request, url.pathname)) return void request.socket.destroy();
    if (url.pathname.startsWith("/api/")) return answerApi(request, response, url);
    if (await updates.serve(request, response, url)) return;
    if (serveMaps(response, url)) return;
    if (await servePicture(running.office, response, url.pathname)) return;
    if (await serveProcessor(demo, request, response, url.pathname)) return;
    if (await servePage(demo, request, response, url)) return;
    await serveSite(request, response, url.pathname);
  }

  async function answerApi(request: IncomingMessage, response: ServerResponse, url: URL) {
    const { method = "GET", headers } = request;
    // The same page may also come from the bundler, on another port of this machine.
    const { origin = "" } = headers;
    if (isOnThisMachine(origin)) {
      response.setHeader("access-control-allow-origin", origin);
      response.setHeader("access-control-allow-headers", headers["access-control-request-headers"] ?? "*");
      response.setHeader("access-control-allow-methods", "GET, POST, PUT, PATCH, DELETE");
    }
    if (method === "OPTIONS") return void response.end();

    const path = url.pathname.slice("/api/".length);
    const token = headers["device-token"];
    internet.meet(request, running.office.devices.find(({ UNIQUE_ID }) => UNIQUE_ID === token)?.NAME);
    const fault = faults.next(method, path);
    if (fault?.kind === "unreachable") return void request.socket.destroy();
    if (fault?.kind === "garble") {
      response.writeHead(502, { "content-type": "text/html" });
      return void response.end("<html><body><h1>502 Bad Gateway</h1></body></html>");
    }
    const session = running.office.sessions.get(String(headers.authentication));
    const body = method === "GET" ? Object.fromEntries(url.searchParams) : await readBody(request, session && MAX_BODY);
    const key = session &&
      !isPlain &&
      headers["idempotency-key"] && [session.ACCOUNT, headers["device-token"], method, path];
    const reply =
      fault?.kind === "refuse"
        ? { success: false, error: fault.error ?? "REFUSED" }
        : once(key && `${key} ${headers["idempotency-key"]}`, () => work(method, path, body, headers));
    if (fault?.kind === "hold") await faults.hold(fault);
    if (fault?.kind === "lose") {
      // It breaks off after its first byte. Before that one, a browser sends the request again without telling the app.
      return void response.write("{", () => request.socket.destroy());
    }
    response.setHeader("content-type", "application/json");
    response.end(JSON.stringify(isPlain ? makePlain(reply) : reply));
  }

  /** Does what is asked, writes it down, tells the devices, and only then answers. */
  function work(
    method: string,
    path: string,
    body: Record<string, unknown> | null,
    headers: IncomingMessage["headers"],
  ) {
    const { office, events } = running;
    try {
      const route = findRoute(method, path);
      if (!route) throw new Refusal("PATH_INVALID", `Nothing answers ${method} ${path}`);
      if (!body) throw new Refusal("REQUEST_INVALID", "The body can't be read");
      const call = new Call(office, route.params, body, headers);
      const result = office.db.change(() => route.handler(call));
      if (result instanceof Refusal) throw result;
      call.news.forEach(events.tell);
      return { success: true, data: result ?? null };
    } catch (error) {
      if (!(error instanceof Refusal)) console.error(`${method} ${path}`, error);
      const { code, message, more } = error instanceof Refusal ? error : new Refusal("SERVER_ERROR", String(error));
      return { success: false, error: code, message, ...more };
    }
  }

  /** Something that happens at the counter, not through a request. */
  function happen(device: number, action: (tell: (name: string, payload: unknown) => void) => void) {
    const { office, events } = running;
    const location = office.devices.get(device)?.LOCATION_ID ?? 0;
    const news: Parameters<typeof events.tell>[0][] = [];
    office.db.change(() => action((name, payload) => news.push({ name, payload, location, device })));
    news.forEach(events.tell);
  }

  /** What a register that is already set up keeps in its `auth` slice. */
  function signedIn(device: { ID: number } = exampleDevices.front) {
    const { sessions, devices } = running.office;
    const { ID: token } = sessions.put({ ID: newToken("user"), ACCOUNT: 1 });
    const { UNIQUE_ID, LOCATION_ID: location } = devices.get(device.ID)!;
    return { token, device: UNIQUE_ID, location };
  }

  const demo = {
    get port() {
      return running.port;
    },
    get url() {
      return `http://${host === "127.0.0.1" ? host : "localhost"}:${running.port}`;
    },
    /** All records. Change them inside `office.db.change`. */
    get office() {
      return running.office;
    },
    get printers() {
      return running.printers.filter(({ labeler }) => !labeler);
    },
    get labelPrinters() {
      return running.printers.filter(({ labeler }) => labeler);
    },
    /** Where a companion reaches the register in the browser; undefined while none listens. */
    get companionPort() {
      return running.bridge.getCompanionPort();
    },
    faults,
    internet,
    updates,

    /** Signs in, with the code of `lastCode()`. */
    phone: accounts[0]!.PHONE,
    lastCode: () => /\d{6}/.exec(running.office.messages.list().at(-1)?.CONTENT ?? "")?.[0] ?? null,
    signedIn,
    /** One request as a register sends it; answers with the whole reply. */
    async ask(method: string, path: string, body?: object, who = signedIn()) {
      const headers = {
        "content-type": "application/json",
        authentication: who.token,
        location: String(who.location),
        "device-token": who.device,
      };
      const reply = await fetch(`http://127.0.0.1:${running.port}/api/${path}`, {
        method,
        headers,
        body: body && JSON.stringify(body),
      });
      return reply.json();
    },
    /** Everybody's sign-in has been too long ago. */
    expireSessions() {
      const { sessions } = running.office;
      for (const session of sessions.list()) sessions.put({ ...session, EXPIRED: true });
    },

    /** The card reader of a register, and the customer in front of it. */
    reader(device: { ID: number } = exampleDevices.front) {
      const id = readerOf(device.ID);
      return {
        id,
        get action() {
          return findReader(running.office, id).action;
        },
        tap: (card: CardKind = "plain", tip = 0) =>
          happen(device.ID, (tell) => tap(running.office, tell, id, card, tip)),
        decline: () => happen(device.ID, (tell) => decline(running.office, tell, id)),
      };
    },
    /** Sends an event to a location's devices, as a change elsewhere would. */
    tell: (name: string, payload: unknown, device: { ID: number } = exampleDevices.front) =>
      happen(device.ID, (tell) => tell(name, payload)),
    /** A customer's phone: it writes to the café, and scans the code of a register. */
    customer: (phone: string) => ({
      write: (text: string) =>
        happen(exampleDevices.front.ID, (tell) => addText(running.office, tell, phone, text, "customer")),
      scanAt: ({ ID }: { ID: number }) => happen(ID, (tell) => tell("SCAN_CODE", scanOf(running.office, phone, ID))),
    }),
    /** Runs the stock rules that are due by then, and lets stock expire. */
    passTime(now: number) {
      const { office, events } = running;
      office.db.change(() => passTime(office, now)).forEach(events.tell);
    },
    /** Takes a tablet's internet away, or that of all. */
    cutInternet(address = EVERYBODY) {
      internet.cut.add(address);
      running.events.dropCut();
    },
    dropSockets: (withGoodbye = false) => running.events.drop(withGoodbye),
    connectedSockets: () => running.events.connected(),

    /** Ends and comes back on the same port, with what the file holds. */
    async restart() {
      const { port: samePort, printers } = running;
      const printerPorts = printers.map((printer) => printer.port);
      await running.close();
      await wait(20); // so that clients in this process notice, and don't use the old connection again
      running = await open(samePort, printerPorts);
    },
    async close() {
      faults.clear();
      await running.close();
      if (!data) rmSync(dirname(file), { recursive: true, force: true });
    },
  };
  return demo;
}

// What the back office tells the devices by itself, and who hears it. A change goes to every device of the location,
// the one that caused it included.

import type { Server as HttpServer, IncomingMessage } from "node:http";
import { Server } from "socket.io";
import type { Device } from "@/records/shop";
import { MIN_COMPRESSED } from "./answers";
import { MAX_BODY } from "./body";
import { type Habits, makeTeller } from "./habits";
import { findPaired } from "./office/displays";
import type { Office } from "./office/office";
import { findEventFaults } from "./requests";

type Audience = "location" | "device" | "display";

/** Everybody at the location hears of an event that isn't named here. */
const listeners: Record<string, Audience> = {
  /** Only the register whose reader it is. */
  PAYMENT_PROCESSING: "device",
  PAYMENT_FAILED: "device",
  /** What a register shows its customer; the display's answer goes back to the register. */
  DISPLAY_STATE: "display",
};

export interface News {
  name: string;
  payload: unknown;
  to?: Audience;
  location: number;
  device: number;
  /** The device that has caused it isn't told. */
  skipsSender?: boolean;
}

export function openEvents(
  server: HttpServer,
  office: Office,
  write: (payload: unknown) => unknown,
  isCut: (request: IncomingMessage) => boolean,
  habits: Habits,
  isCompact: boolean,
  note: (what: string) => void,
) {
  const retell = makeTeller(habits);
  const io = new Server(server, {
    cors: { origin: true },
    allowRequest: (request, decide) => decide(null, !isCut(request)),
    maxHttpBufferSize: MAX_BODY,
    perMessageDeflate: isCompact && { threshold: MIN_COMPRESSED },
    destroyUpgradeTimeout: 5000, // a page waits so long for a printer that is off
  });

  // A client that has gone while it polled would keep a closing back office alive for half a minute.
  io.engine.on("connection", ({ transport }) => Object.assign(transport, { closeTimeout: 500 }));

  const isInUse = (device: Device | null | undefined) => Number(device?.STATUS) === 1;

  /** A device may have been removed since it connected. */
  function dismissRemoved() {
    for (const socket of io.sockets.sockets.values()) {
      const { device } = socket.data;
      if (device && !isInUse(office.devices.get(device))) socket.disconnect(true);
    }
  }

  io.on("connection", (socket) => {
    /** Anybody can send anything. */
    const on = (event: string, hear: (payload: Record<string, unknown>) => void) =>
      socket.on(event, (payload) => hear(payload ?? {}));
    on("device", ({ LOCATION, TOKEN }) => {
      const device = office.devices.find(({ UNIQUE_ID }) => UNIQUE_ID === TOKEN);
      if (!device || device.LOCATION_ID !== LOCATION || !isInUse(device)) return socket.disconnect(true);
      socket.data.device = device.ID;
      socket.join(`location ${LOCATION}`);
    });
    on("join-device-room", ({ DEVICE_ID }) => {
      if (DEVICE_ID && DEVICE_ID === socket.data.device) socket.join(`device ${DEVICE_ID}`);
    });
    on("display", (pairing) => {
      const display = findPaired(office, pairing);
      if (display) socket.join(`display ${display.ID}`);
      else socket.disconnect(true);
    });
  });

  function tell({ name, payload, to = listeners[name] ?? "location", location, device, skipsSender }: News): void {
    dismissRemoved();
    const flaws = findEventFaults(name, payload);
    if (flaws.length) note(`the event ${name}: ${flaws.join(", ")}`);
    if (to !== "display") {
      const room = io.to(`${to} ${to === "location" ? location : device}`);
      return void (skipsSender ? room.except(`device ${device}`) : room).emit(name, write(payload));
    }
    // Looked up each time: a display may have been switched off, or given another host, since it connected.
    for (const { ID } of office.displays.filter(({ DEVICE_ID, ENABLED }) => ENABLED && DEVICE_ID === device)) {
      io.to(`display ${ID}`).emit(name, write(payload));
    }
  }

  return {
    tell: (news: News) => retell(news).forEach(tell),
    /** Cuts every connection: as a bad line would, or with a goodbye, as a server that sends its devices away. */
    drop(withGoodbye = false) {
      for (const socket of io.sockets.sockets.values()) withGoodbye ? socket.disconnect(true) : socket.conn.close();
    },
    /** Ends the connections of those who have no internet any more. */
    dropCut() {
      for (const socket of io.sockets.sockets.values()) if (isCut(socket.request)) socket.conn.close();
    },
    /** How many devices have said who they are: only those are told anything. */
    connected: () => [...io.sockets.sockets.values()].filter(({ rooms }) => rooms.size > 1).length,
    close: () => io.close(),
  };
}

// A companion app with a card reader of its own. Like a real one it connects to its register by itself, confirms every
// packet, and learns of a payment only through that link.
import { randomUUID } from "node:crypto";
import { connect, type Socket } from "node:net";
import type { Demo } from "../server";
import { followRegister } from "./otherReaders";

interface Packet {
  key: string;
  /** Of "route" the register's step, of "collect" the payment, of "refresh" what the register is doing. */
  value?: (string & { id?: never; payment?: never }) | { id?: string; payment?: string } | null;
  unique?: string;
}

const links = new WeakMap<Demo, { socket: Socket; device: number }>();

export function isCompanionOf(demo: Demo, device: number): boolean {
  const link = links.get(demo);
  return link?.device === device && link.socket.writable;
}

/** To the register that listens in a browser on this machine. */
export function connectCompanion(demo: Demo, device: number): void {
  if (!demo.companionPort) return;
  links.get(demo)?.socket.destroy();
  const socket = connect(demo.companionPort, "127.0.0.1").setEncoding("utf8").unref();
  links.set(demo, { socket, device });
  let text = "";
  socket.on("error", () => {});
  socket.on("data", (piece) => {
    const frames = (text + piece).split("___EOM___");
    text = frames.pop() ?? "";
    try {
      for (const frame of frames) take(JSON.parse(frame.slice(frame.indexOf("{"))));
    } catch {
      socket.destroy(); // that is no register
    }
  });
  sendToRegister(demo, "refresh");

  function take({ key, value, unique }: Packet) {
    if (unique) socket.write(JSON.stringify({ key: "confirm", value: unique }));
    const { office } = demo;
    if (key === "route" && value !== "checkout") followRegister(office, device, value);
    if (key === "collect") followRegister(office, device, "card", value);
    if (key === "refresh") followRegister(office, device, "card", { id: value?.payment });
  }
}

export const sendToRegister = (demo: Demo, key: string, value?: unknown) =>
  void links.get(demo)?.socket.write(JSON.stringify({ key, value, unique: `packet_${randomUUID()}` }));

// The network printers on the counter and in the kitchen. Each listens on a real TCP port of its own, and keeps the
// paper that comes out of it.
import { createServer, type Server, type Socket } from "node:net";
import type { Office } from "../office/office";
import { makeLabels } from "./labels";
import { makePaper } from "./paper";

/** Made up: whoever prints to one of them is led to the port on which that printer really listens. */
export const printerAddresses = {
  counter: "192.168.50.21",
  bar: "192.168.50.22",
  kitchen: "192.168.50.31",
  patio: "192.168.50.23",
};

export const printerStates = {
  online: "Prints",
  slow: "Prints slowly",
  exclusive: "Refuses a second connection",
  refusing: "Is switched off",
  stuck: "Stops reading",
  dying: "Breaks down while it prints",
} as const;
export type PrinterState = keyof typeof printerStates;

const MAX_SLIPS = 40;
/** A slow printer takes this many bytes, then rests. */
const SIP = 64;
const REST = 100;

/** No register knows the last three at first. */
export const makePrinters = (office: Office) => [
  new Printer("Front Counter", printerAddresses.counter, office),
  new Printer("Bar", printerAddresses.bar, office),
  new Printer("Kitchen", printerAddresses.kitchen, office),
  new Printer("Patio", printerAddresses.patio, office),
  new Printer("Cup Labels", "192.168.50.41", office, { modelName: "QL-820NWB", serialNumber: "EX-0041" }),
  new Printer("Stock Labels", "192.168.50.42", office, { modelName: "QL-1110NWB", serialNumber: "EX-0042" }),
];

export class Printer {
  state: PrinterState = "online";
  port = 0;
  private server: Server | null = null;
  private readonly sockets = new Set<Socket>();

  constructor(
    readonly name: string,
    readonly address: string,
    private readonly office: Office,
    /** Of a label printer: what it tells of itself on the network. */
    readonly labeler?: { modelName: string; serialNumber: string },
  ) {}

  /** Where to reach it now. While it is off, its port can be somebody else's; at this one nobody ever answers. */
  get livePort() {
    return this.server ? this.port : 1;
  }

  /** Whether somebody is printing. */
  get isBusy() {
    return this.sockets.size > 0;
  }

  /** The paper, the newest first. */
  get slips() {
    return this.office.slips.filter(({ PRINTER }) => PRINTER === this.address).reverse();
  }

  async setState(state: PrinterState) {
    if (this.state === "stuck") await this.close(); // switched off and on: what it held is gone
    this.state = state;
    if (state === "refusing") await this.close();
    else if (!this.server) await this.open();
  }

  open() {
    const server = createServer({ allowHalfOpen: true }, (socket) => this.serve(socket));
    this.server = server;
    server.once("error", () => server.listen(0, "127.0.0.1")); // somebody has taken its port meanwhile
    return new Promise<void>((resolve) =>
      server.listen(this.port, "127.0.0.1", () => {
        const address = server.address();
        if (address && typeof address === "object") this.port = address.port;
        resolve();
      }),
    );
  }

  close() {
    const { server } = this;
    this.server = null;
    for (const socket of this.sockets) socket.destroy();
    return new Promise<void>((resolve) => (server ? server.close(() => resolve()) : resolve()));
  }

  private serve(socket: Socket) {
    if (this.state === "exclusive" && this.isBusy) return socket.resetAndDestroy();
    this.sockets.add(socket);
    const paper = (this.labeler ? makeLabels : makePaper)((strip) => this.keep(strip));
    let taken = 0;
    let done = 0;
    socket.on("data", (bytes) => {
      taken += bytes.length;
      if (this.state === "dying" && taken > SIP) {
        paper.write(bytes.subarray(0, SIP));
        return socket.resetAndDestroy();
      }
      paper.write(bytes);
      if (this.state !== "slow") return;
      const rest = Math.min(bytes.length / SIP, 30) * REST; // the rows of a picture go faster
      done = Date.now() + rest;
      socket.pause();
      setTimeout(() => socket.resume(), rest);
    });
    if (this.state === "stuck") socket.pause();
    else socket.on("end", () => setTimeout(() => socket.end(), done - Date.now()));
    socket.on("error", () => {});
    socket.on("close", () => {
      this.sockets.delete(socket);
      paper.end();
    });
  }

  private keep(strip: Parameters<Parameters<typeof makePaper>[0]>[0]) {
    const { db, slips } = this.office;
    db.change(() => {
      slips.put({ ID: db.next("slip"), PRINTER: this.address, DATE_CREATED: Date.now(), ...strip });
      for (const { ID } of this.slips.slice(MAX_SLIPS)) slips.remove(ID);
    });
  }
}

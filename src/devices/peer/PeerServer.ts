import { logConsole } from "@/backoffice/log";
import type { TcpClient } from "@/platform/contracts";
import { listenTcp } from "@/platform/tcp";
import { gradeLink, READER_DISCONNECTED } from "@/records/readers";
import { getPeerServer, getStore, type PeerServer as PeerLink, setRunning } from "@/running";
import { updateConnection } from "@/store/slices/connection";
import { randomString } from "@/values/ids";
import { ignore } from "@/values/ignore";
import { framePacket, readPackets } from "./peerPackets";

/** What is done with the packets of one key. */
interface PeerListener {
  key: string;
  dispatch: (value: unknown) => void;
}

interface Options {
  port: number;
  listeners: PeerListener[];
}

/** Listens for the companion from now on. The app has one server at most: a second call gives the first one back. */
export function createPeerServer(options: Options): PeerLink {
  const server = getPeerServer() ?? new PeerServer(options);
  setSocketServer(server);
  return server;
}

export const setSocketServer = (peerServer: PeerLink): void => setRunning({ peerServer });

export const setupPeerListener = (key: string, dispatch: PeerListener["dispatch"]): PeerListener => ({ key, dispatch });

const PING_PERIOD = 15_000;
const RESEND_PERIOD = 5000;
const MAX_RESENDS = 2;

/**
 * The register's end of the link to a companion: an app on a customer-facing device with a card reader of its own, which
 * connects by itself. Whoever gets a packet confirms it.
 */
class PeerServer implements PeerLink {
  /** The one that connected last; it may have gone since. */
  private client: TcpClient | null = null;
  private clients: TcpClient[] = [];
  private hasClosed = false;
  /** What the confirmation of a packet starts, by the packet's `unique`. */
  private readonly unconfirmed = new Map<unknown, () => void>();
  private subscribers: (PeerListener & { id: string })[] = [];
  /** The last packets that were handled, as they came. */
  private known: string[] = [];
  /** How long the last pings took, in milliseconds. */
  private pings: number[] = [];

  private readonly pinging = setInterval(() => this.ping(), PING_PERIOD);
  private readonly stopListening: () => void;

  constructor(private readonly options: Options) {
    const takeIn = (client: TcpClient) => {
      this.client = client;
      this.clients.push(client);
      this.dropClosed();
      return readPackets(this.receive);
    };
    this.stopListening = listenTcp(options.port, takeIn, (failure) => logConsole("Peer link", failure));
  }

  close(): void {
    clearInterval(this.pinging);
    this.stopListening();
  }

  /** Whether a companion's connection has ever ended, also when another one has come since. */
  isClosed(): boolean {
    this.dropClosed();
    return this.hasClosed;
  }

  private dropClosed(): void {
    const open = this.clients.filter(({ isOpen }) => isOpen);
    this.hasClosed ||= open.length < this.clients.length;
    this.clients = open;
  }

  on(key: string, dispatch: PeerListener["dispatch"]): string {
    const id = randomString(24);
    this.subscribers = [...this.subscribers, { id, key, dispatch }];
    return id;
  }

  off(_key: string, id: string): void {
    this.subscribers = this.subscribers.filter((subscriber) => subscriber.id !== id);
  }

  /** Fails with "TIMEOUT" when nobody has confirmed the packet after 15 seconds. */
  write(key: string, value?: unknown): Promise<number | undefined> {
    const { client } = this;
    if (!client) return Promise.resolve(undefined);
    const epoch = Date.now();
    const packet = { unique: `packet_${randomString(24)}`, key, value, epoch };
    // Not to one that connects meanwhile: it asks for the present state, which an older packet must not replace.
    const send = () => client.isOpen && client.write(framePacket(packet));
    const confirmed = new Promise<number>((resolve, reject) => {
      let resends = 0;
      const end = () => {
        clearInterval(resending);
        this.unconfirmed.delete(packet.unique);
      };
      const resending = setInterval(() => {
        if (resends++ < MAX_RESENDS) return send();
        end();
        reject("TIMEOUT");
      }, RESEND_PERIOD);
      this.unconfirmed.set(packet.unique, () => {
        end();
        resolve(Date.now() - epoch);
      });
    });
    send();
    confirmed.catch(ignore); // most writers don't wait
    return confirmed;
  }

  private readonly receive = (text: string): void => {
    try {
      const packet = JSON.parse(text);
      if (packet.key === "confirm") this.settle(packet.value);
      else this.handle(packet, text);
    } catch (failure) {
      logConsole("COULD NOT PARSE PACKET", failure);
    }
  };

  private settle(unique: unknown): void {
    const settle = this.unconfirmed.get(unique);
    if (settle) settle();
    else logConsole("Nobody waits for this confirmation", unique);
  }

  /** A packet that failed isn't confirmed. One that comes again must not take a second tip or donation. */
  private handle({ key, value, unique }: { key: string; value: unknown; unique?: string }, text: string): void {
    if (!unique || !this.known.includes(text)) {
      for (const listener of [...this.subscribers, ...this.options.listeners]) {
        if (listener.key === key) listener.dispatch(value);
      }
      this.known = [text, ...this.known].slice(0, 20);
    }
    if (this.client?.isOpen) this.client.write(framePacket({ key: "confirm", value: unique }));
  }

  private async ping(): Promise<void> {
    const { dispatch } = getStore()!;
    try {
      const time = await this.write("ping", this.pings.at(-1) ?? 0);
      if (time === undefined) return void dispatch(updateConnection({ readerStatus: READER_DISCONNECTED, ping: "" }));
      this.pings.push(time);
      const average = this.pings.reduce((sum, each) => sum + each, 0) / this.pings.length;
      this.pings = this.pings.slice(-10);
      const ping = `${time} MS (${average.toFixed(2)} AVG)`;
      dispatch(updateConnection({ readerStatus: gradeLink(time, { good: 150, decent: 400, slow: 800 }), ping }));
    } catch {} // no answer: the readings stay
  }
}

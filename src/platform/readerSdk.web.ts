import type { BluetoothReader, ReaderEvents, ReaderSdk } from "./contracts";

/** The page's own server says which readers lie on the counter, and are switched on. */
const findReaders = async (): Promise<BluetoothReader[]> => (await fetch("/bluetooth")).json();

type Listener = { [Event in keyof ReaderEvents]: [Event, (detail: ReaderEvents[Event]) => void] }[keyof ReaderEvents];
let listeners: Listener[] = [];

function tell<Event extends keyof ReaderEvents>(event: Event, detail: ReaderEvents[Event]) {
  for (const [heard, handler] of listeners) if (heard === event) (handler as (what: typeof detail) => void)(detail);
}

/** Looks after the reader that is connected. */
let watch: ReturnType<typeof setInterval> | undefined;

const sdk: ReaderSdk = {
  askPermission: async () => true,
  initialize: async () => {},
  addListener(event, handler) {
    const listener = [event, handler] as Listener;
    listeners = [...listeners, listener];
    return () => {
      listeners = listeners.filter((other) => other !== listener);
    };
  },
  discoverReaders: async () => tell("didUpdateDiscoveredReaders", await findReaders()),
  cancelDiscovering: async () => ({}),
  async connectBluetoothReader(reader) {
    clearInterval(watch);
    watch = setInterval(async () => {
      if (!listeners.length) return clearInterval(watch);
      const found = await findReaders().catch(() => [reader]); // nobody can tell
      if (!found.some(({ serialNumber }) => serialNumber === reader.serialNumber)) sdk.disconnectReader();
    }, 2000);
    tell("didChangeConnectionStatus", "connected");
    return { reader };
  },
  async disconnectReader() {
    clearInterval(watch);
    tell("didChangeConnectionStatus", "notConnected");
  },
  installAvailableUpdate: async () => {},
};

export const useReaderSdk = () => sdk;

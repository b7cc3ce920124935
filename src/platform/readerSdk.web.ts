/*
 * Drives a card reader from a browser by sending requests to the page's own server under
 * `/bluetooth`. Connecting stores the serial number in `connected`, which then goes along with
 * what `askReader` sends. A payment is retrieved, collected and confirmed in that order, and
 * `collecting` marks the one that waits for a card. What happens in between reaches the app as
 * events, which `tell` hands to the handlers in `listeners`.
 */
import { asyncTimeout } from "@/values/wait";
import type { BluetoothReader, ReaderEvents, ReaderResult, ReaderSdk } from "./contracts";

/** The page's own server says which readers lie on the counter, and are switched on. */
const findReaders = async (): Promise<(BluetoothReader & { needsUpdate?: boolean })[]> =>
  (await fetch("/bluetooth")).json();

/**
 * A union of pairs, one for each event, so that a handler stays tied to the detail of its own
 * event.
 */
type Listener = { [Event in keyof ReaderEvents]: [Event, (detail: ReaderEvents[Event]) => void] }[keyof ReaderEvents];
let listeners: Listener[] = [];

function tell<Event extends keyof ReaderEvents>(event: Event, detail: ReaderEvents[Event]) {
  for (const [heard, handler] of listeners) if (heard === event) (handler as (what: typeof detail) => void)(detail);
}

/** Looks after the reader that is connected. */
let watch: ReturnType<typeof setInterval> | undefined;

/** The serial number of the reader that is connected, and the payment that it waits with for a card. */
let connected: string | undefined;
let collecting: object | null = null;

/** Speaks to that reader. While it has no answer yet, it may have something to say. */
async function askReader(what: string, payment?: object): Promise<ReaderResult & { message?: string }> {
  // While no reader is connected, `serial` is undefined and `JSON.stringify` leaves it out.
  const body = JSON.stringify({ serial: connected, ...payment });
  return (await fetch(`/bluetooth/${what}`, { method: "POST", body })).json();
}

async function collect(payment: object): Promise<ReaderResult> {
  let answer = await askReader("collect", payment);
  let said: string | undefined;
  // Payments are compared as objects, not by content. Cancelling sets `collecting` to null, which
  // ends the loop at its next check, after the pause and request under way.
  while (collecting === payment && !answer.error && !answer.paymentIntent) {
    await asyncTimeout(250);
    answer = await askReader("look", payment);
    // A message is told once while it stays the same. An answer without one resets `said`, so the
    // same message can be told again later.
    if (answer.message && answer.message !== said) tell("didRequestReaderDisplayMessage", answer.message);
    said = answer.message;
  }
  // An answer that arrives after cancelling is dropped, even if it holds a payment.
  return collecting === payment ? answer : { error: { code: "CANCELED", message: "The payment was cancelled." } };
}

/** As a real one: a reader installs the update that it needs before it connects, and only with half a battery. */
async function prepare({ serialNumber = "" }: BluetoothReader) {
  const reader = (await findReaders()).find((other) => other.serialNumber === serialNumber);
  if (!reader) return { code: "BluetoothConnectTimedOut" };
  if (!reader.needsUpdate) return null;
  // A reader that reports no battery level counts as empty.
  if ((reader.batteryLevel ?? 0) < 0.5) return { code: "ReaderSoftwareUpdateFailedBatteryLow" };
  // Twenty steps of 150 ms take about three seconds and report 0 to 0.95. The end has an event of
  // its own.
  for (let step = 0; step < 20; step++) {
    tell("didReportReaderSoftwareUpdateProgress", step / 20);
    await asyncTimeout(150);
  }
  tell("didFinishInstallingUpdate", undefined);
  await fetch("/bluetooth/updated", { method: "POST", body: new URLSearchParams({ serial: serialNumber }) });
  return null;
}

const sdk: ReaderSdk = {
  askPermission: async () => true,
  isAllowed: async () => true,
  initialize: async () => {},
  addListener(event, handler) {
    const listener = [event, handler] as Listener;
    // The list is replaced, not changed, so a handler that unsubscribes while `tell` runs doesn't
    // disturb that loop.
    listeners = [...listeners, listener];
    return () => {
      listeners = listeners.filter((other) => other !== listener);
    };
  },
  discoverReaders: async () => tell("didUpdateDiscoveredReaders", await findReaders()),
  cancelDiscovering: async () => ({}),
  async connectBluetoothReader(reader) {
    if (connected) return { error: { code: "AlreadyConnectedToReader" } };
    const error = await prepare(reader);
    if (error) return { error };
    clearInterval(watch);
    watch = setInterval(async () => {
      if (!listeners.length) return clearInterval(watch);
      // A failed request counts as if the reader were still there, so a short loss of connection
      // doesn't disconnect it.
      const found = await findReaders().catch(() => [reader]); // nobody can tell
      if (!found.some(({ serialNumber }) => serialNumber === reader.serialNumber)) sdk.disconnectReader();
    }, 2000);
    // Set before the event, so that a handler which speaks to the reader at once already sends its
    // serial number.
    connected = reader.serialNumber;
    tell("didChangeConnectionStatus", "connected");
    return { reader };
  },
  async disconnectReader() {
    clearInterval(watch);
    connected = undefined;
    tell("didChangeConnectionStatus", "notConnected");
  },
  installAvailableUpdate: async () => {},
  retrievePaymentIntent: async (secret) => ({ paymentIntent: { secret } }),
  async collectPaymentMethod(payment) {
    if (collecting) return { error: { code: "READER_BUSY", message: "The reader is busy with another payment." } };
    collecting = payment;
    return collect(payment).finally(() => {
      // After a cancellation another payment may already be collecting, and its mark must stay.
      if (collecting === payment) collecting = null;
    });
  },
  cancelCollectPaymentMethod() {
    // Read before it is cleared, because the request still has to name the payment.
    const payment = collecting ?? undefined;
    collecting = null;
    return askReader("cancel", payment);
  },
  confirmPaymentIntent: (payment) => askReader("confirm", payment),
};

export const useReaderSdk = () => sdk;

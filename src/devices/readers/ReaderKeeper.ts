import { LOG_SEVERITY, logBreadcrumb, logException } from "@/backoffice/log";
import { fetchReaders } from "@/backoffice/readers";
import { systemAlert } from "@/platform/alert";
import type { BluetoothReader, ReaderEvents, ReaderSdk } from "@/platform/contracts";
import type { CardReader } from "@/records/readers";
import { getStore } from "@/running";
import { updateReader, updateReaderBattery, updateUpdatePercent } from "@/store/slices/hardware";
import { ignore } from "@/values/ignore";
import { asyncTimeout } from "@/values/wait";

/** What the SDK gets to start, and then to tell of a reader that it still holds. */
const SETTLING = 2500;
/** Until it is made to look again, and until the back office is asked again. */
const PAUSE = 5000;
const RETRY = 30_000;

const permissions = [
  ["location", "Location"],
  ["connect", "Bluetooth"],
  ["scan", "Bluetooth"],
] as const;

/** Connects the device to its Bluetooth card reader whenever that is in reach, and keeps the store told of it. */
export class ReaderKeeper {
  private readonly subscriptions: (() => void)[] = [];
  private status = "notConnected";
  private isOver = false;
  /** Those of this device's readers. */
  private serialNumbers: string[] = [];

  constructor(
    private readonly sdk: ReaderSdk,
    private readonly entry?: "kiosk",
  ) {}

  async start(): Promise<void> {
    await this.askPermissions();
    if (this.isOver) return;
    this.sdk.initialize().catch(ignore);
    await asyncTimeout(SETTLING);
    if (this.isOver) return;
    this.follow();
    await asyncTimeout(SETTLING);
    await this.loadSerialNumbers();
    if (this.isOver) return;
    this.followRecords();
    if (!this.isResting) this.sdk.disconnectReader().catch(ignore); // it may be one that served before
    await this.search();
  }

  end(): void {
    this.isOver = true;
    for (const unsubscribe of this.subscriptions) unsubscribe();
    // Nobody hears how it goes on: an update that ends now would bar card payments for ever.
    const { dispatch } = getStore()!;
    dispatch(updateReader(false));
    dispatch(updateUpdatePercent(null));
  }

  /** Ends once all are given: one that was refused may be in the system's settings, and nobody tells. */
  private async askPermissions(): Promise<void> {
    try {
      for (const [permission, name] of permissions) {
        const message = "We need location access to take payments ";
        if (await this.sdk.askPermission(permission, `${name} Access`, message)) continue;
        const where = name.toLowerCase();
        if (!this.isOver) systemAlert(`${name} Permission Required`, `Please enable ${where} services in settings`);
        while (!this.isOver && !(await this.sdk.isAllowed(permission))) await asyncTimeout(PAUSE);
        if (this.isOver) return;
      }
    } catch (failure) {
      logException("READER_PERMISSION_FAILURE", failure, LOG_SEVERITY.warning);
    }
  }

  private on<Event extends keyof ReaderEvents>(event: Event, handler: (detail: ReaderEvents[Event]) => void) {
    this.subscriptions.push(this.sdk.addListener(event, handler));
  }

  private follow() {
    const { dispatch } = getStore()!;
    this.on("didChangeConnectionStatus", (status) => {
      this.status = status;
      dispatch(updateReader(status === "connected"));
    });
    this.on("didUpdateBatteryLevel", (battery) => dispatch(updateReaderBattery(battery?.batteryLevel ?? null)));
    this.on("didReportReaderSoftwareUpdateProgress", (progress) => dispatch(updateUpdatePercent(progress)));
    this.on("didFinishInstallingUpdate", () => dispatch(updateUpdatePercent(null)));
    for (const event of ["didDisconnect", "didStartReaderReconnect", "didSucceedReaderReconnect"] as const) {
      this.on(event, (detail) => logBreadcrumb(event, detail));
    }
  }

  private get place() {
    const { kiosk, shop } = getStore()!.getState();
    return this.entry === "kiosk" ? kiosk : shop;
  }

  /** While somebody pairs a reader, the SDK is theirs. */
  private get isResting() {
    return getStore()!.getState().hardware.isPairing;
  }

  private ownOf(readers: CardReader[]): string[] {
    const isOwn = ({ TYPE, TARGET_DEVICE_ID, DATE_ARCHIVED }: CardReader) =>
      TYPE === "BLUETOOTH" && TARGET_DEVICE_ID === this.place.device?.ID && DATE_ARCHIVED === null;
    return readers.filter(isOwn).map(({ SERIAL_NUMBER }) => SERIAL_NUMBER);
  }

  /** A tablet that starts before its router does gets them, too. */
  private async loadSerialNumbers(): Promise<void> {
    try {
      this.serialNumbers = this.ownOf(await fetchReaders());
    } catch {
      await asyncTimeout(RETRY);
      if (!this.isOver) await this.loadSerialNumbers();
    }
  }

  /** Learns of a reader that is paired, and lets go of one that is removed or given to another device. */
  private followRecords() {
    const { getState, subscribe } = getStore()!;
    let known = getState().hardware.readers;
    const compare = () => {
      const { readers } = getState().hardware;
      const changed = readers === known ? [] : readers.filter((reader) => !known.includes(reader));
      known = readers;
      if (changed.length === 0) return;
      const own = this.ownOf(readers);
      const isGone = (serial: string) => !own.includes(serial) && changed.some((one) => one.SERIAL_NUMBER === serial);
      const hasLostOne = this.serialNumbers.some(isGone);
      this.serialNumbers = [...new Set([...this.serialNumbers.filter((serial) => !isGone(serial)), ...own])];
      if (hasLostOne && !this.isResting) this.sdk.disconnectReader().catch(ignore);
    };
    this.subscriptions.push(subscribe(compare));
  }

  private async search() {
    this.on("didUpdateDiscoveredReaders", (found) => {
      const own = found.filter(({ serialNumber = "" }) => this.serialNumbers.includes(serialNumber));
      if (!this.isResting) this.connect(own).catch(ignore);
    });
    const stop = () =>
      this.sdk.cancelDiscovering().then(
        ({ error }) => error && logBreadcrumb("cancelDiscovering", error),
        () => {},
      );
    if (!this.isResting) await stop();
    this.subscriptions.push(stop);
    // The SDK stops looking once a reader is connected: one that is switched off over night is found in the morning.
    while (!this.isOver) {
      if (this.status === "notConnected" && this.serialNumbers.length > 0 && !this.isResting)
        await this.look().catch(ignore);
      await asyncTimeout(PAUSE);
    }
  }

  private async look() {
    await this.sdk.initialize(); // at the start the back office may have been out of reach
    await this.sdk.discoverReaders();
  }

  private async connect(readers: BluetoothReader[]) {
    for (const reader of readers) {
      const location = this.place.location?.STRIPE_LOCATION_ID ?? "";
      const connection = await this.sdk.connectBluetoothReader(reader, location);
      if (connection.error) continue; // the next report brings it again
      getStore()!.dispatch(updateReaderBattery(connection.reader?.batteryLevel ?? null));
      await this.sdk.installAvailableUpdate();
    }
  }
}

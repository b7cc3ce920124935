// What the app asks of the device it runs on. Each service here has a tablet side (`.native.ts`) and a browser side
// (`.web.ts`) that loads in plain Node, too.
import type { ReactElement, Ref } from "react";
import type { View } from "react-native";

/** Shows an alert. Without buttons it has an "OK". */
export type SystemAlert = (
  title: string,
  message?: string,
  buttons?: AlertButton[],
  /** Left without a choice: by the back button, Escape or a tap outside. */
  onDismiss?: () => void,
) => void;

export interface AlertButton {
  text: string;
  style?: "default" | "cancel" | "destructive";
  onPress?: () => void;
}

/** Lets other devices on the local network find this one under a name and a port. A browser can't do it. */
export type PublishService = (name: string, port: number) => void;
export type UnpublishService = (name: string) => void;

/** Texts by name. A write replaces the whole text or, when it fails or is cut short, leaves the one before. */
export interface KeyValueStore {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

/** For large texts. */
export interface FileStorage extends KeyValueStore {
  /**
   * A power failure takes what the system has only in its memory yet. With `isForced` the text is on the disk when this
   * resolves; an iPad can't be asked for that.
   */
  set(key: string, value: string, isForced?: boolean): Promise<void>;
}

/** Encrypts texts under a key that this installation of the app keeps to itself: nobody else can read them. */
export interface Seal {
  close(text: string): Promise<string>;
  open(sealed: string): Promise<string>;
}

export interface Dimensions {
  width: number;
  height: number;
}

/** The size and the look that the system gives the app. Each subscription returns its end. */
export interface AppWindow {
  size(): { window: Dimensions; screen: Dimensions };
  isDark(): boolean;
  onResize(listener: (size: { window: Dimensions; screen: Dimensions }) => void): () => void;
  onAppearance(listener: (isDark: boolean) => void): () => void;
  /** Keeps the light look, whatever the system is set to. */
  forceLight(): void;
}

export type AppStateName = "active" | "inactive" | "background";

/** Whether the app is in the foreground ("active"). */
export interface AppState {
  current(): AppStateName;
  onChange(listener: (state: AppStateName) => void): () => void;
}

export interface DeviceInformation {
  os: "android" | "ios" | "web";
  /** What its owner called the device. */
  name: string;
  /** Maker, model, system and its version. */
  description: string;
  /** The address of the server that the app's page came from, without a "/" at the end. Null on tablets. */
  servedFrom: string | null;
}

export type Severity = "fatal" | "error" | "warning" | "info";

/** A step that the app took before something went wrong. */
export interface Breadcrumb {
  message: string;
  data?: Record<string, unknown> | null;
}

/** The service that collects failures. Credentials and card data are removed from all that leaves the device. */
export interface ErrorReports {
  start(options: {
    /** The service's address of this project; without one, tablets send nothing. */
    project: string | null;
    release: string;
    environment: string;
    distribution: string;
    /** How many levels of attached records are sent. */
    depth: number;
  }): void;
  /** Sent with every later report. */
  setTags(tags: Record<string, string>): void;
  addBreadcrumb(step: Breadcrumb): void;
  sendException(
    error: Error,
    details: { level: Severity; extra?: Record<string, unknown> | null; breadcrumbs?: Breadcrumb[] },
  ): void;
  /** The same, for a user who waits: rejects unless the service has taken the report. */
  deliverException(...report: Parameters<ErrorReports["sendException"]>): Promise<void>;
  sendMessage(text: string): void;
}

/** The sounds in `assets/sounds`. */
export type SoundName =
  "note1" | "note2" | "beep_boop" | "ding" | "double_bing" | "lofi" | "marimba" | "ouch" | "phone" | "positive";

/** Starts the sound and doesn't wait for its end. A name without a file is silent. */
export type PlaySoundFile = (name: SoundName | (string & {})) => void;

/** Reads a picture that was taken or chosen on this device, as a part of a form to send. */
export type ReadPicture = (path: string, name: string, type: string) => Promise<Blob>;

/** Deletes a picture that was made for this app: nobody should find an employee's face on the tablet. */
export type DropPicture = (path: string) => void;
/** At the app's start: those that it ended over, or that were never sent. */
export type DropLeftPictures = () => void;

/** A picture that lies on this device, as `uploadImage` takes it. */
export interface LocalPicture {
  path: string;
}

/** Lets the user choose a photo of this device's library, in a browser a file. Null: none was chosen. */
export type ChoosePicture = () => Promise<LocalPicture | null>;

/**
 * Makes a JPEG of a picture that was just taken or chosen, no side of it longer than `longestSide` pixels, and deletes
 * that one. Fails for a file that is no picture.
 */
export type ScalePicture = (
  picture: LocalPicture,
  longestSide: number,
  /** `compress`: the quality, up to 1. `base64`: gives it as a text, too, and leaves no file. */
  options?: { compress?: number; base64?: boolean },
) => Promise<LocalPicture & { base64?: string }>;

export interface PhotoCameraProps {
  /** The camera on the side of the screen; else the one on the back. */
  front: boolean;
  /** "denied": the user has to allow it first. "absent": a browser has none to offer, and a file takes its place. */
  onStatus: (status: "ready" | "denied" | "absent") => void;
  /** Once it is ready: takes what it sees. The photo goes into no library. */
  ref: Ref<{ take(): Promise<LocalPicture> }>;
}

/** Opens a TCP connection to a device on the local network; fails when there is none after `timeout` milliseconds. */
export type ConnectTcp = (host: string, port: number, timeout: number) => Promise<TcpConnection>;

export interface TcpConnection {
  write(bytes: Uint8Array): void;
  /** Resolves when all that was written has left and the connection is closed; fails when it broke or stalled. */
  end(): Promise<void>;
}

/**
 * Takes in TCP connections from the local network. `onClient` gets each one, and gives back what takes its text, in
 * pieces as the network delivers them. The returned call ends the listening and all connections.
 */
export type ListenTcp = (
  port: number,
  onClient: (client: TcpClient) => (text: string) => void,
  onError: (failure: unknown) => void,
) => () => void;

export interface TcpClient {
  /** False for ever once the connection has ended. */
  readonly isOpen: boolean;
  write(text: string): void;
}

/**
 * Resolves once this is the only running app with the device's saved state: two would write over each other's sales.
 * While another one has it, `onTaken` gets the way to take over. `beforeLeaving` comes when that is done to this one.
 */
export type ClaimDevice = (options: {
  onTaken: (takeOver: () => void) => void;
  beforeLeaving: () => Promise<unknown>;
}) => Promise<void>;

/** The picture that covers the app while it starts. */
export interface LaunchScreen {
  hide(): void;
}

/** New versions of the app that come over the air, by the key of the channel that this device follows. */
export interface Updates {
  check(key: string | null): Promise<{ isMandatory: boolean } | null>;
  /** Resolves when the update lies on the device. The next restart brings it up. */
  download(key: string | null): Promise<void>;
  restart(): Promise<void>;
  /** Null while the app runs the version that it was installed with. */
  describe(): Promise<RunningUpdate | null>;
}

export interface RunningUpdate {
  /** The installed app that it was made for. */
  appVersion: string;
  /** Of the channel that it came by. */
  key: string | null;
  label: string;
}

export interface ScannerKeysProps {
  /** Gets each character of a scan; its closing Enter is a "\n". The same function at every redraw, please. */
  onKey: (character: string) => void;
}

export interface BarcodeCameraProps {
  /** The camera on the side of the screen; else the one on the back. */
  front: boolean;
  /** Reads QR codes, and nothing else; without it, every other kind. */
  qr?: boolean;
  /** Gets a code again and again while the camera sees it. */
  onCode: (code: string) => void;
  /** Draws, over the preview, why nothing can be scanned. */
  renderProblem: (text: string) => ReactElement;
}

export interface CardCameraProps extends Pick<BarcodeCameraProps, "renderProblem"> {
  /** Gets the lines of text that the camera sees, again and again. */
  onText: (texts: string[]) => void;
}

/** A picture of a record, drawn whole into a box. Screen readers pass over it: the record's name stands beside it. */
export interface PictureProps {
  uri: string;
  width: number | "100%";
  height: number;
  onLoad?: () => void;
  onError?: () => void;
}

/** A picture, row by row, with four bytes a pixel: red, green, blue, and how opaque it is. */
export interface Pixels extends Dimensions {
  data: Uint8Array | Uint8ClampedArray;
}

/** Makes pictures of views that are drawn, on the screen or beside it. */
export interface Snapshots {
  /** How many of a picture's pixels stand for one unit of the layout. */
  density(): number;
  take(view: View): Promise<Pixels>;
}

/** A label printer, as it makes itself known on the local network. */
export interface FoundLabelPrinter {
  ipAddress: string;
  modelName: string;
  /** "" where it doesn't tell. */
  serialNumber: string;
}

/** What else may be the reason where no printer is found. */
export type SearchAdvice = string | null;

/** Looks for label printers, and reports all that it has found, each time that they are more. Returns its end. */
export type FindLabelPrinters = (
  onFound: (printers: FoundLabelPrinter[]) => void,
  onError: (failure: unknown) => void,
) => () => void;

export interface CardProcessorProps {
  /** With which the card processor knows this app. */
  publishableKey: string;
  /** Gets leave to use the location's Bluetooth readers, each time that their SDK asks for it. */
  fetchToken: () => Promise<string>;
  children: ReactElement;
}

export interface BluetoothReader {
  serialNumber?: string;
  deviceType?: string;
  /** 0 to 1. */
  batteryLevel?: number;
}

/** What the card processor's SDK for Bluetooth readers tells by itself. */
export interface ReaderEvents {
  /** "connected" is the one that counts; "notConnected" while it does nothing. */
  didChangeConnectionStatus: string;
  /** Those in reach. */
  didUpdateDiscoveredReaders: BluetoothReader[];
  didUpdateBatteryLevel: Pick<BluetoothReader, "batteryLevel"> | undefined;
  /** 0 to 1. */
  didReportReaderSoftwareUpdateProgress: number;
  didFinishInstallingUpdate: unknown;
  didDisconnect: unknown;
  didStartReaderReconnect: unknown;
  didSucceedReaderReconnect: unknown;
  /** What the customer is to do, as a key of `READER_DISPLAY_MESSAGES`. */
  didRequestReaderDisplayMessage: string;
}

export interface ReaderError {
  message?: string;
  code?: string;
  /** The bank or the reader has refused the card: another one may pay. */
  isDecline?: boolean;
}

/** `paymentIntent` is the SDK's own record of a payment, good only for the next of its operations. */
export interface ReaderResult {
  paymentIntent?: object;
  error?: ReaderError;
}

/** That SDK. What it can't do it reports as an `error`; before it has started it fails. */
export interface ReaderSdk {
  /** Asks the user for what Android protects, and says why. True where nobody has to be asked. */
  askPermission(permission: "location" | "connect" | "scan", title: string, message: string): Promise<boolean>;
  /** Whether that is given by now. It asks nobody. */
  isAllowed(permission: "location" | "connect" | "scan"): Promise<boolean>;
  /** Starts it, unless it runs. */
  initialize(): Promise<unknown>;
  /** Returns the subscription's end. */
  addListener<Event extends keyof ReaderEvents>(
    event: Event,
    handler: (detail: ReaderEvents[Event]) => void,
  ): () => void;
  /** Reports the readers in reach until one is connected, or until it can't go on. */
  discoverReaders(): Promise<unknown>;
  cancelDiscovering(): Promise<{ error?: unknown }>;
  connectBluetoothReader(
    reader: BluetoothReader,
    locationId: string,
  ): Promise<{ reader?: BluetoothReader; error?: unknown }>;
  /** Lets go of the reader that is connected, if one is. */
  disconnectReader(): Promise<unknown>;
  installAvailableUpdate(): Promise<unknown>;
  retrievePaymentIntent(clientSecret: string): Promise<ReaderResult>;
  /** Resolves when a card has been read. Until then the reader takes no other payment. */
  collectPaymentMethod(paymentIntent: object, skipTipping: boolean): Promise<ReaderResult>;
  cancelCollectPaymentMethod(): Promise<unknown>;
  /** Asks the bank. */
  confirmPaymentIntent(paymentIntent: object): Promise<ReaderResult>;
}

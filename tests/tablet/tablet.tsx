// The whole app, with the tablet side of every platform service, and a hand to work it with.
import type * as Library from "@testing-library/react-native";
import { screens } from "@/app/screens";
import { exampleEmployees } from "@/records/examples";
import type { RootState } from "@/store/reducer";
import type { WithActions } from "@/store/setupReduxConnection";
import { allAnswered, counting } from "../allAnswered";

/** What `environment.js` hands in. The demo's own types need Node's, which the app must not see. */
declare const outside: {
  fetch: typeof fetch;
  loadDemo(file: string): Record<string, (...given: unknown[]) => unknown>;
  disk: Record<string, unknown>;
  ports: Map<string, number>;
  services: object[];
};

type Table<Item> = { list(): Item[]; get(id: number): Item | undefined; put(item: Item): Item };

export interface BackOffice {
  url: string;
  phone: string;
  lastCode(): string;
  office: Record<string, Table<Record<string, unknown>>>;
  printers: { address: string; port: number }[];
  labelPrinters: { address: string; port: number; slips: object[] }[];
  faults: { add(fault: object): () => void };
  reader(device: object): { action: { payment?: string } | null; tap(card: string): void };
  tell(event: string, payload: unknown): void;
  connectedSockets(): number;
  close(): Promise<void>;
}

/** A new tablet, and a back office of its own: a café with a past, since an empty list draws next to nothing. */
export async function unpack(): Promise<BackOffice> {
  const demo = (await outside.loadDemo("server").startDemo!()) as BackOffice;
  outside.loadDemo("seed/openCafe").openCafe!(demo.office);
  outside.disk = {};
  outside.ports = new Map([...demo.printers, ...demo.labelPrinters].map(({ address, port }) => [address, port]));
  outside.services = [
    { name: "Labels", addresses: ["fe80::1", demo.labelPrinters[0]!.address], txt: { usb_MDL: "QL-820NWB" } },
    { name: "Office", addresses: ["192.168.50.99"], txt: { usb_MDL: "Laser 100" } },
  ];
  Object.assign(process.env, { EXPO_PUBLIC_LOCAL_SERVER: `${demo.url}/`, EXPO_PUBLIC_LOCAL_TICKETS: `${demo.url}/` });
  return demo;
}

let library: typeof Library;
let sockets: jest.SpyInstance;
/** What ended on the app's error page. */
const crashes: unknown[] = [];
const timers = new Set<Parameters<typeof clearTimeout>[0]>();
for (const name of ["setTimeout", "setInterval"] as const) {
  const set = globalThis[name];
  const noting = (work: () => void, pause?: number, ...given: unknown[]) => {
    const timer = set(work, pause, ...given);
    timers.add(timer);
    return timer;
  };
  Object.assign(globalThis, { [name]: noting });
}

/** From nothing but what lies on the disk. */
export function switchOn(): void {
  jest.resetModules();
  library = require("@testing-library/react-native/pure");
  sockets = jest.spyOn(require("socket.io-client"), "io");
  const { App } = require("@/app/App");
  require("@/app/signedInScreens");
  require("@/backoffice/transport").PATIENCE.cash = 90_000; // a busy machine takes that long, and the sale would be queued
  const { prototype } = require("@/app/ErrorBoundary").ErrorBoundary;
  jest.spyOn(prototype, "componentDidCatch").mockImplementation((error) => crashes.push(error));
  Object.defineProperty(globalThis, "fetch", { value: counting(outside.fetch), configurable: true }); // Expo's is a stub
  library.render(<App />);
}

/** The app leaves the foreground, and gets the moment that the system gives it to save. */
export async function putAside(): Promise<void> {
  const { calls } = jest.mocked(require("react-native").AppState.addEventListener).mock;
  library.act(() => {
    for (const [event, listener] of calls) if (event === "change") listener("background");
  });
  await rest();
}

/** Whether the tablet's back button has put the app away. */
export function leavesByBackButton(): boolean {
  const { BackHandler, DeviceEventEmitter } = require("react-native");
  const leave = jest.spyOn(BackHandler, "exitApp").mockReturnValue(undefined);
  library.act(() => DeviceEventEmitter.emit("hardwareBackPress"));
  const { length } = leave.mock.calls;
  leave.mockRestore();
  return length > 0;
}

/** At once, as when the battery is empty. */
export function switchOff(): void {
  require("@/realtime/setupListeners").closeListeners();
  for (const { value } of sockets.mock.results) value.disconnect(); // a display never closes its own
  library.cleanup();
  for (const timer of timers) clearTimeout(timer);
  timers.clear();
}

/** Comes back as what these credentials make it: a customer display, or a self-order stand. */
export async function become(credentials: object): Promise<void> {
  const { updateAuthCredentials } = require("@/store/slices/auth");
  const { dispatch } = require("@/running").getStore();
  library.act(() => void dispatch(updateAuthCredentials({ display: null, secret: null, ...credentials })));
  await putAside();
  switchOff();
  switchOn();
}

export async function until<Found>(find: () => Found): Promise<Found> {
  const found = await library.waitFor(find, { timeout: 90_000, interval: 100, onTimeout: explain });
  check();
  return found;
}

/** In place of the whole tree of views: what crashed, or what can be read. */
function explain({ message }: Error) {
  const texts = library.screen
    .queryAllByText(/\S/)
    .map(({ children }) => children.filter((it) => typeof it === "string"));
  return new Error(`${message.split("\n")[0]}\n${crashes.splice(0).join() || texts.flat().join(" | ")}`);
}

type Name = string | RegExp;

export const see = (text: Name) => until(() => library.screen.getAllByText(text));

/** The button that lies on top, of those with this name. */
export async function tap(name: Name, role = "button"): Promise<void> {
  const button = await until(() => library.screen.getAllByRole(role, { name, disabled: false }).at(-1)!);
  library.fireEvent.press(button);
  await rest();
}

/** Leaves the dialog that lies on top. */
export async function tapBeside(): Promise<void> {
  library.fireEvent.press(library.screen.getAllByTestId("backdrop", { includeHiddenElements: true }).at(-1)!);
  await rest();
}

export async function type(label: Name, text: string): Promise<void> {
  const fields = () => library.screen.getAllByLabelText(label).filter(({ props }) => props.onChangeText);
  await until(() => expect(fields()).not.toEqual([]));
  library.fireEvent.changeText(fields().at(-1)!, text);
  await rest();
}

/** Until the back office has answered, and the dialogs that were closed have slid away: the next tap would hit them. */
async function rest(): Promise<void> {
  const { openSheets } = require("@/ui/dialogs/openSheets");
  await library.act(async () => {
    do await allAnswered();
    while (openSheets().some(({ isClosing }: { isClosing: boolean }) => isClosing));
  });
  check();
}

/** Through the side menu, where that offers the screen. */
export async function openScreen(name: string): Promise<void> {
  const navigation = require("@/running").getContentContainer();
  const entry = library.screen.queryByTestId(`menu ${name}`, { includeHiddenElements: true });
  if (entry) library.fireEvent.press(entry);
  else library.act(() => navigation.navigate("Main", { screen: name }));
  await until(() => expect(navigation.getRootState().routes[0].state).toMatchObject(inFront(name)));
  await rest();
}

/** The first record of the side list in front, if there is one. A dialog that it opens is left again. */
export async function openFirstRecord(): Promise<void> {
  const row = library.screen.queryAllByRole("button").find(({ props }) => props.accessibilityState?.selected === false);
  if (!row) return;
  library.fireEvent.press(row);
  await rest();
  if (library.screen.queryAllByTestId("backdrop", { includeHiddenElements: true }).length > 0) await tapBeside();
}

/** One of the store's actions, for what no tap leads to at once. */
export async function run(action: keyof WithActions["actions"], payload: unknown): Promise<void> {
  library.act(() => void store().dispatch(require("@/store/getActions").getActions()[action](payload)));
  await rest();
}

export const state = (): RootState => store().getState();

/** Every page of the settings, also those whose rows lie beyond what the menu draws. */
export async function openSettingsPages(): Promise<void> {
  await openScreen("Settings");
  const { data } = store().getState().settings;
  const unlisted = require("@/settings/menu").unlisted.map(([ID, name]: [number, string]) => ({ ID, name }));
  await run("updateSlice", { settings: { data: [...data, { title: "Not offered yet", data: unlisted }] } });
  for (const page of settingsPages()) await showSettingsPage(page);
  await run("updateSlice", { settings: { data, selected: null } });
}

export async function openSettings(name: string): Promise<void> {
  await openScreen("Settings");
  await showSettingsPage(settingsPages().find((page) => page.name === name)!);
}

const store = () => require("@/running").getStore();
const settingsPages = (): { ID: number; name: string }[] =>
  store()
    .getState()
    .settings.data.flatMap(({ data }: { data: unknown[] }) => data);

async function showSettingsPage({ ID }: { ID: number }) {
  await run("updateSlice", { settings: { selected: ID } });
  expect(library.screen.queryByText("Configure Settings")).toBeNull();
  await see("Settings");
}

/** Every report, also those whose rows lie beyond what the list draws. */
export async function openReports(): Promise<void> {
  await openScreen("Reports");
  await tap("Enter PIN");
  await type("Enter employee pin", exampleEmployees.manager.PIN);
  await tap("Submit");
  await see("Clear Current PIN");
  const { dispatch } = require("@/running").getStore();
  for (const { ID } of require("@/reports/catalogue").reports) {
    library.act(() => void dispatch(require("@/store/slices/reporting").updateReportingSelected(ID)));
    await see("Generate Report");
    check();
    expect(library.screen.queryByText("The report could not be loaded")).toBeNull();
  }
}

const inFront = (name: string) => ({ index: screens.findIndex((screen) => screen.name === name) });

export const unlock = () => type("Employee pin", exampleEmployees.manager.PIN);

export async function signIn(demo: BackOffice): Promise<void> {
  await tap("Login");
  await type("Phone number", demo.phone.slice(1));
  await tap("Send code");
  await until(() => expect(demo.lastCode()).toBeTruthy());
  await type("Code", demo.lastCode());
  await tap("Continue");
  await tap("New Device");
  await type("Device Name", "Tablet");
  await tap("Continue");
  await until(() => expect(demo.connectedSockets()).toBe(1));
  await until(() => expect(state().hardware.connected).toBe(true));
  await unlock();
  await see(/Employee:/);
}

/** Nothing has thrown, and no text stands outside a `Text`: a browser shows such a one, a tablet ends the app. */
function check() {
  type Drawn = string | null | { type: string; children: Drawn[] | null };
  const strays = (node: Drawn, parent: string): string[] => {
    if (typeof node === "string") return /Text/.test(parent) ? [] : [`"${node}" in a ${parent}`];
    return node?.children?.flatMap((child) => strays(child, node.type)) ?? [];
  };
  const children = [library.screen.toJSON()].flat() as Drawn[];
  expect(strays({ type: "root", children }, "")).toEqual([]);
  expect(crashes.splice(0)).toEqual([]);
}

// What only an iPad does.
import { exampleEmployees } from "@/records/examples";
import {
  type BackOffice,
  openScreen,
  openSettings,
  run,
  see,
  signIn,
  state,
  switchOff,
  switchOn,
  tap,
  tapBeside,
  type,
  unpack,
  until,
} from "./tablet";

declare const outside: { fetch: typeof fetch; services: object[] };

/** Each writes its picture into the app's cache, as the libraries do. */
const mockPictures = (name: string) => {
  const { File, Paths } = require("expo-file-system");
  // Each library counts for itself, as in "Camera-1.jpg" and "Camera-2.jpg". A second photo thus
  // never overwrites a first one that was left behind.
  let count = 0;
  return async () => {
    const file = new File(Paths.cache, `${name}-${++count}.jpg`);
    file.write("an employee's face");
    return { uri: file.uri };
  };
};
jest.mock("@/platform/photos", () => jest.requireActual("@/platform/photos"));
jest.mock("expo-camera", () => {
  const { useEffect, useImperativeHandle } = require("react");
  // Jest lifts `jest.mock` above the rest of the file and lets its factories use outer variables
  // only if their names begin with `mock`, so the helper has to keep that prefix.
  const takePictureAsync = mockPictures("Camera");
  const CameraView = ({ ref, onCameraReady }: { ref: never; onCameraReady: () => void }) => {
    // The camera says that it is ready once it is mounted, and gives its one method through the
    // ref. It draws nothing.
    useEffect(() => onCameraReady(), []);
    useImperativeHandle(ref, () => ({ takePictureAsync }));
    return null;
  };
  return { CameraView, Camera: { requestCameraPermissionsAsync: async () => ({ granted: true }) } };
});
jest.mock("expo-image-manipulator", () => {
  const picture = { width: 4000, height: 3000, release() {}, saveAsync: mockPictures("ImageManipulator") };
  const editor = { resize() {}, release() {}, renderAsync: async () => picture };
  return { SaveFormat: {}, ImageManipulator: { manipulate: () => editor } };
});

let demo: BackOffice;
/** Of an employee's photo. The first is refused. */
let uploads = 0;
beforeAll(async () => {
  demo = await unpack();
  // Node's requests take no file as Expo's do.
  const { fetch } = outside;
  const refused = { text: async () => '{"success": false, "error": "TOO_LARGE"}', headers: new Map() };
  const sent = { text: async () => '{"success": true, "data": {"url": "face.jpg"}}', headers: new Map() };
  // `uploads++` gives 0 for the first photo, which is refused, and 1 or more for later ones, which
  // are accepted. All other addresses go to the `fetch` taken above; reading it from `outside` in
  // here would make the function call itself.
  outside.fetch = (async (address: string, init: RequestInit) =>
    address.endsWith("team/timesheet/image") ? (uploads++ ? sent : refused) : fetch(address, init)) as never;
  Object.assign(globalThis, {
    FormData: class {
      /**
       * The parts are dropped, since the answers above do not depend on them.
       */
      append() {}
    },
  });
  switchOn();
  await signIn(demo);
}, 600_000);
afterAll(async () => {
  switchOff();
  await demo.close();
});

test("a printer that the system may hide from the app is told as such", async () => {
  const { EventEmitter } = require("node:events");
  require("react-native-tcp-socket").createConnection = () => {
    const socket = Object.assign(new EventEmitter(), { destroy() {} });
    // The delay gives the app time to listen: an emitter throws when it emits "error" and nobody
    // does.
    setTimeout(() => socket.emit("error", "No route to host"), 10); // the library hands out a text
    return socket;
  };
  await tap("Espresso");
  await tap(/^Charge \$/);
  await tap("To Go");
  await tap("Cash");
  await tap("$20.00");
  await tap("Print");
  await see(/did not print .*Local Network/);
  await tap("New Order");
});

test("a search for label printers that finds nothing names the permission, too", async () => {
  // The mocked scan goes through this list at each search, so an empty one finds nothing and also
  // reports no error. The error is therefore emitted by hand below.
  outside.services = [];
  await openSettings("Label Printers");
  await tap("Add Label Printer");
  await see("Searching for Label Printers");
  require("react-native").DeviceEventEmitter.emit("RNZeroconfError", "{ NSNetServicesErrorCode = -72008; }");
  await see(/Local Network/);
  await tapBeside();
});

test("no photo of an employee stays on the tablet", async () => {
  await run("updateSettings", { ...state().shop.settings, REQUIRE_TIME_CARD_PICTURE: "1" });
  await openScreen("Timesheets");
  await type(/enter employee pin/i, exampleEmployees.cook.PIN);
  await tap("Punch In/Out");
  await tap("Clock In");
  await tap("Take Photo");
  await see("Error Uploading Image");
  const { Directory, Paths } = require("expo-file-system");
  const names = () => new Directory(Paths.cache).list().map(({ name }: { name: string }) => name);
  // Only pictures count; other files may stay in the cache. It is asked after the refused upload
  // and again after the accepted one, as a photo could be left behind on either way.
  const areGone = () => until(() => expect(names().filter((name: string) => name.endsWith(".jpg"))).toEqual([]));
  await areGone();
  await tap("OK");
  // The second try takes a new photo, and this time the upload is accepted.
  await tap("Clock In");
  await tap("Take Photo");
  await see("On Shift (3)");
  await areGone();
});

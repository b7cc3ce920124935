// The native libraries that the tablet sides of the platform call. All that is ours runs as it is.
jest.mock("expo-file-system", () => (global.outside.disk.files ??= jest.requireActual("expo-file-system")));
// When a restart loads the modules anew, this factory runs again. `??=` then finds the storage of
// the first run, with all that was written to it.
jest.mock("@react-native-async-storage/async-storage", () => {
  global.outside.disk.texts ??= require("@react-native-async-storage/async-storage/jest/async-storage-mock");
  return global.outside.disk.texts;
});
jest.mock("expo-secure-store", () => {
  global.outside.disk.secrets ??= new Map();
  const { secrets } = global.outside.disk;
  // The service is part of the key, so the same key under two services holds two secrets: "pin" is
  // kept as "app pin", or as "till pin" for the service "till".
  const place = (key, { keychainService = "app" } = {}) => `${keychainService} ${key}`;
  return {
    getItemAsync: async (key, options) => secrets.get(place(key, options)) ?? null,
    setItemAsync: async (key, text, options) => void secrets.set(place(key, options), text),
    deleteItemAsync: async (key, options) => void secrets.delete(place(key, options)),
  };
});

jest.mock("react-native-tcp-socket", () => {
  const net = require("node:net");
  // A printer's made-up address leads to a port on this machine. An address that is not in the map
  // goes to port 1, where normally nothing listens, and so fails like a printer that is off.
  const createConnection = ({ host }, onConnect) =>
    net.connect(global.outside.ports.get(host) ?? 1, "127.0.0.1", onConnect);
  return { createConnection, createServer: net.createServer };
});
jest.mock("react-native-zeroconf", () => {
  const { DeviceEventEmitter, NativeModules } = require("react-native");
  const scan = () => {
    for (const service of global.outside.services) DeviceEventEmitter.emit("RNZeroconfResolved", service);
  };
  // This has to stand before the real library is loaded below, which takes its native side from
  // `NativeModules`.
  NativeModules.RNZeroconf = { scan, stop() {}, registerService() {}, unregisterService() {} };
  return jest.requireActual("react-native-zeroconf");
});
// Jest lays nothing out and draws nothing: every view is 100 by 50, and its picture is all black.
jest.mock("react-native-view-shot", () => {
  const { PixelRatio, StyleSheet, View } = require("react-native");
  const { File, Paths } = require("expo-file-system");
  View.prototype.getBoundingClientRect = () => ({ width: 100, height: 50 });
  async function captureRef(view) {
    const size = StyleSheet.flatten(view.props.style);
    // The size comes from the view's style, which must give both sides as numbers. A width of 200
    // at a pixel ratio of 2 makes 400 pixels.
    const [width, height] = [size.width, size.height].map((side) => Math.round(side * PixelRatio.get()));
    // Four bytes make a pixel: red, green and blue are 0, and every fourth byte, the opacity, is
    // 255.
    const pixels = new Uint8Array(width * height * 4).map((_, at) => (at % 4 === 3 ? 255 : 0));
    const file = new File(Paths.cache, "view.png");
    file.write(new Uint8Array(require("upng-js").encode([pixels.buffer], width, height, 0)));
    return file.uri;
  }
  return { captureRef, releaseCapture: (uri) => new File(uri).delete() };
});
jest.mock("react-native-otp-verify", () => ({ startOtpListener: async () => {}, removeListener() {} }));
jest.mock("expo-audio", () => ({
  createAudioPlayer: () => ({ seekTo() {}, play() {} }),
  setAudioModeAsync: async () => {},
}));

jest.mock("@stripe/stripe-react-native", () => ({ StripeProvider: ({ children }) => children }));
jest.mock("@stripe/stripe-terminal-react-native", () => {
  // Any name but `emitter` gives a function that resolves to an empty object, so the app can call
  // and await whatever it asks of the reader's library.
  const sdk = new Proxy({ emitter: null }, { get: (known, name) => (name in known ? known[name] : async () => ({})) });
  return { StripeTerminalProvider: ({ children }) => children, useStripeTerminal: () => sdk };
});
jest.mock("expo-crypto", () => ({ getRandomValues: (bytes) => require("node:crypto").randomFillSync(bytes) }));

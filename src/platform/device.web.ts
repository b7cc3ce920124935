/*
 * Describes the browser or plain Node once, at load; only a page that came over HTTP(S) names its
 * server.
 */
import type { DeviceInformation } from "./contracts";

const isBrowser = typeof document !== "undefined";

export const device: DeviceInformation = {
  os: "web",
  name: isBrowser ? "Browser" : "Node",
  description: isBrowser ? navigator.userAgent : `Node ${process.version}`,
  servedFrom: isBrowser && location.protocol.startsWith("http") ? location.origin : null,
};

/** What we use of it: the package brings no types. */
declare module "react-native-zeroconf" {
  // The declarations tie each event name to the shape its listener gets.
  export default class Zeroconf {
    publishService(type: string, protocol: string, domain: string, name: string, port: number): void;
    unpublishService(name: string): void;
    /**
     * Returns nothing: services it finds reach the "resolved" listener, where addresses and texts
     * may be missing.
     */
    scan(type: string, protocol: string, domain: string): void;
    stop(): void;
    on(event: "resolved", listener: (service: { addresses?: string[]; txt?: Record<string, string> }) => void): void;
    on(event: "error", listener: (error: Error) => void): void;
    removeDeviceListeners(): void;
  }
}

/** What we use of it: the package brings no types. */
declare module "react-native-zeroconf" {
  export default class Zeroconf {
    publishService(type: string, protocol: string, domain: string, name: string, port: number): void;
    unpublishService(name: string): void;
  }
}

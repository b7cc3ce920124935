import Zeroconf from "react-native-zeroconf";
import type { PublishService } from "./contracts";

let service: Zeroconf | undefined;

export const publishZeroconfService: PublishService = (name, port) => {
  service ??= new Zeroconf();
  service.publishService("tavero", "tcp", "local.", name, port);
  return { stop: () => service?.unpublishService(name) };
};

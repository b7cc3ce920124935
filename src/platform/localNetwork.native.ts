/*
 * Announces the app on the local network and searches it for label printers. Announcements share
 * one `Zeroconf`, made at the first of them, while each search has its own, so that ending a
 * search leaves the announcements alone.
 */
import { Platform } from "react-native";
import Zeroconf from "react-native-zeroconf";
import type { FindLabelPrinters, FoundLabelPrinter, PublishService, SearchAdvice, UnpublishService } from "./contracts";
import { ALLOW_NETWORK } from "./HiddenNetwork";

let service: Zeroconf | undefined;

export const publishZeroconfService: PublishService = (name, port) => {
  service ??= new Zeroconf();
  service.publishService("tavero", "tcp", "local.", name, port);
};

export const unpublishZeroconfService: UnpublishService = (name) => service?.unpublishService(name);

export const searchAdvice: SearchAdvice = Platform.OS === "ios" ? `If your printer is on, ${ALLOW_NETWORK}.` : null;

export const findLabelPrinters: FindLabelPrinters = (onFound, onError) => {
  const search = new Zeroconf();
  // By address, so a printer that is resolved again replaces its entry. `onFound` gets the whole
  // list each time.
  const found = new Map<string, FoundLabelPrinter>();
  search.on("error", onError);
  search.on("resolved", ({ addresses, txt }) => {
    // A colon marks an IPv6 address: a printer with no other is left out.
    const ipAddress = addresses?.find((address) => !address.includes(":"));
    // Every office printer offers this service, too.
    if (!ipAddress || !txt?.usb_MDL?.startsWith("QL-")) return;
    found.set(ipAddress, { ipAddress, modelName: txt.usb_MDL, serialNumber: txt.usb_SN ?? "" });
    onFound([...found.values()]);
  });
  search.scan("pdl-datastream", "tcp", "local.");
  return () => {
    search.stop();
    search.removeDeviceListeners();
  };
};

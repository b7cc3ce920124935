import { device } from "@/platform/device";
import { scanPrinters, setupPrinterListeners, setupStarScales, setupTerminal } from "./driverHooks";
import { setupWifiPrinter } from "./printing/print";

/** What a register does for its devices when it starts, one after the other. */
export async function setupDevices(): Promise<void> {
  if (device.os === "android") {
    setupPrinterListeners();
    await scanPrinters();
  }
  setupWifiPrinter();
  setupStarScales();
  setupTerminal();
}

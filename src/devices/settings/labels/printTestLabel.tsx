/*
 * Sends one label of three text lines to the given printer: the location and device names taken
 * from the running store, then the printer's address with its serial number, and its model.
 */
import type { Labeler } from "@/records/printers";
import { getStore } from "@/running";
import { printLabel } from "../../labels/printLabel";
import { PrintedText } from "../../pictures/PrintedText";

/** Shows which printer it is, and who has reached it. */
export function printTestLabel(labeler: Labeler): void {
  const { location, device } = getStore()!.getState().shop;
  const lines = [
    `${location?.NAME} - ${device?.NAME}`,
    `${labeler.IP_ADDRESS} - ${labeler.SERIAL_NUMBER}`,
    labeler.MODEL,
  ];
  printLabel(labeler, <PrintedText style={{ fontSize: 24 }}>{lines.join("\n")}</PrintedText>, "the test label");
}

import type { Labeler } from "@/records/printers";
import { getStore } from "@/running";
import { TaveText } from "@/ui/text/TaveText";
import { printLabel } from "../../labels/printLabel";

/** Shows which printer it is, and who has reached it. */
export function printTestLabel(labeler: Labeler): void {
  const { location, device } = getStore()!.getState().shop;
  const lines = [
    `${location?.NAME} - ${device?.NAME}`,
    `${labeler.IP_ADDRESS} - ${labeler.SERIAL_NUMBER}`,
    labeler.MODEL,
  ];
  printLabel(labeler, <TaveText style={{ fontSize: 24 }}>{lines.join("\n")}</TaveText>, "the test label");
}

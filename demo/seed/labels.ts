// The prep labels that the café has designed, and the printer in its kitchen.
import { LABEL_SIZES } from "@/devices/labels/labelSizes";
import { exampleLocation } from "@/records/examples";
import type { LabelTemplate } from "@/records/printers";
import type { Office } from "../office/office";

/**
 * The labeler's ID and the LABELER_ID of the labels below both come from here, so that the
 * templates keep pointing at the printer that seedLabeler puts.
 */
const PREP_LABELER = 9001;

type Line = LabelTemplate["LINES"][number];

/**
 * What is left out gets plain values: line("DATE") has an empty CONTENT at size 16, no style and
 * "2 0 2 0" as its padding.
 */
const line = (TYPE: Line["TYPE"], CONTENT = "", FONT_SIZE = 16, FONT_STYLE = "", PADDING = "2 0 2 0"): Line => {
  return { TYPE, CONTENT, FONT_SIZE, FONT_STYLE, PADDING };
};

const label = (ID: number, NAME: string, CATEGORY_NAME: string, LINES: Line[]): LabelTemplate => {
  return { ID, NAME, CATEGORY_NAME, LABELER_ID: PREP_LABELER, LINES };
};

export const exampleLabels = [
  label(1, "Vanilla Syrup", "Bar", [
    line("TEXT", "Vanilla Syrup", 28, "b"),
    line("TEXT", "Keep cold. Use within 14 days.", 16, "u"),
    line("DATE"),
    line("EMPLOYEE"),
    line("BARCODE", "PREP-0111", 16, "", "8 0 0 0"),
  ]),
  label(2, "Opened Milk", "Bar", [line("TEXT", "Opened", 28, "b"), line("DATE"), line("EMPLOYEE"), line("DEVICE")]),
  label(3, "Day-Old Croissants", "Bakery", [
    line("IMAGE", "logo.png"),
    line("TEXT", "Day-Old Croissants", 24, "b", "8 0 2 0"),
    line("TEXT", "$3.95", 16, "s"),
    line("TEXT", "Half price today", 20, "b"),
    line("BARCODE", "50100001", 16, "", "8 0 0 0"),
  ]),
];

export function seedLabeler({ labelers, db }: Office): void {
  db.change(() => {
    // A counter decides, not the list of labelers: once it gives more than 1 nothing is put, so a
    // labeler that was changed or removed stays that way.
    if (db.next("labelerSeed") > 1) return;
    // LABEL_SIZE is a place in LABEL_SIZES, looked up by name so that it follows when that list is
    // reordered. Without a "62mm" it would be -1.
    labelers.put({
      ID: PREP_LABELER,
      LOCATION_ID: exampleLocation.ID,
      NAME: "Prep Labels",
      DEVICE_ID: null,
      IP_ADDRESS: "192.168.50.42",
      MODEL: "QL-1110NWB",
      SERIAL_NUMBER: "",
      PRINT_PRODUCTS: 0,
      TICKET_TYPES: "*",
      CATEGORIES: "*",
      LABEL_SIZE: LABEL_SIZES.findIndex(([name]) => name === "62mm"),
      ROTATE_LABEL: 0,
      AUTO_CUT: 1,
    });
  });
}

// Speaks to the label printers in their raster commands, over the same connections as to the receipt printers.

import type { FoundLabelPrinter } from "@/platform/contracts";
import { findLabelPrinters } from "@/platform/localNetwork";
import type { Labeler } from "@/records/printers";
import { type Dots, isBlack } from "../pictures/dots";
import { PrintProblem, send } from "../printing/printJob";
import { LABEL_SIZES, type Roll } from "./labelSizes";

/** A printer as the driver knows it. One that is set up has its record's id and name. */
export interface LabelPrinter extends FoundLabelPrinter {
  id?: number;
  printerName?: string;
}

export const formatLabeler = ({ ID, IP_ADDRESS, MODEL, SERIAL_NUMBER, NAME }: Labeler): LabelPrinter => ({
  id: ID,
  ipAddress: IP_ADDRESS,
  modelName: MODEL,
  serialNumber: SERIAL_NUMBER,
  printerName: NAME,
});

export const labelDriver = {
  discover: findLabelPrinters,

  /** Fails when the printer doesn't answer. It says nothing of its roll. */
  ping: (ipAddress: string): Promise<void> => send({ IP_ADDRESS: ipAddress }, new Uint8Array(RESET), 0),

  /** Prints the picture in the middle of a label. Resolves once the printer has every byte. */
  async print(printer: LabelPrinter, picture: Dots, { size, autoCut }: { size: number; autoCut: boolean }) {
    const job = composeJob(picture, findRoll(printer, size), isWide(printer), autoCut);
    await send({ IP_ADDRESS: printer.ipAddress }, job);
  },
};

/** Zeros end whatever command a broken job has left open. */
const RESET = 400;

/** Bytes in a row of the print head. */
const NARROW = 90;
const WIDE = 162;

const isWide = ({ modelName }: LabelPrinter) => /^QL-1[01]\d\d/.test(modelName);

/** The roll of a `LABEL_SIZE`, as it lies in this printer. */
export function findRoll(printer: LabelPrinter, size: number): Roll {
  const [name = size, roll] = LABEL_SIZES[size] ?? [];
  if (!roll) throw new PrintProblem(`the label size "${name}" is not supported`);
  if (roll.dots <= NARROW * 8) return isWide(printer) ? { ...roll, blank: roll.blank + 44 } : roll;
  if (!isWide(printer)) throw new PrintProblem(`the label size "${name}" is too wide for a ${printer.modelName}`);
  return roll;
}

function composeJob(picture: Dots, roll: Roll, wide: boolean, autoCut: boolean): Uint8Array {
  const rows = roll.rows || Math.max(picture.height, wide ? 301 : 150);
  const command = (name: string, ...values: number[]) => [0x1b, 0x69, name.charCodeAt(0), ...values];
  const head = [
    ...new Uint8Array(RESET),
    ...[0x1b, 0x40],
    ...command("a", 1),
    ...command("z", ...(roll.length ? [0x8e, 0x0b] : [0x86, 0x0a]), roll.width, roll.length),
    ...[rows & 0xff, rows >> 8, 0, 0, 0, 0],
    ...(autoCut ? [...command("M", 0x40), ...command("A", 1)] : command("M", 0)),
    ...command("K", (autoCut ? 8 : 0) + (roll.isTwoColor ? 1 : 0)),
    ...command("d", roll.length ? 0 : 0x23, 0),
  ];

  const length = wide ? WIDE : NARROW;
  const empty = [0x67, 0, length, ...new Uint8Array(length)];
  // The roll of two colours takes each row twice: its black, and its red, which stays empty.
  const row = roll.isTwoColor ? [0x77, 1, ...empty.slice(2), 0x77, 2, ...empty.slice(2)] : empty;
  const job = new Uint8Array(head.length + rows * row.length + 1);
  job.set(head);
  const left = Math.floor((roll.dots - picture.width) / 2);
  const top = Math.floor((rows - picture.height) / 2);
  for (let y = 0; y < rows; y++) {
    const start = head.length + y * row.length;
    job.set(row, start);
    if (y < top || y >= top + picture.height) continue;
    for (let x = Math.max(left, 0); x < Math.min(left + picture.width, roll.dots); x++) {
      const dot = roll.blank + roll.dots - 1 - x; // the head prints from right to left
      if (isBlack(picture, x - left, y - top)) job[start + 3 + (dot >> 3)]! |= 0x80 >> (dot & 7);
    }
  }
  job[job.length - 1] = 0x1a;
  return job;
}

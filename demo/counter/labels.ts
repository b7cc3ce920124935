// Reads what a label printer is sent (its raster commands) and shows the labels that would come out of it.
import { LABEL_SIZES } from "@/devices/labels/labelSizes";
import { drawDots } from "@/devices/pictures/dots";
import { bitmap, type Strip } from "./paper";

const DOTS_PER_MM = 300 / 25.4;
const PIXELS_PER_MM = 4.5;

/** The bytes that follow each "ESC i" command. */
const VALUES: Record<string, number> = { a: 1, z: 10, M: 1, A: 1, K: 1, d: 2 };

/** The labels of one connection. One whose job breaks off doesn't come out. */
export function makeLabels(onLabel: (label: Strip) => void) {
  let rest = Buffer.alloc(0);
  let job = { width: 0, length: 0, rowCount: 0, cuts: false };
  let rows: Buffer[] = [];

  const print = () => {
    const { width, length, rowCount, cuts } = job;
    const roll = LABEL_SIZES.find(([, roll]) => roll?.width === width && roll.length === length)?.[1];
    const printed = rows;
    rows = [];
    // A real one would only blink.
    if (!roll || printed.length !== rowCount || (roll.rows && roll.rows !== rowCount)) return;
    const blank = roll.blank + (printed[0]!.length > 90 && width < 100 ? 44 : 0);
    const { bits } = drawDots({ width: roll.dots, height: rowCount }, (x, y) => {
      const dot = blank + roll.dots - 1 - x;
      return Boolean(printed[y]![dot >> 3]! & (0x80 >> (dot & 7)));
    });
    const shown = Math.round((roll.dots / DOTS_PER_MM) * PIXELS_PER_MM);
    const HTML = `<img alt="" src="${bitmap(roll.dots, bits)}" style="width:${shown}px">`;
    onLabel({ HTML, TEXT: length ? `${width} × ${length} mm` : `${width} mm endless`, CUT: cuts, DRAWER: 0 });
  };

  /** Runs the command at the start of `bytes` and answers with its length; 0: the rest of it hasn't come yet. */
  const run = (bytes: Buffer): number => {
    const [first, second, third = 0] = bytes;
    if (first === 0x1a) print();
    if (first !== 0x1b && first !== 0x67 && first !== 0x77) return 1;
    if (first === 0x1b && second === 0x40) return 2;
    const name = String.fromCharCode(third);
    const length = 3 + (first === 0x1b ? (VALUES[name] ?? 0) : third);
    if (bytes.length < length) return 0;
    const values = bytes.subarray(3, length);
    if (first !== 0x1b && second !== 2) rows.push(values); // 2: the red of a roll with two colours
    if (first === 0x1b && name === "M") job.cuts = Boolean(values[0]! & 0x40);
    if (first === 0x1b && name === "z") {
      job = { ...job, width: values[2]!, length: values[3]!, rowCount: values.readUInt32LE(4) };
    }
    return length;
  };

  return {
    write(bytes: Buffer) {
      rest = Buffer.concat([rest, bytes]);
      for (let length = 1; rest.length && length; rest = rest.subarray(length)) length = run(rest);
    },
    end() {},
  };
}

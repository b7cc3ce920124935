/** A roll, as the printers' raster commands know it. All lengths but the first two are in dots, 300 to the inch. */
export interface Roll {
  /** In millimetres; an endless roll has the length 0. */
  width: number;
  length: number;
  /** What can be printed on, across the roll and along a label. */
  dots: number;
  rows: number;
  /** Of the print head, before the first dot that meets the roll. */
  blank: number;
  /** Prints black and red. */
  isTwoColor?: boolean;
}

const roll = (width: number, length: number, dots: number, rows: number, blank: number): Roll => {
  return { width, length, dots, rows, blank };
};
const endless = (width: number, dots: number, blank: number) => roll(width, 0, dots, 0, blank);

/** A printer's `LABEL_SIZE` is a position in this list. Of those without a roll we know no measures. */
export const LABEL_SIZES: [name: string, roll?: Roll][] = [
  ["Die Cut 17mm x 54mm", roll(17, 54, 165, 566, 0)],
  ["Die Cut 17mm x 87mm", roll(17, 87, 165, 956, 0)],
  ["Die Cut 23mm x 23mm", roll(23, 23, 236, 202, 42)],
  ["Die Cut 29mm x 42mm", roll(29, 42, 306, 425, 6)],
  ["Die Cut 29mm x 90mm", roll(29, 90, 306, 991, 6)],
  ["Die Cut 38mm x 90mm", roll(38, 90, 413, 991, 12)],
  ["Die Cut 39mm x 48mm", roll(39, 48, 425, 495, 6)],
  ["Die Cut 52mm x 29mm", roll(52, 29, 578, 271, 0)],
  ["Die Cut 62mm x 29mm", roll(62, 29, 696, 271, 12)],
  ["Die Cut 62mm x 10mm", roll(62, 100, 696, 1109, 12)], // the name lacks a zero
  ["Die Cut 60mm x 86mm", roll(60, 86, 672, 954, 24)],
  ["Die Cut 54mm x 29mm", roll(54, 29, 602, 271, 59)],
  ["Die Cut 102mm x 51mm", roll(102, 51, 1164, 526, 56)],
  ["Die Cut 102mm x 152mm", roll(102, 152, 1164, 1660, 56)],
  ["Die Cut 103mm x 164mm", roll(104, 164, 1200, 1822, 38)],
  ["12mm", endless(12, 106, 29)],
  ["29mm", endless(29, 306, 6)],
  ["38mm", endless(38, 413, 12)],
  ["50mm", endless(50, 554, 12)],
  ["54mm", endless(54, 590, 0)],
  ["62mm", endless(62, 696, 12)],
  ["62mm RB", { ...endless(62, 696, 12), isTwoColor: true }],
  ["10mm 2", endless(102, 1164, 56)], // 102 mm
  ["10mm 3", endless(104, 1200, 38)], // 103 mm
  ["DT 90mm"],
  ["DT 102mm"],
  ["DT 102mm x 51mm"],
  ["DT 102mm x 152mm"],
];

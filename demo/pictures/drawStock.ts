// Draws the picture of the stock screens: npx tsx demo/pictures/drawStock.ts

import { ACCENT, ASSETS, at, box, CORAL, drawAll, GOLD, INK, MINT, motifs, scene, writing } from "./sketch";

/**
 * x and y are the top left corner. The strip of tape is 10 wide, so half the width less 5 centres
 * it.
 */
const crate = (x: number, y: number, width: number, height: number, color: string) =>
  box(x, y, width, height, color) +
  box(x + width / 2 - 5, y, 10, 13, "#ffffff88", 1) +
  writing(x + 7, y + height - 11, [16], "white");
/**
 * 36 high with its lid.
 */
const jar = (x: number, y: number, color: string) =>
  box(x, y + 6, 24, 30, "white", 6) + box(x + 3, y + 17, 18, 16, color) + box(x + 2, y, 20, 7, INK, 2);

/**
 * Things stand on a board when y plus height is its top: 32 + 40 and 36 + 36 make 72, 96 + 34 and
 * 88 + 42 make 130.
 */
const shelves = scene(
  crate(62, 32, 50, 40, ACCENT),
  jar(120, 36, CORAL),
  jar(152, 36, MINT),
  box(52, 72, 136, 6, INK, 3),
  at(78, 113, motifs.cup(CORAL), 0.95),
  crate(106, 96, 34, 34, MINT),
  crate(144, 88, 38, 42, GOLD),
  box(52, 130, 136, 6, INK, 3),
);

drawAll([[`${ASSETS}/empty/inventory.png`, shelves, 160, 3]]);

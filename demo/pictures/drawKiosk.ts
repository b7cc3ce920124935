// Draws the kiosk's pictures, and the café's banner and logo: npx tsx demo/pictures/drawKiosk.ts

import { readFileSync } from "node:fs";
import { join } from "node:path";
import { exampleLocation } from "@/records/examples";
import { marigold } from "./shapes";
import {
  ACCENT,
  ASSETS,
  at,
  box,
  CORAL,
  dot,
  drawAll,
  GOLD,
  INK,
  line,
  MINT,
  motifs,
  PALE,
  person,
  shape,
  writing,
} from "./sketch";

/**
 * Names and values are matched by position, so a colour put in the middle of one list needs its
 * name at the same place in the other.
 */
const [CREAM, SAND, BROWN, LILAC] = ["#fff4df", "#f9d9a0", "#5b3a29", "#b9bdd8"];

/**
 * Puts a file's bytes into the drawing itself, so the page has nothing to load. Paths start at
 * this script's folder. The reading happens while the constants below are built: a missing font or
 * product picture stops the script before it draws anything.
 */
const inline = (path: string) => readFileSync(join(__dirname, path)).toString("base64");
/**
 * The family name exists just in drawings that contain this style. Of those below it is the
 * banner, which lists it first; words used elsewhere would fall back to another font.
 */
const font = `<style>@font-face { font-family: Lettering; src: url(data:font/ttf;base64,${inline("../../assets/fonts/Montserrat_700Bold.ttf")}) }</style>`;
/**
 * x is the middle of the text and y its baseline, so a longer name grows evenly to both sides.
 */
const words = (x: number, y: number, size: number, fill: string, text: string) =>
  `<text x="${x}" y="${y}" fill="${fill}" font-family="Lettering" font-size="${size}" text-anchor="middle">${text}</text>`;

/** A product of the café's menu, standing at this place. */
const served = (id: number, x: number, y: number, width: number) =>
  `<image x="${x - width / 2}" y="${y - width * 0.6}" width="${width}" href="data:image/png;base64,${inline(`product${id}.png`)}"/>`;
/**
 * Drawn around 0, 0, so that scaling and turning leave its middle at x, y.
 */
const flower = (x: number, y: number, scale: number, turn = 0) => at(x, y, marigold(0, 0), scale, turn);
/**
 * Comes first in the lists that use it, since SVG paints later shapes over earlier ones.
 */
const ground = shape("M26 90Q20 24 100 12Q196 0 214 70Q226 146 124 151Q32 154 26 90Z", PALE);
/**
 * Centred on 0, 0 like the flower: the disc's radius of 22 shrinks to about 10 at a scale of 0.45.
 */
const tick = (x: number, y: number, scale: number) =>
  at(x, y, dot(0, 0, 22, MINT) + line("M-10 0-3 8 11-8", "white", 5), scale);

/**
 * The white screen lies 4 inside the phone on all sides: 82 + 4 = 86, and 76 - 8 = 68 wide. The
 * speech bubble ends at 74 and its tail starts at 70, so no gap shows between them.
 */
const info = [
  ground,
  box(82, 14, 76, 134, INK, 13),
  box(86, 18, 68, 126, "white", 10),
  box(108, 22, 24, 4, INK, 2),
  at(119, 104, motifs.cup(GOLD), 1.1),
  box(102, 130, 36, 4, PALE, 2),
  box(104, 40, 96, 34, ACCENT, 11),
  shape("M114 70V84L130 72Z", ACCENT),
  writing(138, 49, [50, 32], "white"),
  tick(121, 57, 0.45),
  at(54, 56, motifs.star(GOLD), 0.6, -15),
  at(56, 112, motifs.heart(CORAL), 0.5, -10),
  at(186, 112, motifs.star(MINT), 0.4, 12),
].join("");

/**
 * The card in the corner is put together at 0, 0 and then moved and tilted as one, which keeps its
 * stripe and line in place.
 */
const patron = [
  ground,
  at(104, 88, person(ACCENT, INK), 1.35),
  at(
    148,
    30,
    box(0, 0, 72, 48, CORAL, 7) +
      box(4, 15, 64, 27, "white", 4) +
      line("M12 33Q18 17 20 31T30 29T40 30T50 28T60 29", INK, 2),
    1,
    8,
  ),
  at(48, 54, motifs.star(GOLD), 0.6, -15),
  at(184, 118, motifs.heart(MINT), 0.5, 12),
].join("");

/**
 * Laid out 240 high, unlike its neighbours. 501 comes last of the three products to stand in
 * front. served lifts an image by 0.6 of its width: here its top is at 208 - 90 = 118.
 */
const products = [
  dot(120, 120, 112, PALE),
  served(201, 74, 138, 146),
  served(105, 160, 138, 140),
  served(501, 120, 208, 150),
  at(124, 38, motifs.star(GOLD), 0.55, -12),
  at(204, 150, motifs.heart(CORAL), 0.4, 14),
  at(36, 158, motifs.star(MINT), 0.35, 10),
].join("");

/**
 * One path with two strokes: the looping shaft ends at 22, 58, and the second M draws the head,
 * whose corner at 20, 56 meets it.
 */
const arrow = line(
  "M226 92C180 132 116 120 116 76C116 44 156 46 154 76C150 116 70 112 22 58M21 96 20 56 60 54",
  ACCENT,
  11,
);

/**
 * The handles reach down to 54 and the bag starts at 50, so the bag has to follow and hide their
 * ends. The darker fold keeps to the slanting sides: they widen by 6 over 84, which is about 0.6
 * over its height of 9, hence 154.6 and 85.4.
 */
const confirm = [
  ground,
  line("M104 54V42Q104 28 120 28T136 42V54", BROWN, 4),
  shape("M86 50H154L160 134Q160 140 154 140H86Q80 140 80 134Z", "#e9b872"),
  shape("M86 50H154L154.6 59H85.4Z", "#d9a158"),
  dot(120, 98, 20, CREAM),
  at(120, 98, motifs.heart(CORAL), 0.62),
  tick(164, 122, 1),
  at(52, 54, motifs.star(GOLD), 0.65, -15),
  at(184, 46, motifs.star(ACCENT), 0.45, 12),
  at(54, 108, box(-7, -2, 14, 4, CORAL, 2), 1, 40),
  at(196, 82, box(-7, -2, 14, 4, GOLD, 2), 1, -35),
  dot(78, 30, 3, MINT),
  dot(42, 84, 2.5, LILAC),
  dot(162, 26, 2.5, CORAL),
].join("");

/** A tablet on its side shows a band across the middle, an upright one the middle half. */
const banner = [
  font,
  box(0, 0, 240, 200, CREAM, 0),
  dot(120, 132, 104, "#ffebc4"),
  `<g opacity=".45">${flower(22, 52, 0.5, 10) + flower(216, 46, 0.62, 25) + flower(204, 92, 0.3) + flower(42, 92, 0.26, 20) + flower(78, 14, 0.3, 15) + flower(160, 18, 0.22)}</g>`,
  shape("M0 130Q60 124 120 130T240 129V200H0Z", SAND),
  flower(120, 52, 0.7),
  words(120, 82, 14, BROWN, exampleLocation.NAME),
  words(120, 92, 5.4, "#b5622a", "Freshly made, just as you like it"),
  served(801, 42, 141, 62),
  served(201, 78, 143, 64),
  served(507, 202, 140, 50),
  served(501, 160, 142, 52),
  served(105, 116, 144, 64),
].join("");

// The third value has to match the drawing's own height: 240 for the two square ones, 200 for the
// banner, 160 for the rest.
drawAll(
  [
    [`${ASSETS}/kiosk/info.png`, info, 160, 4],
    [`${ASSETS}/kiosk/confirm.png`, confirm, 160, 4],
    [`${ASSETS}/kiosk/products.png`, products, 240, 3],
    [`${ASSETS}/kiosk/arrow.png`, arrow, 160, 2],
    [`${ASSETS}/empty/patron.png`, patron, 160, 3],
    ["kiosk.png", banner, 200, 8],
    ["logo.png", box(0, 0, 240, 240, CREAM, 56) + flower(120, 120, 4.2), 240, 1],
  ],
  128,
);

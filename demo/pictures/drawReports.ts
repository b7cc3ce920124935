// Draws the pictures of the reports screen: npx tsx demo/pictures/drawReports.ts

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
  PALE,
  scene,
  shape,
  writing,
} from "./sketch";

/**
 * Bars grow upwards from 120, so a height of 22 starts at 98. The last one stands out in mint.
 */
const bars = [22, 36, 30, 48, 62].map((height, n) =>
  box(62 + n * 20, 120 - height, 13, height, n < 4 ? ACCENT : MINT, 3),
);

/**
 * The small white disc comes last and turns the pie into a ring.
 */
const chart = scene(
  box(50, 28, 118, 104, "white", 10),
  writing(62, 40, [46, 28], PALE),
  ...bars,
  at(
    182,
    104,
    dot(0, 0, 28, "white") + dot(0, 0, 23, GOLD) + shape("M0 0V-23A23 23 0 0 1 22 7Z", CORAL) + dot(0, 0, 10, "white"),
  ),
);

/**
 * The shackle reaches 112 and the body starts at 106, so drawing the body second covers its ends.
 */
const padlock =
  dot(120, 120, 120, PALE) +
  line("M90 112V88A30 30 0 0 1 150 88V112", INK, 14) +
  box(68, 106, 104, 80, ACCENT, 16) +
  dot(120, 140, 11, "white") +
  box(115, 142, 10, 24, "white");

drawAll([
  [`${ASSETS}/reports/reports.png`, chart, 160, 3],
  [`${ASSETS}/reports/noAccess.png`, padlock, 240, 1],
]);

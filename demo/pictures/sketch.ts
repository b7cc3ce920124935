// What the pictures of the app's own screens are made of.

import { writeFileSync } from "node:fs";
import { join } from "node:path";
import UPNG from "upng-js";
import { launchBrowser } from "../../tests/browser";
import { box, line, path as shape } from "./shapes";

export { box, line, shape };

/**
 * Names and colours are paired by their position, so both lists have to keep the same order.
 */
export const [ACCENT, PALE, INK, GOLD, MINT, CORAL, SKIN] = [
  "#5660ed",
  "#e4e6fc",
  "#292c4b",
  "#f2b134",
  "#4ace9c",
  "#ec7a5c",
  "#e8b48c",
];

export const dot = (x: number, y: number, r: number, fill: string) =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}"/>`;
/**
 * SVG applies these from right to left: the drawing is scaled, then turned about its own origin,
 * then moved. One that is made around (0, 0) therefore stays centred on (x, y), whatever its turn.
 */
export const at = (x: number, y: number, drawing: string, scale = 1, turn = 0) =>
  `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})">${drawing}</g>`;

// Motifs around their own middle, about 40 across.
export const motifs = {
  // Each bar runs through the middle, so four of them make eight petals.
  flower: (color: string) =>
    [0, 45, 90, 135].map((turn) => at(0, 0, box(-20, -5, 40, 10, color, 5), 1, turn)).join("") + dot(0, 0, 6, INK),
  heart: (color: string) => shape("M0 18C-30-2-14-26 0-10C14-26 30-2 0 18Z", color),
  star: (color: string) => shape("M0-20 6-7 20-6 9 4 12 18 0 10-12 18-9 4-20-6-6-7Z", color),
  cup: (color: string) =>
    shape("M-16-8H12V6Q12 18-2 18T-16 6Z", color) +
    line("M12-3H16Q22 4 11 8M-7-14Q-3-17-7-21M2-14Q6-17 2-21", color, 3),
  leaf: (color: string) => shape("M-16 16Q-20-18 18-18Q20 18-16 16Z", color),
  snow: (color: string) =>
    [0, 60, 120]
      .map((turn) => at(0, 0, line("M-19 0H19M-15-5-10 0-15 5M15-5 10 0 15 5", color, 2.5), 1, turn))
      .join(""),
  balloon: (color: string) => dot(0, -7, 14, color) + line("M0 7Q-5 14 0 18T0 28", color, 2),
  sun: (color: string) =>
    dot(0, 0, 10, color) +
    [0, 45, 90, 135].map((turn) => at(0, 0, line("M-20 0H-15M15 0H20", color, 3), 1, turn)).join(""),
};

export const person = (shirt: string, hair: string) =>
  shape("M-30 46Q-30 8 0 8T30 46Z", shirt) +
  dot(0, -12, 17, SKIN) +
  shape("M-18-10Q-20-32 0-32T18-10Q8-22-18-10Z", hair) +
  line("M-5-4Q0 1 5-4", INK, 1.5);
/**
 * Bars are 5 high and 11 apart: two widths from y = 10 give lines at 10 and 21.
 */
export const writing = (x: number, y: number, widths: number[], color: string) =>
  widths.map((width, n) => box(x, y + n * 11, width, 5, color, 2.5)).join("");
export const scene = (...parts: string[]) =>
  shape("M30 92C30 44 60 14 104 12S208 30 214 70 178 148 124 150 30 134 30 92Z", PALE) + parts.join("");

export const ASSETS = "../../assets/images";

/** A drawing is 240 wide; its file has `scale` times as many dots. The path starts in this folder. */
export type Sketch = [path: string, drawing: string, height: number, scale: number];

/**
 * The sketches share one browser and are drawn one after another. A file that is already there is
 * overwritten.
 */
export async function drawAll(sketches: Sketch[], colors = 64): Promise<void> {
  const browser = await launchBrowser("--no-sandbox");
  for (const [path, drawing, height, deviceScaleFactor] of sketches) {
    // The density of dots is set when a page is opened, so each sketch gets its own page. A height
    // of 160 at a scale of 3 becomes 720 by 480 dots.
    const page = await browser.newPage({ viewport: { width: 240, height }, deviceScaleFactor });
    await page.setContent(
      `<body style="margin:0"><svg style="display:block" viewBox="0 0 240 ${height}">${drawing}</svg>`,
    );
    // The new Uint8Array copies the bytes: a Node Buffer may be a window on a larger block, whose
    // other bytes would come along with its buffer. Omitting the background keeps the surroundings
    // of the drawing transparent.
    const shot = UPNG.decode(new Uint8Array(await page.screenshot({ omitBackground: true })).buffer);
    // With few colours they are a quarter of the size.
    writeFileSync(join(__dirname, path), Buffer.from(UPNG.encode(UPNG.toRGBA8(shot), shot.width, shot.height, colors)));
    await page.close();
  }
  await browser.close();
}

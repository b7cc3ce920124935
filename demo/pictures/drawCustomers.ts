// Draws the gift cards, and the pictures of the customers' screens: npx tsx demo/pictures/drawCustomers.ts

import { writeFileSync } from "node:fs";
import { join } from "node:path";
import UPNG from "upng-js";
import { launchBrowser } from "../../tests/browser";

const [ACCENT, PALE, INK, GOLD, MINT, CORAL, SKIN] = [
  "#5660ed",
  "#e4e6fc",
  "#292c4b",
  "#f2b134",
  "#4ace9c",
  "#ec7a5c",
  "#e8b48c",
];

const box = (x: number, y: number, width: number, height: number, fill: string, round = 4) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${round}" fill="${fill}"/>`;
const dot = (x: number, y: number, r: number, fill: string) => `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}"/>`;
const shape = (d: string, fill: string) => `<path d="${d}" fill="${fill}"/>`;
const line = (d: string, color: string, width: number) =>
  `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;
const at = (x: number, y: number, drawing: string, scale = 1, turn = 0) =>
  `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})">${drawing}</g>`;

// Motifs around their own middle, about 40 across.
const motifs = {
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

type Motif = keyof typeof motifs;

/** 240 by 150. */
const card = (ground: string, color: string, motif: Motif, words: string) =>
  box(0, 0, 240, 150, ground, 0) +
  `<g opacity=".25">${[
    [28, 30],
    [84, 18],
    [122, 54],
    [222, 128],
    [66, 72],
  ]
    .map(([x, y], n) => at(x!, y!, motifs[motif](color), 0.55, n * 25 - 30))
    .join("")}</g>` +
  at(184, 58, motifs[motif](color), 1.9) +
  `<text x="18" y="130" fill="white" font-family="sans-serif" font-size="22" font-weight="700">${words}</text>`;

const cards: Record<number, string> = {
  1: card(ACCENT, GOLD, "flower", "Gift Card"),
  2: card("#5b3a29", "#f6e7d2", "cup", "Coffee's on Me"),
  3: card("#d6455d", "#ffd3da", "heart", "With Love"),
  4: card(INK, GOLD, "star", "Congratulations"),
  5: card("#2c7a7b", "#b8f0d8", "leaf", "Thank You"),
  6: card("#8f5bd6", "#ffe08a", "balloon", "Happy Birthday"),
  7: card("#3d7fc1", "white", "snow", "Warm Wishes"),
  8: card("#e8872b", "#fff4c2", "sun", "Good Morning"),
  9: card("#1f8f66", "white", "flower", "Get Well Soon"),
  12: card("#a3322f", GOLD, "star", "Happy Holidays"),
  13: card("#b5622a", GOLD, "leaf", "Cozy Days"),
  14: card("#37474f", MINT, "cup", "Treat Yourself"),
};

const person = (shirt: string, hair: string) =>
  shape("M-30 46Q-30 8 0 8T30 46Z", shirt) +
  dot(0, -12, 17, SKIN) +
  shape("M-18-10Q-20-32 0-32T18-10Q8-22-18-10Z", hair) +
  line("M-5-4Q0 1 5-4", INK, 1.5);
const writing = (x: number, y: number, widths: number[], color: string) =>
  widths.map((width, n) => box(x, y + n * 11, width, 5, color, 2.5)).join("");
const small = (drawing: string) => `<g clip-path="inset(0 round 14px)">${drawing}</g>`;
const scene = (...parts: string[]) => shape("M30 92Q22 22 104 12T214 70Q222 146 124 150T30 92Z", PALE) + parts.join("");

/** 240 by 160. */
const scenes = {
  customer: scene(
    at(120, 86, person(ACCENT, INK), 1.35),
    at(52, 52, motifs.star(GOLD), 0.7, -15),
    at(188, 40, motifs.balloon(CORAL)),
    at(192, 112, motifs.heart(MINT), 0.55, 12),
  ),
  patrons: scene(
    at(70, 92, person(MINT, "#5b3a29")),
    at(170, 92, person(CORAL, GOLD)),
    at(120, 92, person(ACCENT, INK), 1.2),
    at(120, 28, motifs.heart(CORAL), 0.55),
  ),
  messages: scene(
    box(40, 30, 112, 46, "white", 14),
    shape("M54 70V90L76 74Z", "white"),
    writing(56, 44, [80, 54], "#b9bdd8"),
    box(92, 86, 112, 46, ACCENT, 14),
    shape("M190 126V146L168 130Z", ACCENT),
    writing(108, 100, [80, 44], "white"),
  ),
  giftCards: scene(at(42, 46, small(cards[5]!), 0.52, -12), at(82, 52, small(cards[1]!), 0.54, 7)),
  billing: scene(
    shape("M78 20H162V140L148 132 134 140 120 132 106 140 92 132 78 140Z", "white"),
    box(90, 34, 36, 8, ACCENT),
    writing(90, 56, [60, 48, 60, 36], "#b9bdd8"),
    box(122, 108, 28, 8, INK),
    dot(170, 110, 22, MINT),
    line("M160 110 167 118 181 102", "white", 5),
  ),
};

const ASSETS = "../../assets/images";
const files: [path: string, drawing: string, height: number][] = [
  ...Object.entries(cards).map(([id, drawing]): [string, string, number] => [
    `${ASSETS}/giftcards/GiftCard${id}.png`,
    drawing,
    150,
  ]),
  ...Object.entries(scenes).map(([name, drawing]): [string, string, number] => [
    `${ASSETS}/customers/${name}.png`,
    drawing,
    160,
  ]),
  // Those that the café has uploaded.
  ["giftcard1.png", card("#c97f12", "#fff4df", "flower", "Marigold Café"), 150],
  ["giftcard2.png", card("#326489", "#f9d9a0", "cup", "See You Soon"), 150],
  ["giftcard3.png", card("#c2477a", "#fff4df", "balloon", "Hooray!"), 150],
];

async function draw() {
  const browser = await launchBrowser("--no-sandbox");
  for (const [name, drawing, height] of files) {
    const page = await browser.newPage({ viewport: { width: 240, height }, deviceScaleFactor: height === 150 ? 2 : 3 });
    await page.setContent(
      `<body style="margin:0"><svg style="display:block" viewBox="0 0 240 ${height}">${drawing}</svg>`,
    );
    const shot = UPNG.decode(new Uint8Array(await page.screenshot({ omitBackground: true })).buffer);
    // With 64 colours they are a quarter of the size.
    writeFileSync(join(__dirname, name), Buffer.from(UPNG.encode(UPNG.toRGBA8(shot), shot.width, shot.height, 64)));
    await page.close();
  }
  await browser.close();
}

draw();

// Draws the gift cards, and the pictures of the customers' screens: npx tsx demo/pictures/drawCustomers.ts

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
  person,
  type Sketch,
  scene,
  shape,
  writing,
} from "./sketch";

/**
 * Taken from motifs itself, so a card can name just what is drawn there, and a new motif can be
 * used without a change here. Each is a function of a colour, which lets card paint the same motif
 * faintly five times and once large.
 */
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

/**
 * The number becomes part of the file's name: 12 is saved as GiftCard12.png. Numbers may have
 * gaps, but changing one renames its picture, and the giftCards scene below takes 1 and 5 by
 * number. The words go into the SVG as they are, so a "<" or "&" in them would be read as markup.
 */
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

/**
 * A card's ground has square corners, which is right for its own file but not for a card lying in
 * a scene. The clip is inside the scaling: at 0.52 a radius of 14 shows as about 7.
 */
const small = (drawing: string) => `<g clip-path="inset(0 round 14px)">${drawing}</g>`;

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

// The third value is the height that the drawing was laid out for: 150 for cards, 160 for scenes.
// Naming Sketch as the return type keeps each entry a tuple, where TypeScript would otherwise
// infer a loose array of strings and numbers.
drawAll([
  ...Object.entries(cards).map(([id, drawing]): Sketch => [`${ASSETS}/giftcards/GiftCard${id}.png`, drawing, 150, 2]),
  ...Object.entries(scenes).map(([name, drawing]): Sketch => [`${ASSETS}/customers/${name}.png`, drawing, 160, 3]),
  // Those that the café has uploaded.
  ["giftcard1.png", card("#c97f12", "#fff4df", "flower", "Marigold Café"), 150, 2],
  ["giftcard2.png", card("#326489", "#f9d9a0", "cup", "See You Soon"), 150, 2],
  ["giftcard3.png", card("#c2477a", "#fff4df", "balloon", "Hooray!"), 150, 2],
]);

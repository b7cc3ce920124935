// Draws the menu's pictures, one for each product and discount: npx tsx demo/pictures/draw.ts
// They are kept as files, because tablets show no drawings of this kind.
import { execFileSync } from "node:child_process";
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { exampleMenu } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import { launchBrowser } from "../../tests/browser";
import { presets } from "./presets";
import {
  bag,
  bean,
  berries,
  bottle,
  bowl,
  box,
  COFFEE,
  CRUMB,
  CRUST,
  cookie,
  cream,
  croissant,
  cup,
  dots,
  ellipse,
  fern,
  glass,
  heart,
  LATTE,
  LEAF,
  leaves,
  line,
  MILK,
  marigold,
  muffin,
  PLATE,
  pancakes,
  path,
  plate,
  sandwich,
  shade,
  sized,
  slice,
  teaTag,
  turned,
} from "./shapes";

// biome-ignore format: a drawing a line
const pictures: Record<keyof typeof exampleProducts, string> = {
  espresso: sized(0.72, cup("#3d2518")),
  macchiato: sized(0.72, cup("#3d2518", "#f2a541", ellipse(120, 61, 16, 5, MILK))),
  cortado: glass(["#e8c9a0", LATTE, "#8d5b3a"], { ice: false, straw: "" }),
  cappuccino: cup("#fbeedc", "#5f9ea0", dots([[108, 59], [126, 63], [132, 57], [114, 65]], 2.2, "#a9713f")),
  latte: cup(LATTE, "#f2a541", heart),
  flatWhite: cup(LATTE, "#7c83db", fern),
  mocha: cup("#7a4a30", "#d96c6c", ellipse(120, 56, 27, 10, "#fffaf0") + ellipse(120, 47, 15, 8, "#fff4e2")),
  americano: cup("#3d2518", "#8fb996"),
  drip: [ellipse(120, 142, 38, 5, PLATE), path("M84 40 L94 136 Q95 142 102 142 L138 142 Q145 142 146 136 L156 40Z", "#fdfaf5"), path("M88 70 L93 112 L147 112 L152 70Z", "#f2a541"), shade("M138 40 L156 40 L146 136 Q145 142 138 142 L130 142Z"), box(78, 26, 84, 15, COFFEE, 6), bean(120, 91, -20)].join(""),
  pourOver: [ellipse(120, 142, 46, 5, PLATE), path("M82 22 L158 22 L128 70 L112 70Z", "#fdf6ea"), path("M90 34 L150 34 L127 68 L113 68Z", "#6d4630"), line("M82 22 L158 22", "#c9b79c", 5), path("M110 70 L130 70 Q160 92 160 122 Q160 141 140 141 L100 141 Q80 141 80 122 Q80 92 110 70Z", "#dcebf5"), path("M84 108 L156 108 Q161 141 140 141 L100 141 Q79 141 84 108Z", COFFEE), box(108, 66, 24, 9, "#d9772b", 4)].join(""),
  icedLatte: glass(["#8d5b3a", "#c69c74", "#ead2b4", MILK]),
  coldBrew: glass(["#4a2d1f", "#3a2217"], { straw: "#f2a541" }),
  nitro: glass(["#e6c49a", "#8d5b3a", "#4a2d1f", "#3a2217", "#2e1a11"], { ice: false, straw: "" }),
  icedAmericano: glass(["#6d4630", "#4a2d1f"], { straw: "#5f9ea0" }),
  icedMocha: glass(["#a47551", "#7a4a30", "#4a2d1f"], { top: cream, straw: "" }),
  sweetCream: glass(["#fff4e2", "#d9b48a", "#8d5b3a", "#4a2d1f"], { straw: "#7c83db" }),
  espressoTonic: glass(["#4a2d1f", "#d9b27a", "#eef6f4", "#eef6f4"], { straw: "#8fb996", top: turned(20, 158, 34, ellipse(158, 34, 14, 14, "#f9c74f"), ellipse(158, 34, 9, 9, "#fde9a9")), }),
  affogato: sized(0.95, glass(["#fffaf0", "#b98a62", COFFEE], { ice: false, straw: "", top: ellipse(120, 36, 34, 24, "#fff4dc") + path("M92 30 Q120 6 148 30 Q142 44 132 36 Q122 50 112 36 Q98 46 92 30Z", COFFEE), })),
  earlGrey: cup("#b5672e", "#7c83db", teaTag),
  breakfastTea: cup("#9a4f22", "#d96c6c", teaTag),
  greenTea: cup("#cfd08a", "#8fb996", teaTag),
  mintTea: glass(["#d9e2a0", "#c8d98c"], { ice: false, straw: "", top: leaves([[104, 62, 30], [130, 70, -35], [118, 88, 10], [112, 24, -50], [134, 20, 50]]), }),
  chai: cup("#d3a06a", "#e58a4e", dots([[110, 58], [122, 64], [130, 58], [118, 57]], 2.4, "#8a4b20")),
  matcha: cup("#a9c46c", "#fbf4e6", path("M120 70 C96 62 106 50 120 58 C134 50 144 62 120 70Z", "#e9f2cf")),
  londonFog: cup("#d9b894", "#9aa5c4", fern),
  icedTea: glass(["#d98a3d", "#c46f28"], { straw: "#8fb996", top: ellipse(154, 32, 14, 14, "#f9c74f") + ellipse(154, 32, 9, 9, "#fde9a9"), }),
  eggSandwich: sandwich(["#f9c74f", "#fffaf0", "#f6a83c"], "#dc9c50", "round"),
  avocadoToast: slice("#a9c46c", dots([[98, 62], [138, 58], [122, 86], [94, 104], [146, 108]], 3, "#c8452f"), path("M100 92 Q120 64 142 92 Q120 108 100 92Z", "#d7e6a3")),
  omelette: plate(path("M54 122 Q60 62 124 62 Q184 64 188 122Z", "#f9c74f"), path("M54 122 Q120 104 188 122 Q120 136 54 122Z", "#fbe08a"), dots([[96, 92], [146, 90], [122, 80]], 5, LEAF), dots([[110, 100], [134, 102]], 5, "#d9583c"), leaves([[176, 62, -30], [190, 74, 20]])),
  granola: bowl("#fdf8ee", "#5f9ea0", dots(berries, 6, "#4e5aa8"), dots([[100, 68], [128, 66], [140, 72], [114, 78]], 6, "#d2924a"), dots([[84, 78], [156, 78]], 6, "#d9405a")),
  oats: glass(["#d9405a", "#fbf3e4", "#fbf3e4", "#e9d3ad"], { ice: false, straw: "", top: dots([[104, 40], [120, 34], [136, 41]], 9, "#4e5aa8"), }),
  pancakes: pancakes(1),
  bagel: plate(ellipse(120, 108, 66, 24, "#c98942"), ellipse(120, 100, 66, 24, "#fdfbf5"), ellipse(120, 86, 64, 27, "#dca05a"), ellipse(120, 84, 18, 7, "#a96d30"), dots([[84, 80], [98, 68], [120, 65], [144, 69], [158, 82], [140, 100], [100, 100]], 2.4, "#fff2d6")),
  salmonBagel: plate(ellipse(120, 110, 66, 23, "#c98942"), ellipse(120, 104, 66, 22, "#fdfbf5"), path("M52 100 Q70 84 88 98 Q106 82 124 98 Q142 82 160 98 Q178 86 188 100 Q160 116 120 114 Q76 114 52 100Z", "#f28e6c"), ellipse(120, 82, 62, 25, "#dca05a"), ellipse(120, 80, 17, 6, "#a96d30"), leaves([[178, 112, 20], [62, 112, -20]])),
  croissant: croissant(),
  almondCroissant: croissant(...[[100, 78, 20], [118, 70, -10], [138, 78, 40], [80, 96, 10], [158, 96, -30], [124, 92, 60]].map(([x = 0, y = 0, degrees = 0]) => turned(degrees, x, y, ellipse(x, y, 9, 4.5, "#fff2d9")))),
  painAuChocolat: plate(box(58, 74, 124, 54, "#e0a050", 20), ...[82, 106, 130, 154].map((x) => line(`M${x} 77 q8 24 0 48`, "#c98334", 3)), dots([[59, 92], [59, 110], [181, 92], [181, 110]], 7, COFFEE)),
  blueberryMuffin: muffin("#eebb72", "#4e5aa8"),
  cinnamonRoll: plate(ellipse(120, 94, 58, 40, "#e0a050"), line("M120 94 q10 -10 16 2 q2 16 -18 15 q-24 -3 -20 -24 q6 -22 32 -17 q30 8 23 34 q-10 22 -40 20", "#8a4b20", 5), path("M76 74 Q100 50 140 60 Q170 66 166 84 Q156 76 148 86 Q140 70 128 78 Q116 64 104 80 Q92 70 84 86 Q76 84 76 74Z", "#fffaf0", 'opacity=".9"')),
  bananaBread: slice("#e6bd7d", dots([[98, 64], [134, 60], [148, 88], [106, 96], [128, 112], [90, 112]], 5, "#8a5a2c"), ellipse(120, 82, 14, 14, "#fbe7a8")),
  cookie: plate(cookie(92, 100, 34), cookie(142, 88, 42)),
  brownie: plate(path("M120 54 L184 80 L120 106 L56 80Z", "#7a4a30"), path("M56 80 L120 106 L120 132 L56 106Z", "#5b3220"), path("M184 80 L120 106 L120 132 L184 106Z", "#4a2718"), ...[[100, 76], [124, 68], [142, 82], [118, 90]].map(([x = 0, y = 0]) => turned(x, x, y, ellipse(x, y, 8, 5, "#d9ab74")))),
  lemonTart: plate(path("M58 92 L70 124 Q72 130 80 130 L160 130 Q168 130 170 124 L182 92Z", CRUST), ellipse(120, 92, 62, 17, "#e0a858"), ellipse(120, 91, 54, 13, "#fbd74f"), ...[92, 120, 148].map((x) => path(`M${x - 15} 90 Q${x - 16} 74 ${x} 62 Q${x + 16} 74 ${x + 15} 90Z`, "#fffaf0")), dots([[92, 66], [120, 66], [148, 66]], 3, "#d2924a")),
  turkeyClub: sandwich(["#8fc063", "#f2b9a0", "#d9583c", "#fffaf0", "#8fc063"], CRUMB),
  caprese: sandwich(["#d9483c", "#fffdf6", LEAF, "#fffdf6"]),
  hamGruyere: sandwich(["#f9c74f", "#f0a0a0", "#f0a0a0", "#f9d77a"]),
  grilledCheese: sandwich(["#f9b934", "#fbd063", "#f9b934"], "#d9984a"),
  chickenPesto: sandwich([LEAF, "#f6e2c0", "#f6e2c0", "#8fc063"], "#dc9c50", "round"),
  veggie: sandwich(["#f6e2c0", "#d9583c", "#f9b934", "#8fc063"], "#b98246", "round"),
  tunaMelt: sandwich(["#f9b934", "#f3dcc6", "#f3dcc6", "#f9b934"], CRUMB),
  falafel: plate(turned(-24, 120, 90, box(62, 62, 122, 46, "#f0cf97", 22), box(62, 62, 62, 46, "#fdfaf5", 14), box(62, 76, 62, 8, "#f2a541", 0), ellipse(180, 85, 13, 22, "#fbf0d4"), dots([[180, 76], [178, 90]], 7, "#a9713f"), ellipse(186, 84, 5, 7, LEAF), ellipse(174, 84, 4, 5, "#d9483c"))),
  tomatoSoup: bowl("#e0552f", "#fbf4e6", line("M92 76 q14 -10 28 0 q14 10 28 0", "#fde3c8", 5), leaves([[122, 70, 20], [136, 68, -30]])),
  chickenSoup: bowl("#f3c257", "#7c83db", line("M82 76 q10 -8 20 0 q10 8 20 0 q10 -8 20 0", "#fff2cf", 5), dots([[100, 70], [142, 80]], 6, "#ee8a3c"), leaves([[130, 68, 10]])),
  caesar: bowl("#8fc063", "#d9d3ea", leaves([[90, 66, -20], [112, 58, 15], [138, 60, -15], [156, 70, 25], [120, 72, 0]], "#7db654"), ...[[102, 66, 12], [132, 72, -20], [146, 62, 30]].map(([x = 0, y = 0, degrees = 0]) => turned(degrees, x, y, box(x - 7, y - 7, 14, 13, "#e8b76a", 3)))),
  greek: bowl("#a9d08e", "#5f9ea0", leaves([[92, 68, -20], [146, 66, 20]]), dots([[106, 64], [140, 76]], 9, "#d9483c"), dots([[122, 74], [88, 78]], 6, "#4a3b5c"), turned(15, 122, 58, box(112, 50, 20, 14, "white", 3)), turned(-15, 152, 70, box(144, 64, 16, 12, "white", 3))),
  quinoa: bowl("#ecd9a8", "#e58a4e", dots([[94, 70], [108, 78], [100, 64]], 8, "#ee8a3c"), leaves([[140, 66, 20], [152, 74, -10], [132, 76, 0]], "#4f8a43"), dots([[120, 64], [124, 72], [116, 70]], 3, COFFEE)),
  saladBar: [ellipse(120, 142, 60, 5, PLATE), leaves([[86, 64, -35], [110, 50, 20], [136, 52, -15], [158, 66, 30], [120, 66, 0]]), dots([[98, 60], [146, 58]], 10, "#d9483c"), dots([[124, 56]], 8, "#f9c74f"), path("M62 70 L178 70 L166 136 Q165 142 158 142 L82 142 Q75 142 74 136Z", "#e8c79b"), shade("M156 70 L178 70 L166 136 Q165 142 158 142 L142 142Z"), box(58, 66, 124, 10, "#d9b17c", 4), ellipse(120, 108, 16, 16, "#fbf4e6"), leaves([[120, 108, -40]])].join(""),
  sideSalad: sized(0.85, bowl("#a9d08e", "#fbf4e6", leaves([[90, 68, -25], [116, 60, 15], [144, 66, -15], [126, 74, 20]]), dots([[104, 72], [136, 70]], 8, "#e9607d"), dots([[104, 72], [136, 70]], 5, "#fff0f3"))),
  berrySmoothie: glass(["#c9487a", "#b03a6c"], { ice: false, straw: "#7c83db", top: dots([[100, 40], [116, 34]], 9, "#4e5aa8") + ellipse(134, 38, 11, 12, "#d9405a"), }),
  greenSmoothie: glass(["#9cc35c", "#84b04a"], { ice: false, straw: "#f2a541", top: leaves([[104, 36, -30], [128, 32, 25]], "#4f8a43"), }),
  mangoSmoothie: glass(["#fbb13c", "#f79a2e"], { ice: false, straw: "#5f9ea0", top: path("M92 42 Q100 16 132 22 Q130 42 92 42Z", "#f9c74f"), }),
  orangeJuice: glass(["#fba834", "#f9952b"], { straw: "#8fb996", top: ellipse(156, 32, 16, 16, "#f28c28") + ellipse(156, 32, 12, 12, "#fdc270"), }),
  lemonade: glass(["#fbeaa0", "#f8df7c"], { straw: "#ef6f6c", top: ellipse(156, 32, 15, 15, "#f9c74f") + ellipse(156, 32, 11, 11, "#fdf0b4") + leaves([[98, 32, -30]]), }),
  gingerShot: sized(0.7, bottle("#f3b63f", "#5b3a29", "#fffaf0")),
  appleJuice: bottle("#e0a83c", "#6aa84f", "#fffaf0"),
  sparklingWater: bottle("#a9d6e5", "#3f7cac", "#fdfeff") + dots([[104, 62], [132, 68], [114, 128], [134, 126]], 3, "#eaf7fb"),
  hotChocolate: cup("#7a4a30", "#e9607d", [[104, 58], [122, 55], [136, 60]] .map(([x = 0, y = 0]) => box(x - 8, y - 5, 16, 10, "#fffaf5", 4)) .join("")),
  steamer: cup("#fdf3e0", "#8cb8e0", dots([[120, 61]], 4, "#e6c795")),
  miniPancakes: plate(...[[84, 112], [120, 116], [156, 112], [102, 98], [138, 98], [120, 82]].map(([x = 0, y = 0]) => ellipse(x, y + 5, 21, 11, "#c98942") + ellipse(x, y, 21, 11, "#f0bf78")), box(112, 70, 16, 9, "#ffe58a", 2)),
  peanutButter: plate(path("M66 122 L120 54 L174 122Z", CRUMB), path("M76 116 L120 62 L164 116Z", "#fbe6bf"), box(64, 118, 112, 6, "#b03a6c", 3), box(64, 123, 112, 6, "#b9803f", 3), box(62, 128, 116, 7, CRUMB, 3)),
  appleSlices: plate(...[0, 1, 2, 3].map((at) => turned(at * 9 - 14, 120, 150, path(`M${66 + at * 26} 122 Q${60 + at * 26} 72 ${92 + at * 26} 70 Q${98 + at * 26} 100 ${66 + at * 26} 122Z`, "#fff6d8", 'stroke="#d9405a" stroke-width="5"')))),
  kidsCheese: plate(...[0, 1, 2, 3].map((at) => box(64 + at * 29, 74, 24, 54, "#d9984a", 6) + box(64 + at * 29, 96, 24, 9, "#fbc52f", 2))),
  houseBlend: bag("#e9c79a", "#fffaf0"),
  espressoBlend: bag("#59463d", "#f2a541"),
  decaf: bag("#a8c5b0", "#fffaf0"),
  looseBeans: [ellipse(120, 142, 46, 5, PLATE), box(84, 14, 72, 14, "#b9803f", 5), path("M86 28 L154 28 Q168 34 168 50 L168 130 Q168 142 156 142 L84 142 Q72 142 72 130 L72 50 Q72 34 86 28Z", "#dcebf5"), box(78, 64, 84, 72, COFFEE, 10), bean(98, 78, 20, "#7a4a30"), bean(126, 74, -40, "#7a4a30"), bean(146, 92, 60, "#7a4a30"), bean(112, 100, -10, "#7a4a30"), bean(92, 118, 45, "#7a4a30"), bean(134, 120, 15, "#7a4a30")].join(""),
  teaTin: [ellipse(120, 142, 44, 5, PLATE), box(80, 42, 80, 99, "#5f9ea0", 8), shade("M140 42 L152 42 Q160 42 160 50 L160 133 Q160 141 152 141 L134 141Z"), box(76, 28, 88, 20, "#4a8386", 6), ellipse(120, 94, 26, 26, "#fbf4e6"), leaves([[114, 92, -40], [127, 96, 40]])].join(""),
  mug: [ellipse(120, 142, 46, 5, PLATE), line("M158 62 q34 -4 32 24 q-3 28 -36 26", "#5660ed", 11), path("M74 34 L166 34 L162 130 Q161 142 149 142 L91 142 Q79 142 78 130Z", "#5660ed"), shade("M146 34 L166 34 L162 130 Q161 142 149 142 L130 142Z"), ellipse(120, 34, 46, 9, "#3c45b8"), marigold(114, 92)].join(""),
  tumbler: [ellipse(120, 142, 32, 5, PLATE), path("M86 36 L154 36 L146 134 Q145 142 137 142 L103 142 Q95 142 94 134Z", "#2f6f73"), shade("M138 36 L154 36 L146 134 Q145 142 137 142 L128 142Z"), box(82, 24, 76, 14, "#24262e", 6), box(108, 12, 26, 14, "#24262e", 5), marigold(117, 88)].join(""),
  catering: plate(path("M54 122 Q56 58 120 56 Q184 58 186 122Z", "#c9ccd8"), path("M76 112 Q80 74 112 68", "none", 'stroke="white" stroke-width="7" stroke-linecap="round" opacity=".7"'), ellipse(120, 50, 9, 9, "#a4a8b8"), box(46, 120, 148, 10, "#a4a8b8", 5)),
};

/** A price tag. */
const tag = (text: string, color: string) =>
  turned(
    -8,
    120,
    80,
    path("M40 80 L76 36 Q82 30 90 30 L188 30 Q200 30 200 42 L200 118 Q200 130 188 130 L90 130 Q82 130 76 124Z", color),
    ellipse(74, 80, 9, 9, "white"),
    `<text x="143" y="95" fill="white" font-family="sans-serif" font-size="42" font-weight="700" text-anchor="middle">${text}</text>`,
  );

/**
 * The keys are the IDs of the discounts in exampleMenu, by which draw looks up the tag for each
 * discount that has a LOGO. The type takes any number, so the compiler doesn't notice a missing
 * entry, as it would with pictures, whose keys must match those of exampleProducts. A discount
 * that gets a LOGO there needs a tag here too, or the text "undefined" goes into its SVG.
 */
const discounts: Record<number, string> = {
  1: tag("10%", "#5f9ea0"),
  2: tag("50%", "#e58a4e"),
  3: tag("$1", "#7c83db"),
  4: tag("$3", "#d96c6c"),
  5: tag("Free", "#6aa84f"),
};

/** What stands where a record has no picture. */
const appIcon = `${box(48, 8, 144, 144, "#5660ed", 34)}<g transform="translate(-180 -140) scale(2.5)">${marigold(120, 88)}</g>`;

/** For receipts: black lines on nothing. */
const receiptLogo = [
  ...Array.from({ length: 12 }, (_, at) =>
    turned(at * 30, 120, 80, ellipse(120, 32, 11, 24, "none", 'stroke="black" stroke-width="4"')),
  ),
  ellipse(120, 80, 18, 18, "black"),
].join("");

/**
 * Works in two passes with one browser. The first puts the app icon, the receipt logo, the
 * products and the discount tags one after another on a wide page, saves each as a PNG with a
 * clear background and lets pngquant shrink it. The second puts the presets on a square page, each
 * on its own coloured ground. A drawing is just a string of SVG elements until a page shows it, so
 * a mistake in one appears in the picture and raises no error here.
 */
async function draw() {
  // Both pages below belong to this one browser, so it is started once and closed after the last
  // picture. The argument is Chromium's switch for running without its sandbox.
  const browser = await launchBrowser("--no-sandbox");
  // The same numbers as the viewBox below, so that one unit of a drawing is one CSS pixel and
  // nothing is stretched or cut. Change one and the other has to follow.
  const viewport = { width: 240, height: 160 };
  // Two device pixels for each CSS pixel: the files come out at 480 by 320, though the drawings
  // are laid out in 240 by 160.
  const page = await browser.newPage({ viewport, deviceScaleFactor: 2 });
  // Pairs the file name that a product's record holds with the drawing under the same key, so the
  // record decides where the picture goes. Object.entries gives its keys as plain strings, hence
  // the cast. It is sound because pictures is typed to have exactly the keys of exampleProducts: a
  // product added there without a drawing is a type error above, before anything runs.
  const products = Object.entries(exampleProducts).map(([name, { LOGO }]) => [
    LOGO,
    pictures[name as keyof typeof pictures],
  ]);
  // A discount without a LOGO gives an empty list, which flatMap drops. One with a LOGO gives a
  // list that holds one pair: flatMap takes off the outer brackets and the pair stays whole, in
  // the shape that products has. With single brackets the name and the drawing would end up as
  // separate entries.
  const tags = exampleMenu.discounts.flatMap(({ ID, LOGO }) => (LOGO ? [[LOGO, discounts[ID]]] : []));
  // All four sources are brought to the same pairs of file name and drawing, so one loop serves
  // them. If two records share a LOGO, the file is written twice and the later drawing stays.
  const files = [["appicon.png", appIcon], ["receiptLogo.png", receiptLogo], ...products, ...tags];
  // One at a time, since the drawings share a page: setContent replaces what the page showed
  // before, and run side by side they would be photographed in each other's place.
  for (const [name, drawing] of files) {
    // Without the zero margin the browser's default one would push the drawing down and to the
    // right and make it smaller. The SVG has no size of its own, so it takes the full width of the
    // page, 240, and its viewBox gives the height, 160. The body is left without a colour, because
    // the screenshot is to keep the background clear.
    await page.setContent(
      `<body style="margin:0"><svg viewBox="0 0 240 160" xmlns="http://www.w3.org/2000/svg">${drawing}</svg>`,
    );
    // Names are resolved against this script's folder and not the one it is started from, so the
    // command works from anywhere. The exclamation mark is for the compiler, which sees the pairs
    // as lists of unknown length.
    const file = join(__dirname, name!);
    // omitBackground leaves out the white that a browser paints behind a page, so the picture can
    // lie on any colour. The file has to be on disk before the next step, because pngquant reads
    // it from there and, with --force and --ext .png, writes its result over the same name. It
    // keeps at most 32 colours, which flat drawings can bear. pngquant must be installed: if it
    // can't be started or fails, execFileSync throws and the run ends there.
    writeFileSync(file, await page.screenshot({ omitBackground: true }));
    // A quarter of the size, and nobody sees the difference.
    execFileSync("pngquant", ["--force", "--ext", ".png", "--speed", "1", "32", file]);
  }
  // No deviceScaleFactor here, so a picture is 300 by 300 pixels, as large as its viewport. A page
  // of its own spares resizing the first one.
  const square = await browser.newPage({ viewport: { width: 300, height: 300 } });
  // The key is the end of the file's name with its extension, and the value is a pair of ground
  // colour and drawing, taken apart right in the loop.
  for (const [name, [ground, drawing]] of Object.entries(presets)) {
    // Preset drawings are laid out around 120, 80, like the wide ones, but shown in a square. The
    // viewBox runs from 20 to 220 across and from -20 to 180 down, so its middle is 120, 80 again:
    // 20 units are cut at either side and 20 are added above and below. What a preset draws left
    // of 20 or right of 220 is lost. At 300 pixels for 200 units, one unit is 1.5 pixels. The
    // ground is the body's colour and so fills the added strips as well.
    await square.setContent(
      `<body style="margin:0;background:${ground}"><svg style="display:block" viewBox="20 -20 200 200">${drawing}</svg>`,
    );
    // The extension in the path decides the format: "bakery.jpg" becomes
    // presets/default-product-bakery.jpg and is saved as JPEG, "logo.png" as PNG. The background
    // stays in, since each preset has its ground and JPEG knows no transparency.
    await square.screenshot({ path: join(__dirname, `presets/default-product-${name}`) });
  }
  // Must come after the last awaited screenshot. A browser left open would keep Node waiting and
  // the command would not return.
  await browser.close();
}

// Runs as soon as the file is loaded, so importing it would draw everything again. Shapes that
// other scripts need therefore belong in shapes.
draw();

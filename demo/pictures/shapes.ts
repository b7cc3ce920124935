// What the drawings are put together from, on a canvas of 240 by 160.

export const COFFEE = "#5b3a29";
/**
 * The colours are meant as the fill of the helpers below, which put them into the SVG text as they
 * stand.
 */
export const MILK = "#f6e7d2";
export const LATTE = "#c9986a";
export const LEAF = "#6aa84f";
export const CRUST = "#d2924a";
export const CRUMB = "#f2cf94";
export const PLATE = "#e6e4f0";

/**
 * Each helper returns plain SVG text, so pictures are built by joining strings, and what is joined
 * later covers what came earlier. The last argument goes into the tag unchanged and has to be
 * whole attributes.
 */
export const ellipse = (x: number, y: number, rx: number, ry: number, fill: string, more = "") =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}" ${more}/>`;
/**
 * Only rx is written. SVG takes ry from it, so the corners are evenly round, and a round of 0
 * makes them square.
 */
export const box = (x: number, y: number, width: number, height: number, fill: string, round = 4, more = "") =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${round}" fill="${fill}" ${more}/>`;
export const path = (d: string, fill: string, more = "") => `<path d="${d}" fill="${fill}" ${more}/>`;
export const line = (d: string, color: string, width: number) =>
  `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;
/**
 * Positive degrees turn clockwise, as y grows downwards in SVG. The point is the pivot, so a part
 * drawn around it stays in its place.
 */
export const turned = (degrees: number, x: number, y: number, ...parts: string[]) =>
  `<g transform="rotate(${degrees} ${x} ${y})">${parts.join("")}</g>`;
/**
 * The shift keeps the point (120, 142) where it is, so a drawing shrinks towards the middle of its
 * foot. At a scale of 0.5 the shift is (60, 71): 120 * 0.5 + 60 is 120 again, and 142 * 0.5 + 71
 * is 142.
 */
export const sized = (scale: number, ...parts: string[]) =>
  `<g transform="translate(${120 * (1 - scale)} ${142 * (1 - scale)}) scale(${scale})">${parts.join("")}</g>`;
export const dots = (places: [number, number][], radius: number, fill: string) =>
  places.map(([x, y]) => ellipse(x, y, radius, radius, fill)).join("");
/** The side away from the light. */
export const shade = (d: string) => path(d, "#20133a", 'opacity=".12"');

/**
 * The plate comes first so that the food covers it.
 */
export const plate = (...food: string[]) =>
  [ellipse(120, 134, 84, 13, PLATE), ellipse(120, 131, 62, 8, "#f4f3fa"), ...food].join("");

export const heart = path("M120 70 C96 62 106 50 120 58 C134 50 144 62 120 70Z", MILK);
export const fern = [54, 60, 66].map((y) => line(`M110 ${y} Q120 ${y + 5} 130 ${y}`, MILK, 3)).join("");

/** A cup on its saucer, seen a little from above. */
export function cup(drink: string, china = "#f2a541", art = "") {
  // Painted from back to front: the handle goes before the body, which hides both of its ends. The
  // drink's radii are 6 and 3 smaller than the rim's, which leaves a pale edge. Art isn't moved or
  // clipped, so it has to be drawn around (120, 61) to lie on the drink.
  return [
    ellipse(120, 137, 66, 11, PLATE),
    line("M162 78 q30 -6 26 16 q-5 22 -34 20", china, 9),
    path("M72 60 L80 114 Q84 136 106 136 L134 136 Q156 136 160 114 L168 60Z", china),
    shade("M146 60 L168 60 L160 114 Q156 136 134 136 L124 136 Q140 128 143 108Z"),
    ellipse(120, 60, 48, 14, "#fff7ea"),
    ellipse(120, 61, 42, 11, drink),
    art,
  ].join("");
}

/** A cold drink: its colours from top to bottom. */
export function glass(colors: string[], { ice = true, straw = "#ef6f6c", top = "" } = {}) {
  // The colours share 88 units from y = 48 down. An empty list makes this Infinity, which is then
  // never used, as there is no layer to draw.
  const height = 88 / colors.length;
  // Each layer is one unit higher than its share, and the next one covers the overlap, so that no
  // seam shows. Two colours have 44 each: the first runs from 48 to 93, the second from 92 to 137.
  const layers = colors.map((color, at) => box(80, 48 + at * height, 80, height + 1, color, 0));
  // Each cube turns about its own middle: 96 + 10 and 54 + 10 make (106, 64).
  const cubes = [
    turned(14, 106, 64, box(96, 54, 20, 20, "white", 4)),
    turned(-12, 132, 72, box(122, 62, 20, 20, "white", 4)),
  ];
  // The clipped group opens in the third entry and closes after the shine, so the ice between them
  // is cut to the glass too. Straw and topping stand outside it and may rise above the rim. An
  // empty straw or no ice leaves a falsy entry, which has to be filtered out, or the word "false"
  // would end up in the SVG.
  return [
    straw && line("M134 104 L150 12", straw, 6),
    `<clipPath id="glass"><path d="M84 26 L94 132 Q95 142 105 142 L135 142 Q145 142 146 132 L156 26Z"/></clipPath>`,
    `<g clip-path="url(#glass)">${box(80, 20, 80, 130, "#dcebf5", 0, 'opacity=".75"')}${layers.join("")}`,
    ice && `<g opacity=".55">${cubes.join("")}</g>`,
    `${box(92, 30, 7, 100, "white", 4, 'opacity=".35"')}</g>`,
    top,
  ]
    .filter(Boolean)
    .join("");
}

/**
 * The lowest mound reaches from y = 22 to 50, so it covers the glass's rim at 26 and the top of
 * the drink at 48.
 */
export const cream = [
  ellipse(120, 36, 38, 14, "#fffaf0"),
  ellipse(120, 24, 24, 11, "#fff4e2"),
  ellipse(120, 14, 10, 7, "#fffaf0"),
].join("");

/**
 * What lies on the content comes last and isn't clipped, so it may stick out over the rim.
 */
export function bowl(content: string, china: string, ...on: string[]) {
  return [
    ellipse(120, 140, 40, 6, PLATE),
    path("M56 74 Q60 140 104 140 L136 140 Q180 140 184 74Z", china),
    shade("M150 74 L184 74 Q180 140 136 140 L118 140 Q148 130 150 74Z"),
    ellipse(120, 74, 64, 19, "#fbf8f3"),
    ellipse(120, 75, 57, 15, content),
    ...on,
  ].join("");
}
export const leaves = (places: [number, number, number][], color = LEAF) =>
  places.map(([x, y, degrees]) => turned(degrees, x, y, ellipse(x, y, 15, 7, color))).join("");

/** Bread, what lies between, bread. */
export function sandwich(layers: string[], bread = CRUST, top: "round" | "flat" = "flat") {
  // The first layer lies lowest. Each is 11 high but only 9 above the one before, so they overlap
  // by 2. Every second one is 4 shorter at both ends: x runs from 60 to 180, then from 64 to 176.
  const stack = layers.map((color, at) => box(60 + (at % 2) * 4, 110 - at * 9, 120 - (at % 2) * 8, 11, color, 5));
  // The top edge of the uppermost layer, from which the upper bread and its marks are placed.
  // Three layers lie at 110, 101 and 92, and 110 - 27 + 9 is 92 too.
  const lid = 110 - layers.length * 9 + 9;
  const domed = `M62 ${lid} Q62 ${lid - 42} 120 ${lid - 42} Q178 ${lid - 42} 178 ${lid}Z`;
  return plate(
    box(62, 114, 116, 16, bread, 7),
    ...stack,
    top === "round" ? path(domed, bread) : box(62, lid - 18, 116, 19, bread, 8),
    top === "round"
      ? dots(
          [
            [96, lid - 26],
            [118, lid - 32],
            [142, lid - 27],
          ],
          2.6,
          CRUMB,
        )
      : [78, 102, 126, 150].map((x) => line(`M${x} ${lid - 14} l8 10`, "#a96d30", 3)).join(""),
  );
}

export const slice = (crumb: string, ...on: string[]) =>
  plate(
    path(
      "M70 126 L70 70 Q52 40 84 34 Q120 22 156 34 Q188 40 170 70 L170 126 Q170 132 162 132 L78 132 Q70 132 70 126Z",
      CRUST,
    ),
    path("M78 122 L78 68 Q62 46 88 42 Q120 32 152 42 Q178 46 162 68 L162 122Z", crumb),
    ...on,
  );

export const croissant = (...on: string[]) =>
  plate(
    path(
      "M44 122 Q34 96 66 74 Q92 50 120 50 Q148 50 174 74 Q206 96 196 122 Q190 130 182 122 Q168 106 146 108 Q120 112 94 108 Q72 106 58 122 Q50 130 44 122Z",
      "#e9ac5c",
    ),
    path("M66 74 Q92 50 120 50 Q148 50 174 74 Q146 62 120 62 Q94 62 66 74Z", "#f6ca88"),
    line("M62 78 Q66 98 58 120 M92 58 Q86 84 92 107 M148 58 Q154 84 148 107 M178 78 Q174 98 182 120", "#c47d2c", 4),
    line("M108 66 Q104 84 108 100 M132 66 Q136 84 132 100", "#d8933f", 3),
    ...on,
  );

/**
 * The folds of the paper lean inwards: each ends at 80% of its distance from x = 120, so 94 goes
 * to 99.2 and 146 to 140.8. The cake is painted after them and hides their upper ends.
 */
export const muffin = (cake: string, fruit: string) =>
  [
    ellipse(120, 140, 46, 6, PLATE),
    path("M78 84 L88 136 Q89 141 95 141 L145 141 Q151 141 152 136 L162 84Z", "#f4d9c6"),
    ...[94, 107, 120, 133, 146].map((x) => line(`M${x} 90 L${120 + (x - 120) * 0.8} 137`, "#dcb59a", 3)),
    path("M66 86 Q60 62 82 58 Q88 32 120 32 Q152 32 158 58 Q180 62 174 86 Q172 94 160 92 L80 92 Q68 94 66 86Z", cake),
    dots(
      [
        [96, 62],
        [118, 50],
        [142, 60],
        [108, 78],
        [132, 80],
        [156, 78],
      ],
      6,
      fruit,
    ),
  ].join("");

/**
 * Only the food is scaled, not the plate, and it keeps standing on it at any size. Each pancake is
 * 17 high and 16 above the last.
 */
export const pancakes = (size: number) =>
  plate(
    sized(
      size,
      ...[0, 1, 2].map((at) => box(62 + at * 2, 112 - at * 16, 116 - at * 4, 17, at % 2 ? "#e2a95c" : "#edbb73", 9)),
      path(
        "M72 82 Q120 70 168 82 Q166 92 158 90 L154 112 Q150 118 147 110 L144 92 L100 92 L98 104 Q94 110 91 103 L88 90 Q74 92 72 82Z",
        "#a85a1f",
      ),
      turned(-6, 120, 74, box(107, 66, 26, 14, "#ffe58a", 3)),
    ),
  );

export function bottle(drink: string, cap: string, label: string) {
  return [
    ellipse(120, 142, 34, 5, PLATE),
    box(107, 12, 26, 13, cap, 4),
    path(
      "M109 25 L131 25 L131 42 Q150 52 150 72 L150 132 Q150 141 141 141 L99 141 Q90 141 90 132 L90 72 Q90 52 109 42Z",
      drink,
    ),
    shade("M136 48 Q150 54 150 72 L150 132 Q150 141 141 141 L126 141 Q138 136 138 120Z"),
    box(90, 78, 60, 38, label, 0),
    ellipse(120, 97, 10, 10, drink),
  ].join("");
}

export const bean = (x: number, y: number, degrees: number, color = COFFEE) =>
  turned(degrees, x, y, ellipse(x, y, 12, 8, color), line(`M${x - 9} ${y} q9 4 18 0`, "#f0d9bd", 2));

export const bag = (paper: string, label: string) =>
  [
    ellipse(120, 142, 46, 5, PLATE),
    path("M82 34 L158 34 L164 136 Q164 142 157 142 L83 142 Q76 142 76 136Z", paper),
    shade("M140 34 L158 34 L164 136 Q164 142 157 142 L136 142Z"),
    box(80, 18, 80, 18, paper, 4),
    box(80, 30, 80, 5, "#00000022", 0),
    box(92, 62, 56, 50, label, 8),
    bean(113, 84, -30),
    bean(129, 92, 35),
  ].join("");

/**
 * One petal above the middle is turned in steps of 45 degrees. The disc comes last to cover the
 * petals' inner ends.
 */
export const marigold = (x: number, y: number) =>
  [0, 45, 90, 135, 180, 225, 270, 315]
    .map((degrees) => turned(degrees, x, y, ellipse(x, y - 12, 6, 9, "#f9c74f")))
    .join("") + ellipse(x, y, 7, 7, "#d9772b");

/**
 * All measures are shares of the size. At 20 the cookie is 40 wide and 36 high, and its chips have
 * a radius of 2.6.
 */
export const cookie = (x: number, y: number, size: number) =>
  `${ellipse(x, y, size, size * 0.9, "#d99f58")}${dots(
    [
      [x - size * 0.4, y - size * 0.3],
      [x + size * 0.25, y - size * 0.45],
      [x + size * 0.5, y + size * 0.1],
      [x - size * 0.1, y + size * 0.1],
      [x - size * 0.5, y + size * 0.35],
      [x + size * 0.2, y + size * 0.55],
    ],
    size * 0.13,
    COFFEE,
  )}`;

export const teaTag =
  line("M158 66 Q176 74 174 92", "#b9a78c", 2) + box(164, 92, 20, 22, "#fff2cf", 3) + ellipse(174, 103, 5, 5, LEAF);
export const berries: [number, number][] = [
  [92, 72],
  [106, 80],
  [120, 70],
  [134, 80],
  [148, 72],
];

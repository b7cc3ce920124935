// The pictures that a new product can be given without a photo.
import {
  bag,
  bean,
  berries,
  bowl,
  box,
  COFFEE,
  CRUMB,
  CRUST,
  cream,
  croissant,
  cup,
  dots,
  ellipse,
  glass,
  LEAF,
  leaves,
  line,
  marigold,
  PLATE,
  pancakes,
  path,
  plate,
  shade,
  sized,
  slice,
  turned,
} from "./shapes";

/**
 * Also the colour of the car's lamp and the small stars, which change with it.
 */
const CHEESE = "#fbd063";
/**
 * Besides toppings and sauce, it paints the car and a straw.
 */
const TOMATO = "#d9483c";
/**
 * Shared by the large star, the cup of the winner, a shot and the steam over the baking tin.
 */
const GOLD = "#f2b632";
/**
 * For the car's windows as well as the cocktail glass.
 */
const GLASS = "#dcebf5";
/**
 * Cutlery, the oven and the bar of the dumbbell.
 */
const STEEL = "#a4a8b8";
/**
 * The dark parts: tyres, the oven's window, the blackboard and the weights.
 */
const INK = "#3c4256";

// biome-ignore format: places
const toppings: [number, number][] = [[120, 42], [88, 60], [152, 62], [120, 82], [84, 100], [156, 102], [118, 120]];

/**
 * Three layers from the bottom up. Crust and sauce share the middle 120, 80, and their radii of 72
 * and 62 leave a rim of 10. The crust spans 48 to 192 across, well inside the 20 to 220 that the
 * square picture shows. The cuts of "wholepizza.jpg" rely on these numbers: 18 to 142 is 62 either
 * way from 80, so they stop at the rim.
 */
const wholePizza = (sauce: string, topping: string) =>
  ellipse(120, 80, 72, 72, CRUST) + ellipse(120, 80, 62, 62, sauce) + dots(toppings, 10, topping);

// biome-ignore format: a drawing
const pizzaSlice = (topping: string) =>
  turned(14, 120, 80, path("M66 30 Q120 6 174 30 L120 152Z", CHEESE), line("M66 30 Q120 6 174 30", CRUST, 16), dots([[102, 52], [140, 56], [118, 82], [121, 114]], 10, topping));

/**
 * The path has its upper tip 50 above 0, 0, so dividing by 50 makes size the distance from the
 * middle to that tip: a star at 112, 88 with size 54 is scaled by 1.08 and its tip is at 34. SVG
 * applies the transforms from right to left. With translate written after scale, the place would
 * be scaled too.
 */
const star = (x: number, y: number, size: number, fill: string) =>
  `<g transform="translate(${x} ${y}) scale(${size / 50})">${path("M0 -50 L14 -18 L48 -15 L22 8 L29 41 L0 23 L-29 41 L-22 8 L-48 -15 L-14 -18Z", fill)}</g>`;

/**
 * The upright and the foot of a glass, in one path. It starts at 92, while the bowls of the wine
 * and cocktail glasses reach down to 96, so it goes before them and its end disappears behind the
 * bowl. The foot reaches 22 to both sides of 120, where those bowls have their middle.
 */
const stem = line("M120 92 L120 138 M98 140 L142 140", "#b9cfdf", 6);

/**
 * x is the middle of the glass. The drink is a smaller shape with nearly the same slant, painted
 * on the white one, and leaves about 4 of white at each side as the wall. At the rim a glass is 48
 * wide, so with middles 56 apart, as in "shots.jpg", 8 stay free between two of them.
 */
const shot = (x: number, drink: string) =>
  path(`M${x - 24} 56 L${x + 24} 56 L${x + 17} 124 L${x - 17} 124Z`, "white") +
  path(`M${x - 19} 70 L${x + 19} 70 L${x + 14} 112 L${x - 14} 112Z`, drink);

/** By the end of their file's name: the colour of the ground, and the drawing. */
// biome-ignore format: a drawing a line
export const presets: Record<string, [ground: string, drawing: string]> = {
  "logo.png": ["#5660ed", `<g transform="translate(-240 -160) scale(3)">${marigold(120, 80)}</g>`],
  "bakery.jpg": ["#fff4df", croissant()],
  "beer.jpg": ["#e3f0e6", line("M150 58 h26 v50 h-26", "white", 10) + box(78, 40, 76, 102, "#f2a93b", 10) + line("M98 66 v58 M116 66 v58 M134 66 v58", "#f9cd7a", 6) + dots([[88, 38], [108, 30], [128, 32], [146, 40]], 16, "white")],
  "bowls.jpg": ["#f3e8f7", bowl("#8a4a8f", "#5f9ea0", dots(berries, 7, "#fbe7a8"), dots([[104, 66], [136, 66]], 6, "#d9405a"))],
  "bread.jpg": ["#f6efe4", plate(path("M50 122 Q44 56 120 54 Q196 56 190 122 Q120 134 50 122Z", CRUST), line("M84 92 l16 -22 M112 92 l16 -22 M140 94 l16 -22", CRUMB, 7))],
  "brunch.jpg": ["#e4f1f8", pancakes(1)],
  "cars.jpg": ["#e6eef9", path("M76 78 L94 44 L146 44 L168 78Z", TOMATO) + path("M90 76 L101 53 L140 53 L154 76Z", GLASS) + box(42, 74, 156, 38, TOMATO, 14) + dots([[80, 114], [160, 114]], 17, INK) + dots([[80, 114], [160, 114]], 7, PLATE) + box(184, 84, 14, 9, CHEESE)],
  "cocktails.jpg": ["#33305a", stem + path("M62 26 L178 26 L120 96Z", GLASS) + path("M76 38 L164 38 L120 88Z", "#f28e9c") + line("M150 10 L116 62", CRUMB, 3) + ellipse(124, 51, 9, 9, LEAF)],
  "dessert.jpg": ["#fde8ec", plate(path("M62 80 L178 60 L178 126 L62 130Z", "#7a4a30"), path("M62 98 L178 86 L178 100 L62 110Z", "#fffaf0"), path("M62 80 L146 42 Q172 46 178 60Z", "#f4a9ba"), ellipse(146, 42, 11, 11, "#d9405a"))],
  "espresso.jpg": ["#f3e6d8", cup("#3d2518", "#d96c6c") + bean(58, 132, -20) + bean(186, 136, 30)],
  "fork.jpg": ["#dff0ee", ellipse(120, 80, 48, 48, "white") + ellipse(120, 80, 34, 34, PLATE) + line("M52 66 V130 M42 34 V58 Q52 74 62 58 V34 M52 34 V60", STEEL, 5) + path("M184 32 Q202 48 196 88 L184 88Z", STEEL) + line("M187 84 V130", STEEL, 6)],
  "grabngo.jpg": ["#eaf4dc", line("M100 50 Q100 14 120 14 Q140 14 140 50", "#a96d30", 5) + path("M76 44 L164 44 L172 142 L68 142Z", "#e0b57c") + shade("M146 44 L164 44 L172 142 L148 142Z") + marigold(114, 96)],
  "otherbevs.jpg": ["#fff8d9", glass(["#7cc6de", "#5aa9d0"], { straw: TOMATO })],
  "greenpizza.jpg": ["#e3f2d9", pizzaSlice(LEAF)],
  "purplepizza.jpg": ["#ece3f7", pizzaSlice("#7d4fa3")],
  "redpizza.jpg": ["#fde4df", pizzaSlice(TOMATO)],
  "redpizzawhole.jpg": ["#fde4df", wholePizza(TOMATO, "#fffaf0") + leaves([[102, 78, 30], [140, 84, -40]])],
  "retail.jpg": ["#e8e9fb", bag("#5f9ea0", "#fffaf0")],
  "salad.jpg": ["#f1f7e3", bowl("#8fc063", "#e58a4e", leaves([[90, 66, -20], [114, 56, 15], [140, 58, -15], [156, 70, 25]]), dots([[104, 72], [136, 72]], 8, TOMATO))],
  "shots.jpg": ["#3d4a63", shot(64, GOLD) + shot(120, "#ef6f6c") + shot(176, "#8fc063")],
  "smoothies.jpg": ["#e0f5f0", glass(["#f28eb0", "#c9487a"], { ice: false, straw: "", top: cream })],
  "specials.jpg": ["#fff0d4", line("M84 120 L74 148 M156 120 L166 148", CRUST, 7) + box(64, 14, 112, 112, CRUST, 8) + box(72, 22, 96, 96, INK) + star(120, 54, 22, CHEESE) + line("M90 88 h60 M100 102 h40", "white", 5)],
  "stars.jpg": ["#292c4b", star(112, 88, 54, GOLD) + star(176, 34, 22, CHEESE) + star(56, 26, 14, CHEESE) + star(184, 128, 13, CHEESE)],
  "takebake.jpg": ["#fbe9dc", box(58, 18, 124, 124, STEEL, 10) + dots([[80, 34], [106, 34], [134, 34], [160, 34]], 6, "white") + box(70, 52, 100, 78, INK, 8) + sized(0.6, ellipse(120, 84, 66, 20, CRUST), ellipse(120, 80, 56, 14, TOMATO)) + line("M100 90 q-6 -8 0 -14 t0 -14 M120 90 q-6 -8 0 -14 t0 -14 M140 90 q-6 -8 0 -14 t0 -14", GOLD, 3)],
  "toast.jpg": ["#e9f0fa", slice(CRUMB, turned(12, 120, 80, box(104, 66, 32, 28, "#fff0a8")))],
  "wholepizza.jpg": ["#fff4df", wholePizza(CHEESE, TOMATO) + line("M120 18 V142 M66 49 L174 111 M66 111 L174 49", CRUST, 2)],
  "wine.jpg": ["#f6e4ea", stem + path("M90 14 L150 14 Q168 92 120 96 Q72 92 90 14Z", "white") + path("M90 48 L150 48 Q152 88 120 90 Q88 88 90 48Z", "#8e2444")],
  "winner.jpg": ["#e4e6fd", line("M86 32 H62 Q60 68 94 72 M154 32 H178 Q180 68 146 72", GOLD, 8) + path("M82 18 H158 Q160 92 120 96 Q80 92 82 18Z", GOLD) + box(112, 92, 16, 30, GOLD) + box(88, 120, 64, 22, COFFEE) + star(120, 52, 20, "white")],
  "workout.jpg": ["#e0f5f0", turned(-20, 120, 80, box(44, 74, 152, 12, STEEL, 6), box(56, 54, 16, 52, INK), box(74, 42, 18, 76, INK), box(148, 42, 18, 76, INK), box(168, 54, 16, 52, INK))],
};

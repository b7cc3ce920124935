// Draws the map of the café's town. Every tile holds the whole drawing, and shows its own part of it.
import { exampleLocation } from "@/records/examples";
import { streets } from "./seed/addresses";
import { makeDice } from "./seed/dice";
import {
  along,
  corner,
  count,
  directionOf,
  ferry,
  islands,
  parks,
  places,
  type Quarter,
  quarters,
  river,
  roads,
  type Spot,
  SQUEEZE,
  woods,
} from "./seed/town";

const COLORS = {
  water: "#cbdaf3",
  shallows: "#d8e4f7",
  land: "#f1f2ee",
  green: "#d2e8d8",
  blocks: "#e6e8ee",
  street: "#ffffff",
  road: "#ffeec2",
  roadside: "#e9d9ae",
  ferry: "#7d96c6",
  name: "#5f6984",
};

const TILE = 256;
const FONT = require.resolve("@expo-google-fonts/dm-sans/600SemiBold/DMSans_600SemiBold.ttf");

/**
 * As PNG, since tablets' maps draw no other kind, and in twice its size, for their fine screens. Zoom, column and row
 * count as on any map of the web.
 */
export async function drawTile(zoom: number, column: number, row: number): Promise<Buffer> {
  const { renderAsync } = await import("@resvg/resvg-js"); // only now: few back offices are ever asked for a map
  const world = TILE * 2 ** zoom;
  const latitude = (Number(exampleLocation.LATITUDE) * Math.PI) / 180;
  const x = column * TILE - ((Number(exampleLocation.LONGITUDE) + 180) / 360) * world;
  const y = row * TILE - ((1 - Math.asinh(Math.tan(latitude)) / Math.PI) / 2) * world;
  const frame = `M${x} ${y}h${TILE}v${TILE}h-${TILE}z`;
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${x} ${y} ${TILE} ${TILE}">${drawTown(zoom, frame)}</svg>`;
  const font = { fontFiles: [FONT], loadSystemFonts: false, defaultFontFamily: "DM Sans" };
  return (await renderAsync(drawing, { fitTo: { mode: "width", value: 2 * TILE }, font })).asPng();
}

/** The café lies at 0, 0. */
function drawTown(zoom: number, frame: string): string {
  const scale = (TILE * 2 ** zoom) / 36_000;
  const dots = ([north, east]: Spot) => `${(east * scale).toFixed(1)} ${((-north * scale) / SQUEEZE).toFixed(1)}`;
  const line = (spots: Spot[]) => `M${spots.map(dots).join("L")}`;
  /** Bends at each spot, without quite reaching it. */
  const curve = ([first, ...spots]: Spot[]) => {
    const bends = spots.slice(0, -1).map((spot, at) => `Q${dots(spot)} ${dots(between(spot, spots[at + 1]!))}`);
    return `M${dots(first!)}${bends.join("")}L${dots(spots.at(-1)!)}`;
  };
  const shore = (spots: Spot[]) => {
    const round = roughen(roughen(roughen([...spots, spots[0]!])));
    const start = between(round[0]!, round[1]!);
    return curve([start, ...round.slice(1), start]);
  };
  const outline = ([from, to, near, far]: Quarter) => line([...along(near, from, to), ...along(far, to, from)]);
  const grid = ([from, to, near, far]: Quarter) => [
    ...count(from, to).map((street) => line([corner(street, near), corner(street, far)])),
    ...count(near, far).map((avenue) => line(along(avenue, from, to))),
  ];

  const fill = (color: string, shapes: string[], more = "") => `<path fill="${color}" d="${shapes.join("")}" ${more}/>`;
  const draw = (color: string, width: number, lines: string[], more = "") =>
    fill("none", lines, `stroke="${color}" stroke-width="${width}" ${more}`);
  const write = (name: string, spot: Spot, size: number, turn = 0) =>
    `<text font-size="${size}" transform="translate(${dots(spot)}) rotate(${turn})" dy=".35em">${name}</text>`;

  const street = 1.5 * 1.6 ** (zoom - 13);
  /** All but the islands: streets may jut out of them, and end at the shore. */
  const sea = [frame, ...islands.map(shore)];
  return [
    '<g stroke-linecap="round" stroke-linejoin="round">',
    fill(COLORS.land, [frame]),
    fill(COLORS.green, woods.map(shore)),
    fill(COLORS.blocks, quarters.map(outline)),
    draw(COLORS.street, street, quarters.flatMap(grid)),
    fill(COLORS.green, parks.map(outline)),
    draw(COLORS.water, street * 3, [curve(river)]),
    draw(COLORS.roadside, street * 2 + 1.6, roads.map(curve)),
    draw(COLORS.road, street * 2, roads.map(curve)),
    draw(COLORS.shallows, scale / 3, islands.map(shore)),
    fill(COLORS.water, sea, 'fill-rule="evenodd"'),
    draw(COLORS.ferry, 1, [curve(ferry)], 'stroke-dasharray="5"'),
    `</g><g fill="${COLORS.name}" text-anchor="middle"`,
    ' stroke="white" stroke-width="3" stroke-linejoin="round" paint-order="stroke">',
    ...streets.flatMap(([name, , , number, avenue]) =>
      (zoom < 13 ? [] : zoom < 16 ? [1.2] : [0.5, 2.5]).map((further) =>
        write(name, corner(number, avenue + further), Math.min(zoom - 3, 13), -directionOf(number)),
      ),
    ),
    ...places.map(([name, spot]) => (zoom < 12 ? "" : write(name, spot, 14))),
    "</g>",
  ].join("");
}

const between = (a: Spot, b: Spot): Spot => [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2];

/** Puts a spot between each two, a little aside: what has few of them then looks grown, not drawn. */
function roughen(spots: Spot[]): Spot[] {
  const dice = makeDice(7);
  return spots.flatMap((spot, at) => {
    const next = spots[at + 1];
    if (!next) return [spot];
    const aside = (dice.roll() - 0.5) * 0.4;
    const [north, east] = between(spot, next);
    return [spot, [north + (next[1] - spot[1]) * SQUEEZE * aside, east - ((next[0] - spot[0]) / SQUEEZE) * aside]];
  });
}

import { rgbToHex } from "@/values/colors";

/** The hues of each family, in degrees. Brown and black have none of their own: they are any hue, dark. */
const DELIVERY_COLOR_GROUPS = {
  red: [-26, 18],
  blue: [179, 257],
  purple: [258, 282],
  brown: [0, 360],
  green: [63, 178],
  black: [0, 360],
  orange: [19, 46],
} as const;

/** For a new group or driver: "#" and six digits, dark enough to carry a white name. */
export function fetchRandomColor(): string {
  const families = Object.values(DELIVERY_COLOR_GROUPS);
  const [from, to] = families[Math.floor(Math.random() * families.length)]!;
  return toColor(between(from, to), between(0.45, 0.7));
}

/** For a new zone: any hue, bright enough to show on a map. */
export const fetchZoneColor = (): string => toColor(between(0, 360), between(0.75, 0.95));

const between = (from: number, to: number) => from + Math.random() * (to - from);

function toColor(hue: number, brightness: number): string {
  const channels = [5, 3, 1].map((shift) => {
    const sector = (shift + 6 + hue / 60) % 6;
    return Math.round(255 * brightness * (1 - 0.9 * Math.max(0, Math.min(sector, 4 - sector, 1))));
  });
  return `#${rgbToHex(channels.join()).toLowerCase()}`;
}

/** A fixed choice. New groups and drivers draw theirs by `fetchRandomColor`. */
// biome-ignore format: a palette reads best in rows
export const DELIVERY_COLORS = [
  "#bd1212", "#12bd95", "#0e5a37", "#299c10", "#ff7700", "#e84415", "#dc6944", "#572121",
  "#680000", "#ff4949", "#ff49b0", "#ff008d", "#ef74ff", "#e600ff", "#540097", "#a042e8",
  "#c97fff", "#2f7dc6", "#023768", "#6790b8", "#0081ff", "#0036ff", "#9d83ff", "#432f8b",
] as const;

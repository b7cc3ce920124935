const channels = (hex: string): number[] => {
  const color = Number.parseInt(hex.replace("#", ""), 16) || 0;
  return [(color >> 16) & 255, (color >> 8) & 255, color & 255];
};

const toHex = (colors: number[]): string =>
  colors.map((channel) => Math.min(Math.max(channel, 0), 255).toString(16).padStart(2, "0")).join("");

/** "#FF8000" is "255,128,0". */
export const hexToRgb = (hex: string): string => channels(hex).join(",");

/** "255, 128, 0" is "FF8000". */
export const rgbToHex = (rgb: string): string =>
  toHex(rgb.split(",").map((channel) => Number.parseInt(channel, 10) || 0)).toUpperCase();

/** Whether dark text is easier to read on it than white. */
export function isBright(hex: string): boolean {
  const [red = 0, green = 0, blue = 0] = channels(hex).map((channel) => {
    const share = channel / 255;
    return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue > 0.3;
}

/** Each channel times the factor, without a "#": "#FF8000" at a half is "804000". */
export const darken = (hex: string, factor = 0.5): string =>
  rgbToHex(
    channels(hex)
      .map((channel) => Math.round(channel * factor))
      .join(","),
  );

/** The same amount added to each channel, with a "#": -100 darkens, 100 lightens. */
export const bitwiseDarken = (hex: string, amount = 0.5): string =>
  `#${toHex(channels(hex).map((channel) => Math.trunc(channel + amount)))}`;

/** 0.1 + 0.2 is 0.3 here. */
export const withoutNoise = (figure: number): number => Number(figure.toFixed(6));

/** At most five characters, as far as cutting decimals gets it there. */
export function cutFigure(figure: number): string {
  const text = figure.toFixed(6);
  return String(Number(text.slice(0, Math.max(5, text.indexOf(".")))));
}

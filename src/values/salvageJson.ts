/**
 * What is whole of a damaged JSON text: all up to the last record or list that ends `depth` levels deep, or less deep.
 * Undefined when there is none.
 */
export function salvageJson(text: string, depth: number): unknown {
  const ends: { at: number; closers: string }[] = [];
  let closers = "";
  let isInText = false;
  for (let at = 0; at < text.length; at++) {
    const sign = text[at];
    if (isInText && sign === "\\") at++;
    else if (sign === '"') isInText = !isInText;
    else if (isInText) continue;
    else if (sign === "{" || sign === "[") closers = (sign === "{" ? "}" : "]") + closers;
    else if (sign === "}" || sign === "]") {
      closers = closers.slice(1);
      if (closers.length <= depth) ends.push({ at, closers });
    }
  }
  for (const { at, closers } of ends.reverse()) {
    try {
      return JSON.parse(text.slice(0, at + 1) + closers);
    } catch {} // the damage lies further ahead
  }
}

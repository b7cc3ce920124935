import type { Snapshots } from "./contracts";

/** What the library would find out anew for every label: the browser's own styles, and the fonts that it could load. */
const known = { defaultComputedStyles: new Map(), fontCssTexts: new Map<string, string>() };

export const snapshots: Snapshots = {
  density: () => 1,
  async take(view) {
    const [{ createContext, domToCanvas }] = await Promise.all([import("modern-screenshot"), document.fonts.ready]);
    const context = await createContext(view as unknown as HTMLElement, {
      scale: 1,
      timeout: 4000,
      includeStyleProperties: STYLES,
      onCloneEachNode: keepLayout,
      features: { copyScrollbar: false },
    });
    const canvas = await domToCanvas(Object.assign(context, known)).finally(() => context.sandbox?.remove());
    for (const [rule, css] of known.fontCssTexts) if (!css.includes("base64,")) known.fontCssTexts.delete(rule);
    return canvas.getContext("2d")!.getImageData(0, 0, canvas.width, canvas.height);
  },
};

/** Each box is copied with the size that it has. Sharing out the room again would lay lines over each other. */
function keepLayout(copy: Node) {
  if (!(copy instanceof HTMLElement)) return;
  copy.style.flex = "none";
  if (Number(copy.style.webkitLineClamp)) copy.style.display = "-webkit-box"; // or a cut text loses its ellipsis
}

const sides = (name: string) => ["top", "right", "bottom", "left"].map((side) => name.replace("*", side));

/** All that a view can set. Copying the browser's several hundred others takes most of a snapshot's time. */
const STYLES = [
  ...["*", "margin-*", "padding-*", "border-*-width", "border-*-style", "border-*-color"].flatMap(sides),
  ...["top-left", "top-right", "bottom-right", "bottom-left"].map((corner) => `border-${corner}-radius`),
  ...`display position box-sizing width height min-width min-height max-width max-height overflow-x overflow-y
    flex-direction flex-wrap align-items align-self align-content justify-content
    row-gap column-gap transform transform-origin opacity visibility z-index object-fit
    color background-color background-image background-size background-position background-repeat
    font-family font-size font-style font-weight line-height letter-spacing text-align text-decoration-line
    text-transform text-overflow white-space overflow-wrap -webkit-line-clamp -webkit-box-orient`.split(/\s+/),
];

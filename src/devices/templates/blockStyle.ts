// Only what the layout understands gets through: on a tablet an unknown word or colour would take the app down.

import { processColor, type TextStyle, type ViewStyle } from "react-native";
import { BLACK } from "@/ui/colors";
import type { Block } from "./blocks";

export const isRowBlock = ({ TYPE, DIRECTION }: Block): boolean => TYPE === "ROW" || DIRECTION === "ROW";

export function boxStyle(block: Block, isInRow = false): ViewStyle {
  const { TYPE, BACKGROUND, VERTICAL_ALIGN, HORIZONTAL_ALIGN } = block;
  const isRow = isRowBlock(block);
  const [along, across] = isRow ? [HORIZONTAL_ALIGN, VERTICAL_ALIGN] : [VERTICAL_ALIGN, HORIZONTAL_ALIGN];
  const grows = (along || across) && TYPE !== "TEXT" && !block.SHRINK;
  const border = numbers(block.BORDER);
  const radius = numbers(block.RADIUS);
  return {
    ...(isRow && { flexDirection: "row", flexWrap: "wrap" }),
    // Paper has no height to share out: below each other, boxes begin at their own.
    ...(TYPE === "CONTAINER" || block.FLEX ? { [isInRow ? "flex" : "flexGrow"]: 1 } : {}),
    ...(grows ? { flexGrow: 1, flexShrink: 1 } : {}),
    // Or a browser lets a long text stick out of its row, where a tablet breaks it.
    maxWidth: "100%",
    justifyContent: oneOf(along, [...ENDS, "space-between", "space-around", "space-evenly"]),
    alignItems: oneOf(across, [...ENDS, "stretch", "baseline"]),
    ...sides("padding*", numbers(block.PADDING)),
    ...sides("margin*", numbers(block.MARGIN)),
    ...(border.length === 4 && { ...sides("border*Width", border), borderColor: BLACK }),
    ...(radius.length === 1 && { borderRadius: radius[0] }),
    ...(typeof BACKGROUND === "string" && processColor(BACKGROUND) != null && { backgroundColor: BACKGROUND }),
  };
}

export function blockTextStyle({ TEXT }: Block): TextStyle {
  const size = Number(TEXT?.FONT_SIZE);
  return {
    flexShrink: 1,
    fontSize: size > 0 ? size : 12,
    fontWeight: String(TEXT?.FONT_WEIGHT || "400") as TextStyle["fontWeight"], // it only chooses the font's file
    textAlign: oneOf(TEXT?.TEXT_ALIGN, ["left", "center", "right", "justify"]),
  };
}

/** A picture's width or height. */
export const wholeUnits = (length: unknown): number => Math.max(0, Number.parseInt(String(length), 10) || 0);

const ENDS = ["flex-start", "center", "flex-end"] as const;

const oneOf = <const Word extends string>(word: unknown, known: Word[]) =>
  known.find((each) => each === String(word).toLowerCase());

/** None, unless all are numbers. */
function numbers(text: unknown): number[] {
  const all = String(text)
    .split(" ")
    .map((part) => Number.parseInt(part, 10));
  return all.every(Number.isFinite) ? all : [];
}

function sides(name: string, widths: number[]): ViewStyle {
  if (widths.length !== 1 && widths.length !== 4) return {};
  return Object.fromEntries(
    ["Top", "Right", "Bottom", "Left"].map((side, at) => [name.replace("*", side), widths[at] ?? widths[0]]),
  );
}

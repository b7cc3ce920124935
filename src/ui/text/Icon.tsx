import FontAwesome5 from "@expo/vector-icons/FontAwesome5";
import type { ComponentProps } from "react";
import { Center } from "../layout/Center";
import type { ContainerProps } from "../layout/Container";

export interface IconProps extends ContainerProps {
  /** As in Font Awesome 5. */
  name: string;
  size: number;
  color: string;
  solid?: boolean;
  /** What a tap on it does, for screen readers, where the glyph's name doesn't tell. */
  label?: string;
}

/** A glyph in a box. With `onTouch` it is a button. */
export function Icon({ name, size, color, solid, label, ...box }: IconProps) {
  const isButton = Boolean(box.onTouch ?? box.onPress);
  return (
    <Center {...(isButton && { room: true, "aria-label": label ?? meaningOf(name) })} {...box}>
      <FontAwesome5
        name={substitutes[name] ?? (name as GlyphName)}
        size={size}
        color={color}
        solid={solid}
        aria-hidden
      />
    </Center>
  );
}

/** What a button with this glyph alone is called. */
export const meaningOf = (name: string) => meanings[name] ?? name.replaceAll("-", " ");

type GlyphName = ComponentProps<typeof FontAwesome5>["name"];

/** Glyphs that the free font lacks. */
const substitutes: Record<string, GlyphName> = {
  abacus: "calculator",
  "bell-exclamation": "bell",
  "biking-mountain": "biking",
  "box-usd": "boxes",
  "comment-alt-lines": "comment-dots",
  digging: "hard-hat",
  exchange: "exchange-alt",
  "gift-card": "gift",
  pencil: "pencil-alt",
  "sack-dollar": "coins",
  ticket: "ticket-alt",
};

const meanings: Record<string, string> = {
  "arrow-left": "Back",
  bars: "Menu",
  cog: "Settings",
  times: "Close",
  "trash-alt": "Delete",
};

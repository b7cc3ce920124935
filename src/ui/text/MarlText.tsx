/*
 * Draws a `Text` in one of two font families, passing the caller's `style` to `textStyle` after
 * the family.
 */
import { Text, type TextProps } from "react-native";
import { textStyle } from "../fonts";

interface MarlTextProps extends TextProps {
  /** In DM Sans instead of Montserrat. */
  dm?: boolean;
}

export function MarlText({ dm, style, ...props }: MarlTextProps) {
  return <Text {...props} style={textStyle({ fontFamily: dm ? "DM Sans" : "Montserrat" }, style)} />;
}

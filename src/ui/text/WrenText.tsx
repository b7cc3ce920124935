import { Component, createRef, type ElementType, type ReactNode } from "react";
import { type StyleProp, Text, type TextProps, type TextStyle } from "react-native";
import { textStyle } from "../fonts";
import { Container, type ContainerProps } from "../layout/Container";

export interface WrenTextProps extends Omit<ContainerProps, "height" | "style"> {
  size?: number;
  /** Line height. */
  height?: number;
  color?: string;
  weight?: TextStyle["fontWeight"];
  thin?: boolean;
  extraLight?: boolean;
  light?: boolean;
  normal?: boolean;
  medium?: boolean;
  semiBold?: boolean;
  bold?: boolean;
  black?: boolean;
  text?: "center" | "left" | "right";
  /** At most so many; what is cut off ends in an ellipsis. */
  lines?: number;
  /** Drawn instead of a text, with `textProps`. */
  component?: ElementType;
  textProps?: TextProps & Record<string, unknown>;
  /** Of the text. The other props are those of the box around it. */
  style?: StyleProp<TextStyle>;
  children?: ReactNode;
}

/** A text in a box. */
export class WrenText extends Component<WrenTextProps> {
  private readonly element = createRef<{ focus?: () => void }>();

  focus = () => this.element.current?.focus?.();

  override render() {
    const { size, height, color, weight, text, lines, style, children, ...box } = this.props;
    const { component: Element = Text, textProps } = this.props;
    const look: TextStyle = {};
    if (height) look.lineHeight = height;
    if (size) look.fontSize = size;
    if (color) look.color = color;
    if (text) look.textAlign = text;
    look.fontWeight = weights.findLast(([flag]) => this.props[flag])?.[1] ?? weight;
    return (
      <Container {...box}>
        <Element
          ref={this.element}
          {...(lines && { numberOfLines: lines, ellipsizeMode: "tail" })}
          {...textProps}
          style={textStyle(look, style)}
        >
          {children}
        </Element>
      </Container>
    );
  }
}

/** The heaviest that is set counts. */
const weights = [
  ["thin", "100"],
  ["extraLight", "200"],
  ["light", "300"],
  ["normal", "400"],
  ["medium", "500"],
  ["semiBold", "600"],
  ["bold", "700"],
  ["black", "800"],
] as const;

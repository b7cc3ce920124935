import type { ReactNode, Ref } from "react";
import { type LayoutChangeEvent, type StyleProp, StyleSheet, View, type ViewProps, type ViewStyle } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { Touchable } from "../buttons/Touchable";

/** A box laid out by short props. The `style` wins over them; a 0 sets nothing, except as a place. */
export interface ContainerProps
  extends Pick<ViewProps, "testID" | "role" | "aria-label" | "aria-hidden" | "aria-checked" | "aria-selected"> {
  p?: number;
  px?: number;
  py?: number;
  pt?: number;
  pr?: number;
  pb?: number;
  pl?: number;
  m?: number;
  mx?: number;
  my?: number;
  mt?: number;
  mr?: number;
  mb?: number;
  ml?: number;
  border?: number;
  borderTop?: number;
  borderRight?: number;
  borderBottom?: number;
  borderLeft?: number;
  borderColor?: string;
  borderRadius?: number;
  width?: number;
  height?: number;
  flex?: boolean | number;
  justify?: keyof typeof justify;
  items?: keyof typeof items;
  background?: string;
  overflow?: "hidden";
  position?: "absolute" | "relative";
  top?: number;
  left?: number;
  right?: number;
  bottom?: number;
  /** Stacking order among siblings. */
  index?: number;
  /** Keeps clear of the status bar, the notch and the system's bars. Takes no taps. */
  safe?: boolean;
  /** A tap, with the box dimmed while it is pressed. */
  onTouch?: () => void;
  /** A tap that shows nothing. */
  onPress?: () => void;
  /** For a small box with a tap: see `Touchable`. */
  room?: boolean;
  onLayout?: (event: LayoutChangeEvent) => void;
  forwardedRef?: Ref<View>;
  style?: StyleProp<ViewStyle>;
  /** Writes the computed style to the console. */
  log?: boolean;
  children?: ReactNode;
}

export function Container(props: ContainerProps) {
  const style = boxStyle(props);
  if (props.log) console.log(style);
  const box = {
    ref: props.forwardedRef,
    onLayout: props.onLayout,
    testID: props.testID,
    role: props.role,
    "aria-label": props["aria-label"],
    "aria-hidden": props["aria-hidden"],
    "aria-checked": props["aria-checked"],
    "aria-selected": props["aria-selected"],
    style,
  };
  if (props.safe) return <SafeAreaView {...box}>{props.children}</SafeAreaView>;
  if (!props.onTouch && !props.onPress) return <View {...box}>{props.children}</View>;
  return (
    <Touchable
      {...box}
      role={props.role ?? "button"}
      onPress={props.onTouch ?? props.onPress}
      still={!props.onTouch}
      room={props.room}
    >
      {props.children}
    </Touchable>
  );
}

const justify = {
  start: "flex-start",
  end: "flex-end",
  center: "center",
  between: "space-between",
  around: "space-around",
  evenly: "space-evenly",
} as const;

const items = {
  start: "flex-start",
  end: "flex-end",
  center: "center",
  baseline: "baseline",
  stretch: "stretch",
} as const;

/** The props that set one style key as they are. */
const keys = {
  p: "padding",
  px: "paddingHorizontal",
  py: "paddingVertical",
  pt: "paddingTop",
  pr: "paddingRight",
  pb: "paddingBottom",
  pl: "paddingLeft",
  m: "margin",
  mx: "marginHorizontal",
  my: "marginVertical",
  mt: "marginTop",
  mr: "marginRight",
  mb: "marginBottom",
  ml: "marginLeft",
  border: "borderWidth",
  borderTop: "borderTopWidth",
  borderRight: "borderRightWidth",
  borderBottom: "borderBottomWidth",
  borderLeft: "borderLeftWidth",
  borderColor: "borderColor",
  borderRadius: "borderRadius",
  width: "width",
  height: "height",
  background: "backgroundColor",
  overflow: "overflow",
  position: "position",
  index: "zIndex",
} as const satisfies { [Prop in keyof ContainerProps]: keyof ViewStyle };

const places = ["left", "top", "right", "bottom"] as const;

function boxStyle(props: ContainerProps): ViewStyle {
  const style: Record<string, unknown> = {};
  for (const name in props) {
    const key = keys[name as keyof typeof keys];
    const value = props[name as keyof typeof keys];
    if (key && value) style[key] = value;
  }
  if (props.items) style.alignItems = items[props.items];
  if (props.justify) style.justifyContent = justify[props.justify];
  for (const place of places) if (props[place] !== undefined) style[place] = props[place];
  if (props.flex) style.flex = Number(props.flex);
  return props.style ? { ...style, ...StyleSheet.flatten(props.style) } : style;
}

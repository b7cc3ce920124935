import type { ReactNode } from "react";
import { type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import { COLORS, WHITE } from "../colors";
import { RADIUS } from "../sizes";
import { Icon, meaningOf } from "../text/Icon";
import { Touchable } from "./Touchable";

interface SquareProps {
  icon: string;
  buttonSize?: number;
  iconSize?: number;
  iconColor?: string;
  white?: boolean;
  light?: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

interface Props extends SquareProps {
  onPress: () => void;
  /** What it does, for screen readers, where the glyph's name doesn't tell. */
  label?: string;
  testID?: string;
  /** Of the touch area around the square. */
  containerStyle?: StyleProp<ViewStyle>;
}

/** A square with one glyph: menu, filter, settings, close. */
export const SquareButton = ({ onPress, label, testID, containerStyle, ...square }: Props) => (
  <Touchable room onPress={onPress} aria-label={label ?? meaningOf(square.icon)} testID={testID} style={containerStyle}>
    <Square {...square} />
  </Touchable>
);

/** The square alone, as part of something else that can be tapped. */
export const Square = ({
  icon,
  buttonSize = 64,
  iconSize = 24,
  white,
  iconColor = white ? COLORS.TEXT_LIGHT_BLACK : WHITE,
  light,
  style,
  children,
}: SquareProps) => (
  <View
    style={[
      styles.square,
      { width: buttonSize, height: buttonSize, backgroundColor: white ? WHITE : COLORS.ACCENT },
      style,
    ]}
  >
    <Icon name={icon} size={iconSize} color={iconColor} solid={!light} />
    {children}
  </View>
);

const styles = StyleSheet.create({
  square: { alignItems: "center", justifyContent: "center", borderRadius: RADIUS },
});

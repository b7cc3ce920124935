import type { ReactNode } from "react";
import type { StyleProp, ViewStyle } from "react-native";
import { COLORS } from "../colors";
import { Container } from "./Container";
import { Sides } from "./Sides";

interface Props {
  /** A list and what was chosen from it: see `Sides`. */
  sides?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** The dark ground of the screens with a list and its details. */
export const BackgroundScreen = ({ sides, containerStyle, children }: Props) => (
  <Container safe flex py={16} px={12} background={COLORS.NEW_BACKGROUND} style={containerStyle}>
    {sides ? <Sides>{children}</Sides> : children}
  </Container>
);

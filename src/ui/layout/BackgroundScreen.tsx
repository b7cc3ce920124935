import type { ReactNode } from "react";
import type { StyleProp, ViewStyle } from "react-native";
import { COLORS } from "../colors";
import { Container } from "./Container";

interface Props {
  /** Its parts stand side by side. */
  row?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** The dark ground of the screens with a list and its details. */
export const BackgroundScreen = ({ row, containerStyle, children }: Props) => (
  <Container
    safe
    flex
    py={16}
    px={12}
    background={COLORS.NEW_BACKGROUND}
    style={[row && { flexDirection: "row" }, containerStyle]}
  >
    {children}
  </Container>
);

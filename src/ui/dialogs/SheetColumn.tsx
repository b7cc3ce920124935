import { StyleSheet } from "react-native";
import { Container, type ContainerProps } from "../layout/Container";

/** Keeps what a sheet as wide as the window asks for together in its middle. */
export const SheetColumn = (props: ContainerProps) => (
  <Container px={16} {...props} style={[styles.column, props.style]} />
);

const styles = StyleSheet.create({ column: { width: "100%", maxWidth: 640, alignSelf: "center" } });

import { StyleSheet } from "react-native";
import { Container, type ContainerProps } from "./Container";

export const Row = (props: ContainerProps) => <Container {...props} style={[styles.row, props.style]} />;

const styles = StyleSheet.create({ row: { flexDirection: "row" } });

import { Container, type ContainerProps } from "./Container";

export const Center = (props: ContainerProps) => <Container items="center" justify="center" {...props} />;

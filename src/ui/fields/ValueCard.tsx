import { GRAY, MEDIUM_LINE } from "../colors";
import { Container, type ContainerProps } from "../layout/Container";
import { Row } from "../layout/Row";
import { Icon } from "../text/Icon";
import { WrenText } from "../text/WrenText";

interface Props extends ContainerProps {
  label: string;
  value: string;
  /** Without it the card only shows. */
  onTouch?: () => void;
}

/** A value under its label, in a frame that a tap opens to choose another. */
export const ValueCard = ({ label, value, onTouch, ...layout }: Props) => (
  <Row
    items="center"
    justify="between"
    px={14}
    py={10}
    border={1}
    borderColor={MEDIUM_LINE}
    borderRadius={7}
    onTouch={onTouch}
    {...layout}
  >
    <Container>
      <WrenText size={13} color={GRAY}>
        {label}
      </WrenText>
      <WrenText size={16} mt={4} medium>
        {value}
      </WrenText>
    </Container>
    {onTouch ? <Icon name="chevron-right" size={20} color={GRAY} /> : null}
  </Row>
);

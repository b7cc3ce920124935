import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { Touchable } from "../buttons/Touchable";
import { ACCENT_COLOR, BLACK, GRAY, LINE_WHITE, WHITE } from "../colors";
import { Container } from "../layout/Container";
import { Row } from "../layout/Row";
import { RADIUS } from "../sizes";
import { Icon, type IconProps } from "../text/Icon";
import { WrenText } from "../text/WrenText";
import { Frame } from "./Frame";
import { Sheet } from "./Sheet";

type ButtonIcon = Partial<IconProps> & Pick<IconProps, "name">;

interface Props {
  header?: {
    label?: string;
    /** Only the title, and a cross at its right. */
    twoColumn?: boolean;
    /** Draws a "Done" that gets the action to close the sheet with. */
    done?: (close: () => void) => void;
    right?: ReactNode;
    rightIcon?: ButtonIcon;
    rightIcons?: ButtonIcon[];
  };
  /** No line under the header. */
  hideBorder?: boolean;
  /** At the left a cross, an arrow back, or something else; the first of them that is set. */
  backTimes?: boolean;
  backArrow?: boolean;
  left?: ReactNode;
  leftIcons?: ButtonIcon[];
  leftIcon?: ButtonIcon;
  /** What it is called, for screen readers, where the header doesn't tell. */
  label?: string;
  height?: number;
  /** As high as it can be, whatever the height says. */
  max?: boolean;
  grabber?: boolean;
  onClose?: () => void;
  children?: ReactNode | (() => ReactNode);
}

/** A sheet at the bottom, as wide as the window. */
export class Modal extends Frame<Props> {
  override render() {
    const { max, grabber, onClose, header, children } = this.props;
    const height = max ? undefined : this.props.height;
    return (
      <Sheet
        ref={this.sheet}
        height={height}
        inset={{ top: height ? 0 : 100 }} // a low window may need all of its height
        backdropOpacity={0.9}
        onClosed={onClose}
        label={header?.label ?? this.props.label}
        style={styles.sheet}
      >
        {() => (
          <Container flex>
            {grabber && <View style={styles.grabber} />}
            {header && (header.twoColumn ? this.renderTitle() : this.renderHeader())}
            {typeof children === "function" ? children() : children}
          </Container>
        )}
      </Sheet>
    );
  }

  private renderTitle() {
    return (
      <Row items="center" pt={10} pl={16} pr={8}>
        <WrenText flex size={17} height={28} semiBold>
          {this.props.header?.label}
        </WrenText>
        <Icon name="times" size={20} color={BLACK} p={12} onTouch={this.close} />
      </Row>
    );
  }

  private renderHeader() {
    const { label } = this.props.header ?? {};
    return (
      <Row items="center" p={8} borderBottom={this.props.hideBorder ? 0 : 1} borderColor={LINE_WHITE}>
        <Row flex>{this.renderLeft()}</Row>
        <Container flex={2} items="center">
          {label ? (
            <WrenText my={12} size={18} height={24} text="center" semiBold>
              {label}
            </WrenText>
          ) : null}
        </Container>
        <Row flex justify="end">
          {this.renderRight()}
        </Row>
      </Row>
    );
  }

  private renderLeft() {
    const { backTimes, backArrow, left, leftIcons, leftIcon } = this.props;
    if (backTimes) return <Icon name="times" size={20} color={GRAY} p={12} onTouch={this.close} />;
    if (backArrow) return <Icon name="arrow-left" size={16} color={BLACK} p={12} onTouch={this.close} />;
    return left ?? renderIcons(leftIcons ?? leftIcon);
  }

  private renderRight() {
    const { done, right, rightIcons, rightIcon } = this.props.header ?? {};
    if (!done) return right ?? renderIcons(rightIcons ?? rightIcon);
    return (
      <Touchable room onPress={() => done(this.close)} style={styles.done}>
        <Container background={ACCENT_COLOR} borderRadius={6} px={12} py={5}>
          <WrenText size={15} height={20} color={WHITE} medium>
            Done
          </WrenText>
        </Container>
      </Touchable>
    );
  }
}

const renderIcons = (icons: ButtonIcon | ButtonIcon[] = []) =>
  [icons].flat().map((icon) => <Icon key={icon.name} size={16} color={BLACK} p={12} {...icon} />);

const styles = StyleSheet.create({
  sheet: { borderRadius: 0, borderTopLeftRadius: RADIUS, borderTopRightRadius: RADIUS },
  grabber: {
    alignSelf: "center",
    width: 48,
    height: 4,
    marginTop: 8,
    borderRadius: 100,
    backgroundColor: LINE_WHITE,
  },
  done: { paddingVertical: 6, paddingLeft: 12 },
});

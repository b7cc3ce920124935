/*
 * Draws a pill-shaped row with an optional spinner, a label and whatever children it gets. Its
 * look comes from props and from a small state that an owner switches through a ref. The two are
 * joined differently: the spinner shows if either asks for it, while the grey look needs both the
 * prop and the state.
 */
import { Component } from "react";
import { ACCENT_COLOR, DISABLED, PILL_WHITE, WHITE } from "../colors";
import { Container, type ContainerProps } from "../layout/Container";
import { Row } from "../layout/Row";
import { Spinner } from "../layout/Spinner";
import { WrenText } from "../text/WrenText";

interface PillButtonProps extends ContainerProps {
  label?: string;
  slim?: boolean;
  /** For work that whoever draws the button keeps track of. */
  loading?: boolean;
  /** Looks disabled until `enable()`. */
  disabled?: boolean;
}

/** Never drops a tap, loading and disabled or not: whoever needs that guards the handler. */
export class PillButton extends Component<PillButtonProps, { isLoading: boolean; isDisabled: boolean }> {
  /**
   * `isDisabled` starts true yet changes nothing without the `disabled` prop, so a plain button is
   * in colour from the start.
   */
  override state = { isLoading: false, isDisabled: true };

  startLoading = () => this.setState({ isLoading: true });
  /**
   * Takes back `startLoading` alone: the spinner stays while the `loading` prop is set.
   */
  stopLoading = () => this.setState({ isLoading: false });
  /**
   * Outlasts later renders: the button stays in colour, even with `disabled` still set, until
   * `disable()`.
   */
  enable = () => this.setState({ isDisabled: false });
  disable = () => this.setState({ isDisabled: true });

  override render() {
    // `box` is spread after the row's defaults, so a caller's `px` or `background` wins, over the
    // grey too.
    const { label, slim, loading, disabled, children, ...box } = this.props;
    const isGray = disabled && this.state.isDisabled;
    return (
      <Row
        px={24}
        py={slim ? 10 : 12}
        items="center"
        justify="between"
        background={isGray ? PILL_WHITE : ACCENT_COLOR}
        borderRadius={100}
        room
        {...box}
      >
        {(loading || this.state.isLoading) && (
          <Container mr={8}>
            <Spinner color={WHITE} size={16} />
          </Container>
        )}
        {label ? (
          <WrenText
            size={slim ? 14 : 18}
            height={slim ? 16 : 24}
            color={isGray ? DISABLED : WHITE}
            text="center"
            semiBold
            flex
          >
            {label}
          </WrenText>
        ) : null}
        {children}
      </Row>
    );
  }
}

import { Component } from "react";
import { StyleSheet } from "react-native";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, SHADOWS, WHITE } from "@/ui/colors";
import { Spinner } from "@/ui/layout/Spinner";
import { Icon } from "@/ui/text/Icon";

interface Props {
  icon: string;
  /** What it does, for screen readers. */
  label?: string;
  onPress: () => void;
}

/** A round button that floats over a page. It spins from a press until `stopLoading()`. */
export class CircleButton extends Component<Props, { loading: boolean }> {
  override state = { loading: false };

  stopLoading = () => this.setState({ loading: false });

  private readonly press = () => {
    if (this.state.loading) return;
    this.setState({ loading: true });
    this.props.onPress();
  };

  override render() {
    const { icon, label } = this.props;
    return (
      <Touchable aria-label={label} aria-busy={this.state.loading} onPress={this.press} style={styles.circle}>
        {this.state.loading ? <Spinner color={WHITE} size={26} /> : <Icon name={icon} size={26} color={WHITE} />}
      </Touchable>
    );
  }
}

export const styles = StyleSheet.create({
  circle: {
    width: 60,
    height: 60,
    borderRadius: 30,
    alignItems: "center",
    justifyContent: "center",
    backgroundColor: COLORS.ACCENT,
    boxShadow: SHADOWS.FLOATING_BUTTON,
  },
});

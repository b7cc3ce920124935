import { Component, type ReactNode } from "react";
import { type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from "react-native";
import { Spinner } from "../layout/Spinner";
import { Touchable } from "./Touchable";

export interface LoadingButtonProps {
  onPress: () => void;
  onLongPress?: () => void;
  /** For work that whoever draws the button keeps track of. */
  loading?: boolean;
  disabled?: boolean;
  icon?: ReactNode;
  containerStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  /** For screen readers, where the label doesn't tell. */
  "aria-label"?: string;
  testID?: string;
  children?: ReactNode;
}

/**
 * A button that spins and drops presses while its owner says so with `loading`, which is how the app does it, or from
 * `startLoading()` to `stopLoading()`. How it looks is each kind's own.
 */
export abstract class LoadingButton<Props extends LoadingButtonProps> extends Component<Props> {
  /** Not in the state, which changes too late for the second of two quick taps. */
  private isBusy = false;

  startLoading = () => this.setLoading(true);
  stopLoading = () => this.setLoading(false);
  isLoading = () => this.isBusy || this.props.loading === true;

  protected abstract look(): { frame: StyleProp<ViewStyle>; spinner: string; label: ReactNode };

  override render() {
    const { onPress, onLongPress, disabled, icon, testID } = this.props;
    const { frame, spinner, label } = this.look();
    return (
      <Touchable
        room
        disabled={disabled}
        onPress={() => this.isLoading() || onPress()}
        onLongPress={onLongPress && (() => this.isLoading() || onLongPress())}
        aria-busy={this.isLoading()}
        aria-label={this.props["aria-label"]}
        testID={testID}
        style={[styles.frame, frame]}
      >
        {icon}
        {this.isLoading() && <Spinner color={spinner} size={16} />}
        {label}
      </Touchable>
    );
  }

  private setLoading(isBusy: boolean) {
    this.isBusy = isBusy;
    this.forceUpdate();
  }
}

const styles = StyleSheet.create({
  frame: {
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: 12,
    paddingVertical: 14,
    paddingHorizontal: 40,
  },
});

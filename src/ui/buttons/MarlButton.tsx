import { Component } from "react";
import { type StyleProp, StyleSheet, type TextProps, type TextStyle, type ViewStyle } from "react-native";
import { BLACK, COLORS, WHITE } from "../colors";
import { Spinner } from "../layout/Spinner";
import { SPACE } from "../sizes";
import { MarlText } from "../text/MarlText";
import { Touchable, type TouchableProps } from "./Touchable";

const TYPES = {
  DEFAULT: "default",
  BLUE: "blue",
  OUTLINED: "outline",
  RED: "red",
  DELETE: "red",
  /** Only a look: it takes taps like the others. */
  DISABLED: "disabled",
  GRAY: "gray",
} as const;

interface Props {
  onPress?: () => void;
  /** One of `MarlButton.TYPES`. */
  type?: string;
  /** For work that whoever draws the button keeps track of. */
  loading?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
  containerProps?: TouchableProps;
  textStyle?: StyleProp<TextStyle>;
  textProps?: TextProps;
  children: string;
}

/** A coloured button with a spinner. It takes taps while it spins: work that mustn't run twice guards itself. */
export class MarlButton extends Component<Props, { loading: boolean }> {
  static readonly TYPES = TYPES;

  override state = { loading: false };

  startLoading = () => this.setState({ loading: true });
  stopLoading = () => this.setState({ loading: false });

  override render() {
    const { onPress, type = TYPES.DEFAULT, containerStyle, containerProps, textStyle, textProps } = this.props;
    const isLoading = this.state.loading || this.props.loading === true;
    const color = type === TYPES.OUTLINED ? BLACK : WHITE;
    return (
      <Touchable
        aria-busy={isLoading}
        {...containerProps}
        onPress={onPress}
        style={[styles.box, looks[type] ?? looks[TYPES.DEFAULT], containerStyle]}
      >
        <MarlText dm {...textProps} style={[styles.label, { color }, textStyle]}>
          {this.props.children}
        </MarlText>
        {isLoading && <Spinner color={WHITE} />}
      </Touchable>
    );
  }
}

const looks: Record<string, ViewStyle> = {
  [TYPES.DEFAULT]: { backgroundColor: COLORS.TAVE_MAIN },
  [TYPES.BLUE]: { backgroundColor: COLORS.BUTTON_BLUE },
  [TYPES.OUTLINED]: { borderWidth: 1, borderColor: COLORS.OUTLINE },
  [TYPES.RED]: { backgroundColor: COLORS.RED },
  [TYPES.DISABLED]: { backgroundColor: COLORS.BUTTON_DISABLED },
  [TYPES.GRAY]: { backgroundColor: COLORS.TAVE_GRAY },
};

const styles = StyleSheet.create({
  box: {
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: SPACE.XL,
    paddingVertical: 18,
    paddingHorizontal: 26,
    borderRadius: 20,
  },
  label: { fontSize: 20 },
});

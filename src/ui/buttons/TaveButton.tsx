import { StyleSheet } from "react-native";
import { COLORS, WHITE } from "../colors";
import { RADIUS } from "../sizes";
import { MarlText } from "../text/MarlText";
import { LoadingButton, type LoadingButtonProps } from "./LoadingButton";

interface Props extends LoadingButtonProps {
  /** White, with the label in the accent colour. */
  alt?: boolean;
  /** Paler. It still takes taps. */
  grayed?: boolean;
  /** For what takes something away. */
  remove?: boolean;
  /** Takes its share of the row. */
  flex?: boolean;
}

/** The framed button of forms, dialogs and screens. */
export class TaveButton extends LoadingButton<Props> {
  protected override look() {
    const { alt, grayed, disabled, remove, flex, containerStyle, textStyle, children } = this.props;
    const border = remove
      ? COLORS.TICKET_BACK
      : disabled
        ? COLORS.BUTTON_DISABLED
        : grayed
          ? FADED_ACCENT
          : COLORS.ACCENT;
    const backgroundColor = alt && !remove && !disabled ? WHITE : border;
    const color = alt ? COLORS.ACCENT : WHITE;
    return {
      frame: [styles.frame, { backgroundColor, borderColor: border }, flex && styles.flex, containerStyle],
      spinner: color,
      label: (
        <MarlText dm style={[styles.label, { color }, textStyle]}>
          {children}
        </MarlText>
      ),
    };
  }
}

const FADED_ACCENT = "#AAAFF5";

const styles = StyleSheet.create({
  frame: { borderWidth: 2, borderRadius: RADIUS },
  flex: { flex: 1 },
  label: { fontSize: 20, fontWeight: "700", textAlign: "center" },
});

/*
 * Works out the colours and sizes of a large block button from its flags and hands them to
 * `LoadingButton` as a frame, a spinner colour and a label. One chain of choices settles the main
 * colour, and ground and border then use it in different ways. The flags may be combined, so the
 * order in which they are looked at decides the result.
 */
import { StyleSheet } from "react-native";
import { COLORS, WHITE } from "../colors";
import { TaveText } from "../text/TaveText";
import { LoadingButton, type LoadingButtonProps } from "./LoadingButton";

interface Props extends LoadingButtonProps {
  /** Light grey. It still takes taps. */
  grayed?: boolean;
  selected?: boolean;
  /** For what takes something away. */
  remove?: boolean;
  /** White, with the label in the accent colour. */
  clear?: boolean;
  tallButton?: boolean;
  noPadding?: boolean;
}

/** The large block button of the checkout: tenders, tips, receipts. */
export class TaveroButton extends LoadingButton<Props> {
  protected override look() {
    const { grayed, selected, disabled, remove, clear, tallButton, noPadding, containerStyle, textStyle } = this.props;
    // The first flag that holds wins: a button both `remove` and `disabled` gets the colour of
    // `remove`. Null stands for the plain button, with an accent ground and a light grey border.
    const chosen = clear
      ? WHITE
      : remove
        ? COLORS.TICKET_BACK
        : disabled
          ? COLORS.BUTTON_DISABLED
          : selected
            ? COLORS.ACCENT
            : null;
    const color = grayed ? COLORS.TEXT_DARK_GRAY : WHITE;
    // Goes after `textStyle` in the label's style, so it beats a caller's colour; null leaves that
    // colour alone.
    const labelColor = clear ? COLORS.ACCENT : selected ? WHITE : null;
    // Later entries win, `containerStyle` last. `grayed` replaces the ground but not the border:
    // with `remove` it is light grey inside a `TICKET_BACK` border.
    return {
      frame: [
        styles.frame,
        tallButton && styles.tall,
        noPadding && styles.noPadding,
        { backgroundColor: grayed ? LIGHT_GRAY : (chosen ?? COLORS.ACCENT), borderColor: chosen ?? LIGHT_GRAY },
        containerStyle,
      ],
      spinner: color,
      label: this.props.children && (
        <TaveText style={[styles.label, { color }, textStyle, labelColor && { color: labelColor }]}>
          {this.props.children}
        </TaveText>
      ),
    };
  }
}

const LIGHT_GRAY = "#E6E6E6";

const styles = StyleSheet.create({
  frame: { height: 80, borderRadius: 3, marginBottom: 20 },
  tall: { height: 100 },
  noPadding: { paddingHorizontal: 0 },
  label: { fontSize: 24, fontWeight: "500", textAlign: "center" },
});

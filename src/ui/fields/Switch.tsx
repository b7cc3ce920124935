/*
 * Draws a track with a sliding knob that bears the word "on" or "off". Position, word and
 * `aria-checked` follow from `value` and no state is held, so a press moves nothing until the
 * caller passes the opposite value.
 */
import { memo } from "react";
import { StyleSheet, Text } from "react-native";
import { Touchable } from "../buttons/Touchable";
import { COLORS, WHITE } from "../colors";
import { textStyle } from "../fonts";
import { AnimatedView } from "../layout/AnimatedView";

interface Props {
  value: boolean;
  /**
   * `memo` compares it by identity: a function made anew on each render of the parent draws the
   * switch again too.
   */
  onPress: () => void;
  disabled?: boolean;
  /** What it switches, for screen readers. */
  label: string;
  /** Milliseconds from one end to the other. */
  duration?: number;
}

/** An on/off switch. It follows `value`: a tap only asks for the other one. */
export const Switch = memo(function Switch({ value, onPress, disabled, label, duration = 500 }: Props) {
  // Disabled goes first: the track is then grey whether on or off, and the knob's place and word
  // still tell which.
  const track = disabled ? COLORS.GRAYED_OUT : value ? COLORS.ACCENT : COLORS.SWITCH_TRACK;
  // The knob rests at the left inset, and its way to the right one is 70 - 2 * 5 - 32 = 28.
  const slide = {
    transform: [{ translateX: value ? WIDTH - 2 * INSET - KNOB : 0 }],
    transitionProperty: "transform",
    transitionDuration: `${duration}ms`,
  } as const;
  return (
    <Touchable
      still
      room
      role="switch"
      aria-label={label}
      aria-checked={value}
      disabled={disabled}
      onPress={onPress}
      style={[styles.track, { backgroundColor: track }, disabled && styles.disabled]}
    >
      <AnimatedView style={[styles.knob, slide]}>
        <Text style={textStyle(styles.word, { color: value && !disabled ? COLORS.ACCENT : COLORS.OUTLINE })}>
          {value ? "on" : "off"}
        </Text>
      </AnimatedView>
    </Touchable>
  );
});

/**
 * These must stay above `styles`, which reads them as the module loads; the component reads them
 * only when it renders.
 */
const WIDTH = 70;
const INSET = 5;
const KNOB = 32;

const styles = StyleSheet.create({
  track: { width: WIDTH, height: 40, borderRadius: 16, paddingHorizontal: INSET, justifyContent: "center" },
  // Its grey is that of a settings panel.
  disabled: { boxShadow: `inset 0 0 0 1px ${COLORS.BORDER}` },
  knob: {
    width: KNOB,
    height: KNOB,
    borderRadius: 12,
    alignItems: "center",
    justifyContent: "center",
    backgroundColor: WHITE,
  },
  word: { fontSize: 12, fontWeight: "700" },
});

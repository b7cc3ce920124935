import { type ReactNode, type Ref, useContext, useEffect, useRef } from "react";
import { Pressable, type StyleProp, StyleSheet, View, type ViewProps, type ViewStyle } from "react-native";
import { ignoreRelease } from "@/platform/press";
import { TOUCH } from "../sizes";
import { isStray, Moved } from "./strayTaps";

export interface TouchableProps extends Omit<ViewProps, "style" | "children"> {
  onPress?: () => void;
  onLongPress?: () => void;
  disabled?: boolean;
  /** Where the next screen has the same at the same place: a quick second tap is then meant for that one. */
  purpose?: string;
  /** Doesn't dim while it is pressed. */
  still?: boolean;
  /** For what is drawn small: takes taps on 44 points all the same. Not for rows that touch each other. */
  room?: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
  ref?: Ref<View>;
}

/** Whatever can be tapped. Handlers get no event, so `onPress={this.open}` opens with nothing. */
export function Touchable({ onPress, onLongPress, purpose, still, room, style, children, ...props }: TouchableProps) {
  const movedAt = useContext(Moved);
  const shown = useRef(Number.POSITIVE_INFINITY);
  useEffect(() => {
    shown.current = performance.now();
  }, []);
  return (
    <Pressable
      role="button"
      {...props}
      onPress={onPress && ((event) => isStray(event, { purpose, shown: shown.current, moved: movedAt() }) || onPress())}
      onLongPress={
        onLongPress &&
        (() => {
          ignoreRelease();
          onLongPress();
        })
      }
      style={still ? style : ({ pressed }) => [style, pressed && styles.pressed]}
    >
      {room && <View style={styles.room} />}
      {children}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  pressed: { opacity: 0.5 },
  room: {
    position: "absolute",
    top: "50%",
    left: "50%",
    width: "100%",
    height: "100%",
    minWidth: TOUCH,
    minHeight: TOUCH,
    transform: [{ translateX: "-50%" }, { translateY: "-50%" }],
  },
});

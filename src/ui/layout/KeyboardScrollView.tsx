import { type Ref, useEffect, useImperativeHandle, useRef } from "react";
import { ScrollView, type ScrollViewProps, TextInput, View } from "react-native";
import { useKeyboard } from "./useKeyboard";

/** Between a focused field and the keyboard. */
const SPARE = 24;

/** Scrolls the field that is typed in above the on-screen keyboard. */
export function KeyboardScrollView({ ref, children, ...props }: ScrollViewProps & { ref?: Ref<ScrollView> }) {
  const view = useRef<ScrollView>(null);
  const offset = useRef(0);
  const keyboard = useKeyboard();
  useImperativeHandle(ref, () => view.current!, []);

  useEffect(() => {
    if (!keyboard.height) return;
    TextInput.State.currentlyFocusedInput()?.measureInWindow((_x, y, _width, height) => {
      const covered = y + height + SPARE - keyboard.screenY;
      if (covered > 0) view.current?.scrollTo({ y: offset.current + covered });
    });
  }, [keyboard]);

  return (
    <ScrollView
      keyboardShouldPersistTaps="handled"
      {...props}
      ref={view}
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => {
        offset.current = nativeEvent.contentOffset.y;
      }}
    >
      {children}
      <View style={{ height: keyboard.height }} />
    </ScrollView>
  );
}

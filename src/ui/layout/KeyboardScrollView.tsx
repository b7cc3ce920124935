import { type Ref, useEffect, useImperativeHandle, useRef, useState } from "react";
import { Keyboard, ScrollView, type ScrollViewProps, TextInput, View } from "react-native";

/** Between a focused field and the keyboard. */
const SPARE = 24;

/** Scrolls the field that is typed in above the on-screen keyboard. */
export function KeyboardScrollView({ ref, children, ...props }: ScrollViewProps & { ref?: Ref<ScrollView> }) {
  const view = useRef<ScrollView>(null);
  const offset = useRef(0);
  const [keyboard, setKeyboard] = useState({ height: 0, screenY: 0 });
  useImperativeHandle(ref, () => view.current!, []);

  useEffect(() => {
    const subscriptions = [
      Keyboard.addListener("keyboardDidShow", ({ endCoordinates }) => setKeyboard(endCoordinates)),
      Keyboard.addListener("keyboardDidHide", () => setKeyboard({ height: 0, screenY: 0 })),
    ];
    return () => {
      for (const subscription of subscriptions) subscription.remove();
    };
  }, []);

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

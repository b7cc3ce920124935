import { type Ref, useCallback, useEffect, useImperativeHandle, useRef } from "react";
import { ScrollView, type ScrollViewProps, TextInput, View } from "react-native";
import { Revealing } from "./Reveal";
import { useKeyboard } from "./useKeyboard";

/** Between a focused field and the keyboard. */
const SPARE = 24;
/** Above what is scrolled back to: a message needs its field. */
const CONTEXT = 180;

/** Scrolls the field that is typed in above the on-screen keyboard, and a `Reveal` into sight. */
export function KeyboardScrollView({ ref, children, ...props }: ScrollViewProps & { ref?: Ref<ScrollView> }) {
  const view = useRef<ScrollView>(null);
  const offset = useRef(0);
  const height = useRef(0);
  const keyboard = useKeyboard();
  useImperativeHandle(ref, () => view.current!, []);

  useEffect(() => {
    if (!keyboard.height) return;
    TextInput.State.currentlyFocusedInput()?.measureInWindow((_x, y, _width, height) => {
      const covered = y + height + SPARE - keyboard.screenY;
      if (covered > 0) view.current?.scrollTo({ y: offset.current + covered });
    });
  }, [keyboard]);

  const reveal = useCallback((target: View) => {
    // Both sides have it; the types know only a prop for it, which a browser lacks.
    const content = (view.current as { getInnerViewRef?(): View } | null)?.getInnerViewRef?.();
    if (!content) return;
    target.measureLayout(content, (_x, top, _width, size) => {
      const lowest = top + size + SPARE - height.current;
      const y = top < offset.current ? Math.max(top - CONTEXT, 0) : Math.max(offset.current, lowest);
      if (y !== offset.current) view.current?.scrollTo({ y, animated: false });
    });
  }, []);

  return (
    <ScrollView
      keyboardShouldPersistTaps="handled"
      persistentScrollbar // what ends at the edge of a small screen would look complete
      {...props}
      ref={view}
      onLayout={(event) => {
        height.current = event.nativeEvent.layout.height;
        props.onLayout?.(event);
      }}
      scrollEventThrottle={16}
      onScroll={(event) => {
        offset.current = event.nativeEvent.contentOffset.y;
        props.onScroll?.(event);
      }}
    >
      <Revealing value={reveal}>{children}</Revealing>
      <View style={{ height: keyboard.height }} />
    </ScrollView>
  );
}

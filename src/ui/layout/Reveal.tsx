import { createContext, type ReactNode, useContext, useRef } from "react";
import { View } from "react-native";

/** Given by the `KeyboardScrollView` around: scrolls until this view is in sight. */
export const Revealing = createContext<(view: View) => void>(() => {});

/** Comes into sight when it appears or grows. Without children it marks a place, which then does. */
export function Reveal({ children }: { children?: ReactNode }) {
  const reveal = useContext(Revealing);
  const view = useRef<View>(null);
  const height = useRef<number>(null);
  return (
    <View
      ref={view}
      onLayout={({ nativeEvent: { layout } }) => {
        if (view.current && layout.height !== height.current) reveal(view.current);
        height.current = layout.height;
      }}
    >
      {children}
    </View>
  );
}

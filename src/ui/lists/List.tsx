import { FlashList, type FlashListProps, type FlashListRef } from "@shopify/flash-list";
import { createContext, type Ref, useContext } from "react";
import { type LayoutChangeEvent, View, type ViewProps } from "react-native";
import { logConsole } from "@/backoffice/log";
import { Standing } from "../buttons/Standing";
import { usePlaces } from "./usePlaces";

const NONE: never[] = [];
const Places = createContext<readonly number[]>(NONE);

interface Props<Item> extends FlashListProps<Item> {
  /** What the rows answer: see `usePlaces`. */
  question?: string | boolean;
  ref?: Ref<FlashListRef<Item>>;
}

/** Draws only the rows in sight. One that news have just moved takes no tap: that was meant for what lay there before. */
export const List = <Item,>({ question, ...props }: Props<Item>) => (
  <Places value={usePlaces(props.data ?? NONE, props.keyExtractor ?? ((_, index) => index), question)}>
    <FlashList CellRendererComponent={Cell} overrideProps={AT_ONCE} drawDistance={SPARE} {...props} />
  </Places>
);

/** By itself it draws its first rows in twos, and lays out the whole screen after each two. */
const AT_ONCE = { initialDrawBatchSize: 20 };
/** So far beyond its edges it draws rows ahead, as it does by itself on a tablet: in a browser that would be twice as far. */
const SPARE = 250;

/**
 * A row's size may be told when a search has taken the row away already. `FlashList` looks it up all the same and throws,
 * outside of any screen: a tablet would close the app.
 */
function Cell({ onLayout, children, index, ...props }: ViewProps & { index: number }) {
  const since = useContext(Places)[index]!;
  const tellSize = (event: LayoutChangeEvent) => {
    try {
      onLayout?.(event);
    } catch (failure) {
      logConsole("The size of a row that is gone", failure);
    }
  };
  return (
    <View {...props} onLayout={tellSize}>
      <Standing since={since}>{children}</Standing>
    </View>
  );
}

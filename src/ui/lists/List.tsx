import { FlashList, type FlashListProps, type FlashListRef } from "@shopify/flash-list";
import type { Ref } from "react";
import { type LayoutChangeEvent, View, type ViewProps } from "react-native";
import { logConsole } from "@/backoffice/log";

/** Draws only the rows in sight. */
export const List = <Item,>(props: FlashListProps<Item> & { ref?: Ref<FlashListRef<Item>> }) => (
  <FlashList CellRendererComponent={Cell} overrideProps={AT_ONCE} {...props} />
);

/** By itself it draws its first rows in twos, and lays out the whole screen after each two. */
const AT_ONCE = { initialDrawBatchSize: 20 };

/**
 * A row's size may be told when a search has taken the row away already. `FlashList` looks it up all the same and throws,
 * outside of any screen: a tablet would close the app.
 */
function Cell({ onLayout, ...props }: ViewProps) {
  const tellSize = (event: LayoutChangeEvent) => {
    try {
      onLayout?.(event);
    } catch (failure) {
      logConsole("The size of a row that is gone", failure);
    }
  };
  return <View {...props} onLayout={tellSize} />;
}

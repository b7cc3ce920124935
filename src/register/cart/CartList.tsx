import type { FlashListRef, ListRenderItem } from "@shopify/flash-list";
import { useCallback, useEffect, useMemo, useRef, useState } from "react";
import type { LineItem, TicketDiscount } from "@/records/tickets";
import { List } from "@/ui/lists/List";
import { isEqual } from "@/values/isEqual";
import { CartDiscount } from "./CartDiscount";
import { CartItem } from "./CartItem";

interface Props {
  items: LineItem[];
  discounts: TicketDiscount[];
  onPressItem: (item: LineItem) => void;
  onPressDiscount: (discount: TicketDiscount) => void;
}

interface Entry {
  key: string;
  line?: LineItem;
  discount?: TicketDiscount;
}

/** The lines of the cart and, below them, its discounts. Only those in view are drawn, and anew only when they change. */
export function CartList({ items, discounts, onPressItem, onPressDiscount }: Props) {
  const list = useRef<FlashListRef<Entry>>(null);
  const [keepSame] = useState(makeKeeper);
  const entries = useMemo(
    () => keepSame([...items.map(entryOfLine), ...discounts.map(entryOfDiscount)]),
    [items, discounts, keepSame],
  );
  const shown = useRef(entries);

  // Pricing sorts the lines: a new one can be anywhere, and the cashier wants to see that it is there.
  useEffect(() => {
    const known = new Set(shown.current.map(({ key }) => key));
    shown.current = entries;
    const added = entries.flatMap(({ key }, place) => (known.has(key) ? [] : [place]));
    if (added.length === 1) showRow(list.current!, added[0]!);
  }, [entries]);

  const renderItem: ListRenderItem<Entry> = useCallback(
    ({ item: { line, discount } }) => (
      <>
        {line && <CartItem item={line} onPress={onPressItem} />}
        {discount && <CartDiscount item={discount} onPress={onPressDiscount} />}
      </>
    ),
    [onPressItem, onPressDiscount],
  );
  return (
    <List
      ref={list}
      data={entries}
      keyExtractor={keyOf}
      getItemType={typeOf}
      renderItem={renderItem}
      drawDistance={100}
    />
  );
}

/** Scrolls as far as it takes. The list's own way draws most rows anew. */
function showRow(list: FlashListRef<Entry>, place: number) {
  const row = list.getLayout(place);
  if (!row) return;
  const top = list.getAbsoluteLastScrollOffset();
  const lowest = row.y + row.height - list.getWindowSize().height;
  if (top < lowest || top > row.y) list.scrollToOffset({ offset: top < lowest ? lowest : row.y, animated: false });
}

const keyOf = ({ key }: Entry) => key;
const typeOf = ({ line }: Entry) => (line ? "line" : "discount");

const entryOfLine = (line: LineItem): Entry => ({ key: `line ${line.ID}`, line });
/** Automatic ones have no `ID`. */
const entryOfDiscount = (discount: TicketDiscount, place: number): Entry => ({
  key: `discount ${discount.ID ?? place}`,
  discount,
});

/** Pricing makes all lines anew, and most hold what they held: gives back the earlier entries of these. */
function makeKeeper() {
  let last = new Map<string, Entry>();
  return (entries: Entry[]): Entry[] => {
    const kept = entries.map((entry) => {
      const before = last.get(entry.key);
      return before && isEqual(before, entry) ? before : entry;
    });
    last = new Map(kept.map((entry) => [entry.key, entry]));
    return kept;
  };
}

import { startTransition, useEffect, useMemo, useState } from "react";
import { shallowEqual, useSelector } from "react-redux";
import type { Product } from "@/records/menu";
import { locationSetting } from "@/records/settings";
import type { RootState } from "@/store/reducer";
import { isCategory, isDashboard, MenuPages, shownPage } from "./menuPages";
import PageEditor from "./PageEditor";
import { ProductGrid } from "./ProductGrid";

interface Props {
  onPress: (product: Product) => void;
  onLongPress: (product: Product) => void;
}

const pick = ({ menu, register, cart, shop }: RootState) => ({
  products: menu.products,
  categories: menu.categories,
  placements: menu.dashboard.products,
  page: shownPage(register.category, menu),
  search: register.search,
  grid: register.grid,
  columns: Number.parseInt(locationSetting(shop.settings, "REGISTER_COLUMNS"), 10) || 4,
  isEditing: cart.edit,
});

/** The products of the page that is chosen, or those that answer the search. */
export function ProductPage({ onPress, onLongPress }: Props) {
  const { products, categories, placements, page, columns, grid, isEditing, ...register } = useSelector(
    pick,
    shallowEqual,
  );
  const search = useSettled(register.search.trim());
  const minute = Math.floor(Date.now() / 60_000);
  const pages = useMemo(() => new MenuPages(products, categories, minute * 60_000), [products, categories, minute]);
  const listed = useMemo(() => pages.list(page, search, placements), [pages, page, search, placements]);

  const list = (
    <ProductGrid
      products={listed}
      columns={grid ? columns : null}
      question={`${page} ${search}`}
      onPress={onPress}
      onLongPress={onLongPress}
    />
  );
  if (!isEditing || !(isCategory(page) || isDashboard(page))) return list;
  return (
    <PageEditor
      key={page}
      page={page}
      products={listed}
      columns={columns}
      onPress={onPress}
      found={search ? list : null}
    />
  );
}

const PAUSE_MS = 150;

/** A search as it is once typing pauses: to find and draw products after each letter would hold up the next one. */
function useSettled(search: string): string {
  const [settled, settle] = useState(search);
  useEffect(() => {
    const timer = setTimeout(() => startTransition(() => settle(search)), search ? PAUSE_MS : 0);
    return () => clearTimeout(timer);
  }, [search]);
  return search && settled;
}

import { useMemo } from "react";
import { shallowEqual, useSelector } from "react-redux";
import { officeTime } from "@/backoffice/officeTime";
import { MINUTE } from "@/records/common";
import type { Product } from "@/records/menu";
import { locationSetting } from "@/records/settings";
import type { RootState } from "@/store/reducer";
import { useFuzzySearch } from "@/ui/lists/useFuzzySearch";
import { BY_NAME, isCategory, isDashboard, MenuPages, shownPage } from "./menuPages";
import PageEditor from "./PageEditor";
import { ProductGrid } from "./ProductGrid";
import { useColumns } from "./useColumns";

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
  chosenColumns: Number.parseInt(locationSetting(shop.settings, "REGISTER_COLUMNS"), 10) || 4,
  isEditing: cart.edit,
});

/** The products of the page that is chosen, or those that answer the search. */
export function ProductPage({ onPress, onLongPress }: Props) {
  const { products, categories, placements, page, chosenColumns, grid, isEditing, ...register } = useSelector(
    pick,
    shallowEqual,
  );
  const columns = useColumns(chosenColumns);
  const minute = Math.floor(officeTime() / MINUTE);
  const pages = useMemo(
    () => new MenuPages(products, categories, minute * MINUTE, isEditing),
    [products, categories, minute, isEditing],
  );
  const found = useFuzzySearch(pages.all, register.search, BY_NAME);
  const search = found?.search ?? "";
  const listed = useMemo(() => pages.list(page, found?.items ?? null, placements), [pages, page, found, placements]);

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
      list={list}
      isSearch={search !== ""}
    />
  );
}

/*
 * Draws a search box and a category dropdown above a list that the caller renders. The caller
 * holds the search and the category: both come in as props, and a change goes out through
 * `onChange` to return as new props. From them the products to list are picked and handed to the
 * `children` function.
 */
import { type ReactNode, useMemo } from "react";
import type { Category, Product } from "@/records/menu";
import { toChoices } from "@/ui/fields/choices";
import { Dropdown } from "@/ui/fields/Dropdown";
import { SearchBox } from "@/ui/fields/SearchBox";
import { SearchBar, searchStyles } from "./SearchBar";
import { BY_NAME_OR_CATEGORY, useSearched } from "./useSearched";

export interface ProductChoice {
  search: string;
  /** Null: all. It doesn't narrow a search. */
  category: number | null;
}

interface Props extends ProductChoice {
  products: Product[];
  categories: Category[];
  /**
   * Gets both halves at each change, the untouched one as it was, so the caller can replace its
   * choice whole.
   */
  onChange: (choice: ProductChoice) => void;
  /** `question` changes whenever the products are another answer, to be read from its top. */
  children: (listed: Product[], question: string) => ReactNode;
}

/** The products of a full dialog, by category or by search. */
export function ProductSearch({ products, categories, search, category, onChange, children }: Props) {
  // Null without a search, and then the shelf is listed. A search that finds nothing gives an
  // empty list, which `??` keeps.
  const found = useSearched(products, search, BY_NAME_OR_CATEGORY);
  const shelf = useMemo(
    () => (category === null ? products : products.filter(({ CATEGORY_ID }) => CATEGORY_ID === category)),
    [products, category],
  );
  // For category 5 and a `found.search` of "tea" the question is "5 tea"; with neither it is "null
  // ".
  return (
    <>
      <SearchBar>
        <SearchBox
          flex
          value={search}
          onChange={(typed) => onChange({ search: typed, category })}
          placeholder="Search for products or categories"
        />
        <Dropdown<number | null>
          placeholder="Categories"
          items={[{ label: "All Products", value: null }, ...toChoices(categories)]}
          value={category}
          onChange={(chosen) => onChange({ search, category: chosen })}
          style={searchStyles.choice}
        />
      </SearchBar>
      {children(found?.items ?? shelf, `${category} ${found?.search ?? ""}`)}
    </>
  );
}

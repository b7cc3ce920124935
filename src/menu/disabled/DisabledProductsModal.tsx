/*
 * Lists the products that are switched off for online ordering, narrowed by a category, a kind and
 * a search text. The three filters live in the state of the modal component, which hands them to
 * `Matches` along with the store's products. There, `listDisabledProducts` filters and sorts
 * first, and the fuzzy search then picks from that list, so the search can't bring back what the
 * menus have excluded.
 */
import { Component, createRef, useMemo } from "react";
import { StyleSheet, View } from "react-native";
import type { Product } from "@/records/menu";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { SheetHeader } from "@/ui/dialogs/SheetHeader";
import { TaveModal } from "@/ui/dialogs/TaveModal";
import { toChoices } from "@/ui/fields/choices";
import { Dropdown } from "@/ui/fields/Dropdown";
import { SearchBox } from "@/ui/fields/SearchBox";
import { useFuzzySearch } from "@/ui/lists/useFuzzySearch";
import { SPACE } from "@/ui/sizes";
import { DisabledTiles } from "./DisabledTiles";
import { type DisabledFilter, listDisabledProducts, SHOW_OPTIONS } from "./disabledLists";

const pick = ({ menu }: RootState) => ({ products: menu.products, categories: menu.categories });

interface State extends DisabledFilter {
  search: string;
}

/** The products that can't be ordered online. Its filters outlive a closing. */
class DisabledProductsModal extends Component<ReturnType<typeof pick> & WithActions, State> {
  private readonly modal = createRef<TaveModal>();

  /**
   * A `category` of null lets products of every category through, and 0 is the place of "All
   * Disabled Products" in `SHOW_OPTIONS`.
   */
  override state: State = { search: "", category: null, showOption: 0 };

  open = () => this.modal.current?.open();

  override render() {
    return (
      <TaveModal ref={this.modal} label="Disabled Products">
        {() => this.renderList()}
      </TaveModal>
    );
  }

  private renderList() {
    const { products, categories } = this.props;
    const { search, category, showOption } = this.state;
    return (
      <>
        <SheetHeader title="Disabled Products" />
        <View style={styles.menus}>
          <Dropdown<number | null>
            items={[{ label: "All Products", value: null }, ...toChoices(categories)]}
            value={category}
            onChange={(chosen) => this.setState({ category: chosen })}
            placeholder="Categories"
            style={styles.menu}
          />
          <Dropdown
            items={SHOW_OPTIONS.map(({ label, button }, value) => ({ label, button, value }))}
            value={showOption}
            onChange={(chosen) => this.setState({ showOption: chosen })}
            placeholder="Filter"
            style={styles.menu}
          />
        </View>
        <SearchBox
          mx={SPACE.XL}
          my={SPACE.M}
          value={search}
          onChange={(text) => this.setState({ search: text })}
          placeholder="Search for Products and Categories"
        />
        <Matches products={products} {...this.state} />
      </>
    );
  }
}

const SEARCHED = { keys: ["NAME", "CATEGORY_NAME"], threshold: 0.3 };

/** A search narrows the list down, and leaves its order. */
function Matches({ products, search, category, showOption }: State & { products: Product[] }) {
  // The search text is no dependency, so typing doesn't filter and sort the products again.
  const listed = useMemo(
    () => listDisabledProducts(products, { category, showOption }),
    [products, category, showOption],
  );
  const found = useFuzzySearch(listed, search, SEARCHED);
  // The search's own order is dropped: if it finds Apple and then Zest in a list of Zest, Cocoa,
  // Apple, the tiles are Zest, Apple. Without a result `ids` is empty-handed too, `has` is
  // skipped, and `?? true` keeps the whole list.
  const tiles = useMemo(() => {
    const ids = found && new Set(found.items.map(({ ID }) => ID));
    return listed.filter(({ ID }) => ids?.has(ID) ?? true).map((product) => ({ product }));
  }, [listed, found]);
  // `question` changes with either menu or with the search that was answered, but not when a
  // product is merely edited, so an edit doesn't send the grid back to its top.
  return (
    <DisabledTiles
      tiles={tiles}
      nothing={found ? "No products found" : "No disabled products"}
      question={`${category} ${showOption} ${found?.search}`}
    />
  );
}

const styles = StyleSheet.create({
  menus: { flexDirection: "row", gap: SPACE.M, paddingHorizontal: SPACE.XL },
  menu: { flex: 1 },
});

export default setupReduxConnection(pick)(DisabledProductsModal);

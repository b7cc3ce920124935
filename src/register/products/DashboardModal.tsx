import Fuse from "fuse.js";
import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import type { Dashboard, Product } from "@/records/menu";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { COLORS } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { FullModal } from "@/ui/dialogs/FullModal";
import { Dropdown } from "@/ui/fields/Dropdown";
import { SearchBox } from "@/ui/fields/SearchBox";
import { SPACE } from "@/ui/sizes";
import { ProductChoices, toggled } from "./ProductChoices";

const pick = ({ menu }: RootState) => ({
  products: menu.products,
  categories: menu.categories,
  placements: menu.dashboard.products,
});

interface State {
  dashboard: Dashboard | null;
  search: string;
  /** The products of one category; null: all. */
  category: number | null;
  /** The ids of the products chosen for the dashboard. */
  changes: ReadonlySet<number>;
}

/** Chooses the products that lie on a dashboard. */
class DashboardModal extends Component<ReturnType<typeof pick> & WithActions, State> {
  private readonly modal = createRef<FullModal>();
  override state: State = { dashboard: null, search: "", category: null, changes: new Set() };

  open = (dashboard: Dashboard) => {
    const placed = this.props.placements.filter(({ DASHBOARD_ID }) => DASHBOARD_ID === dashboard.ID);
    this.setState({ dashboard, changes: new Set(placed.map(({ PRODUCT_ID }) => PRODUCT_ID)) });
    this.modal.current?.open();
  };

  private readonly toggle = (product: Product) =>
    this.setState(({ changes }) => ({ changes: toggled(changes, product) }));

  private readonly save = async () => {
    const { dashboard, changes } = this.state;
    if (!dashboard) return;
    const PRODUCTS = [...changes].sort((a, b) => a - b).map(String);
    try {
      await this.props.actions.fillDashboard(dashboard, PRODUCTS);
      this.modal.current?.close();
    } catch (failure) {
      showAlert("Products Not Saved", "The products of this dashboard could not be saved. Please try again.");
      throw failure; // the dialog's frame logs it
    }
  };

  private get listed(): Product[] {
    const { products } = this.props;
    const { search, category } = this.state;
    if (search) return findProducts(products, search);
    return category === null ? products : products.filter(({ CATEGORY_ID }) => CATEGORY_ID === category);
  }

  override render() {
    return (
      <FullModal ref={this.modal} title="Edit Products" coloredHeader buttonText="Save Changes" onPress={this.save}>
        {() => this.renderBody()}
      </FullModal>
    );
  }

  private renderBody() {
    const { search, category, changes } = this.state;
    const categories = this.props.categories.map(({ ID, NAME }) => ({ label: NAME, value: ID }));
    return (
      <>
        <View style={styles.bar}>
          <SearchBox
            flex
            value={search}
            onChange={(text) => this.setState({ search: text })}
            placeholder="Search for products or categories"
          />
          <Dropdown<number | null>
            placeholder="Categories"
            items={[{ label: "All Products", value: null }, ...categories]}
            value={category}
            onChange={(chosen) => this.setState({ category: chosen })}
            style={styles.categories}
          />
        </View>
        <ProductChoices
          products={this.listed}
          chosen={changes}
          onToggle={this.toggle}
          columns={5}
          question={`${category} ${search}`}
        />
      </>
    );
  }
}

const indexes = new WeakMap<Product[], Fuse<Product>>();

function findProducts(products: Product[], search: string): Product[] {
  const index = indexes.get(products) ?? new Fuse(products, { keys: ["NAME", "CATEGORY_NAME"], threshold: 0.3 });
  indexes.set(products, index);
  return index.search(search).map(({ item }) => item);
}

const styles = StyleSheet.create({
  bar: {
    zIndex: 1,
    flexDirection: "row",
    gap: SPACE.M,
    paddingVertical: SPACE.L,
    paddingHorizontal: SPACE.XL,
    borderBottomWidth: 1,
    borderColor: COLORS.BORDER,
  },
  categories: { width: 260 },
});

export default setupReduxConnection(pick)(DashboardModal);

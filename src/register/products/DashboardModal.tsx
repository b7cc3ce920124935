import { Component, createRef } from "react";
import { ProductSearch } from "@/inventory/common/ProductSearch";
import type { Dashboard, Product } from "@/records/menu";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { FullModal } from "@/ui/dialogs/FullModal";
import { Submission } from "@/ui/dialogs/Submission";
import { Unsaved } from "@/ui/dialogs/Unsaved";
import { NoProducts } from "./NoProducts";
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
  /** The ids of the products that lay on the dashboard, and of those chosen for it. */
  placed: ReadonlySet<number>;
  changes: ReadonlySet<number>;
}

/** Chooses the products that lie on a dashboard. */
class DashboardModal extends Component<ReturnType<typeof pick> & WithActions, State> {
  private readonly modal = createRef<FullModal>();
  private readonly saving = new Submission();

  override state: State = { dashboard: null, search: "", category: null, placed: new Set(), changes: new Set() };

  open = (dashboard: Dashboard) => {
    const placements = this.props.placements.filter(({ DASHBOARD_ID }) => DASHBOARD_ID === dashboard.ID);
    const placed = new Set(placements.map(({ PRODUCT_ID }) => PRODUCT_ID));
    this.saving.abandon();
    this.setState({ dashboard, placed, changes: placed });
    this.modal.current?.open();
  };

  /** While it is saved nothing can be chosen: the dialog would close as if that had been saved, too. */
  private readonly toggle = (product: Product) => {
    if (!this.saving.isBusy) this.setState(({ changes }) => ({ changes: toggled(changes, product) }));
  };

  private readonly save = () => {
    const { dashboard, placed, changes } = this.state;
    return this.saving.run({
      send: () => this.props.actions.fillDashboard(dashboard!, placed, changes),
      done: () => this.modal.current?.close(),
      failed: ["Products Not Saved", "The products of this dashboard could not be saved. Please try again."],
    });
  };

  override render() {
    return (
      <FullModal ref={this.modal} title="Edit Products" coloredHeader buttonText="Save Changes" onPress={this.save}>
        {() => this.renderBody()}
      </FullModal>
    );
  }

  private renderBody() {
    const { search, category, placed, changes } = this.state;
    const { products, categories } = this.props;
    return (
      <>
        <Unsaved when={changes !== placed} />
        <ProductSearch {...{ products, categories, search, category }} onChange={(choice) => this.setState(choice)}>
          {(listed, question) =>
            listed.length > 0 ? (
              <ProductChoices
                products={listed}
                chosen={changes}
                onToggle={this.toggle}
                columns={5}
                question={question}
              />
            ) : (
              <NoProducts />
            )
          }
        </ProductSearch>
      </>
    );
  }
}

export default setupReduxConnection(pick)(DashboardModal);

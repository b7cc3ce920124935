/*
 * Gives its subclasses a modal with a searchable product list and a save button. A subclass
 * supplies the title, the columns, the products and the rows, and keeps the pending changes
 * itself. The button calls its `save`, which is meant to pass a function to `saveInventories`;
 * that sends the counts and closes the modal when done.
 */
import { Component, createRef, type ReactNode } from "react";
import type { Product } from "@/records/menu";
import type { Counted } from "@/store/actions/stock/counts";
import type { RootState } from "@/store/reducer";
import type { WithActions } from "@/store/setupReduxConnection";
import { FullModal } from "@/ui/dialogs/FullModal";
import { NOT_REACHED, Submission } from "@/ui/dialogs/Submission";
import { type ProductChoice, ProductSearch } from "../common/ProductSearch";
import { type Column, RowList } from "../common/RowList";

export const pickMenu = ({ menu }: RootState) => ({ products: menu.products, categories: menu.categories });

type ListProps = ReturnType<typeof pickMenu> & WithActions;

/** Changes the counts of many products, and saves them with one request. The search outlives a closing. */
export abstract class ProductListModal<Props extends ListProps = ListProps> extends Component<Props, ProductChoice> {
  private readonly modal = createRef<FullModal>();
  private readonly saving = new Submission();

  override state: ProductChoice = { search: "", category: null };

  protected abstract readonly title: string;
  protected abstract readonly columns: Column[];
  /**
   * Runs whenever the modal's content is drawn, so what it returns should follow the current
   * props.
   */
  protected abstract getProducts(): Product[];
  protected abstract renderRow(product: Product): ReactNode;
  protected abstract save(): unknown;

  protected show() {
    this.saving.abandon();
    this.modal.current?.open();
  }

  /** While it saves nothing can be changed: the dialog would close as if that had been saved, too. */
  protected get isSaving() {
    return this.saving.isBusy;
  }

  /**
   * Takes a function instead of finished counts: they are worked out from the products that the
   * action passes in, not from those of the last rendering.
   */
  protected saveInventories(countsOf: (products: Product[]) => Counted[], saved?: () => void) {
    return this.saving.run({
      send: async () => {
        // `saved` runs after this has been answered; a rejection skips it, so a subclass can drop
        // its entries there and still keep them after a failure.
        await this.props.actions.saveInventories(countsOf);
        saved?.();
      },
      done: () => this.modal.current?.close(),
      failed: ["Changes Not Saved", NOT_REACHED],
    });
  }

  override render() {
    const { search, category } = this.state;
    return (
      <FullModal
        ref={this.modal}
        title={this.title}
        coloredHeader
        buttonText="Save Changes"
        onPress={() => this.save()}
      >
        {() => (
          <ProductSearch
            products={this.getProducts()}
            categories={this.props.categories}
            search={search}
            category={category}
            onChange={(choice) => this.setState(choice)}
          >
            {(rows, question) => (
              <RowList
                columns={this.columns}
                rows={rows}
                question={question}
                renderRow={(row) => this.renderRow(row)}
                empty="No products"
              />
            )}
          </ProductSearch>
        )}
      </FullModal>
    );
  }
}

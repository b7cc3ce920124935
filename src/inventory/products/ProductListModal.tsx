import { Component, createRef, type ReactNode } from "react";
import type { Product } from "@/records/menu";
import type { RootState } from "@/store/reducer";
import type { WithActions } from "@/store/setupReduxConnection";
import { FullModal } from "@/ui/dialogs/FullModal";
import { NOT_REACHED, Submission } from "@/ui/dialogs/Submission";
import { type ProductChoice, ProductSearch } from "../common/ProductSearch";
import { type Column, RowList } from "../common/RowList";

export const pickMenu = ({ menu }: RootState) => ({ products: menu.products, categories: menu.categories });

type Props = ReturnType<typeof pickMenu> & WithActions;

interface State<Change> extends ProductChoice {
  /** By the product's `ID`. */
  changes: Record<number, Change>;
}

/** Changes the counts of many products, and saves them with one request. The search outlives a closing. */
export abstract class ProductListModal<Change> extends Component<Props, State<Change>> {
  private readonly modal = createRef<FullModal>();
  private readonly saving = new Submission();

  override state: State<Change> = { search: "", category: null, changes: {} };

  protected abstract readonly title: string;
  protected abstract readonly columns: Column[];
  protected abstract getProducts(): Product[];
  protected abstract renderRow(product: Product): ReactNode;
  protected abstract save(): unknown;

  open = () => {
    this.saving.abandon();
    this.setState({ changes: {} });
    this.modal.current?.open();
  };

  /** Not while it saves: the dialog would close as if that had been saved, too. */
  protected readonly change = ({ ID }: Product, change: Change) => {
    if (!this.saving.isBusy) this.setState(({ changes }) => ({ changes: { ...changes, [ID]: change } }));
  };

  protected saveInventories(entries: { ID: number | string; INVENTORY: number | null }[]) {
    return this.saving.run({
      send: () => this.props.actions.saveInventories(entries),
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

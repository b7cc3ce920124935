/*
 * Lets the user switch counting on or off for many products and saves the switches together. A tap
 * is noted in `changes` by product, `renderRow` lays it over the stored state, and `save` turns it
 * into a count of 0 or null. Both ask `changeOf`, so what is shown and what is sent follow the
 * same rule.
 */
import { memo } from "react";
import type { Product } from "@/records/menu";
import { setupReduxConnection } from "@/store/setupReduxConnection";
import { Switch } from "@/ui/fields/Switch";
import { Cells, type Column } from "../common/RowList";
import { ProductListModal, pickMenu } from "./ProductListModal";

const COLUMNS: Column[] = [
  ["Product Name", 3],
  ["Category", 2],
  ["Current Quantity", 2],
  ["Track inventory", 1.5],
];

interface Change {
  isOn: boolean;
  /** What the product was when its switch was last tapped. */
  wasCounted: boolean;
}

/** Which products are counted. Counting always starts at 0. */
class ProductsModal extends ProductListModal {
  /** By the product's `ID`. */
  private changes: Record<number, Change> = {};
  protected readonly title = "Product Settings";
  protected readonly columns = COLUMNS;

  open = () => {
    // Taps that weren't saved are dropped at each opening, whereas the search stays.
    this.changes = {};
    this.show();
  };

  private readonly change = ({ ID }: Product, change: Change) => {
    if (this.isSaving) return;
    this.changes = { ...this.changes, [ID]: change };
    // `changes` is a plain field and not React state, so the rows wouldn't redraw without this.
    this.forceUpdate();
  };

  protected getProducts() {
    return this.props.products;
  }

  protected renderRow(product: Product) {
    const isOn = this.changeOf(product)?.isOn ?? isCounted(product);
    return <TrackingRow product={product} isOn={isOn} onChange={this.change} />;
  }

  protected save() {
    return this.saveInventories((products) =>
      products.flatMap((product) => {
        const change = this.changeOf(product);
        // The empty array makes `flatMap` leave an untouched product out. One that was switched
        // off and on again still has a change, so it is sent with 0 and its count starts anew.
        return change ? { ID: product.ID, INVENTORY: change.isOn ? 0 : null } : [];
      }),
    );
  }

  /** None once another device has switched the product: starting at 0 again would wipe the count it was given there. */
  private changeOf(product: Product): Change | undefined {
    const change = this.changes[product.ID];
    // A product tapped while uncounted and then given 20 elsewhere has `wasCounted` false but is
    // counted now, so the tap lapses. Without a tap the comparison is with undefined and fails as
    // well.
    return change?.wasCounted === isCounted(product) ? change : undefined;
  }
}

export default setupReduxConnection(pickMenu)(ProductsModal);

/**
 * 0 and negative counts are counted too; just null and undefined are not.
 */
const isCounted = ({ INVENTORY }: Product) => INVENTORY != null;

interface RowProps {
  product: Product;
  isOn: boolean;
  onChange: (product: Product, change: Change) => void;
}

/**
 * `memo` pays off because `onChange` is an arrow function field, the same one at each rendering.
 */
const TrackingRow = memo(({ product, isOn, onChange }: RowProps) => (
  <Cells columns={COLUMNS}>
    {product.NAME}
    {product.CATEGORY_NAME ?? ""}
    {product.INVENTORY ?? 0}
    <Switch
      label={product.NAME}
      value={isOn}
      duration={200}
      onPress={() => onChange(product, { isOn: !isOn, wasCounted: isCounted(product) })}
    />
  </Cells>
));

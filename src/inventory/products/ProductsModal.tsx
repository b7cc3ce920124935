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

/** Which products are counted. Counting always starts at 0. */
class ProductsModal extends ProductListModal<boolean> {
  protected readonly title = "Product Settings";
  protected readonly columns = COLUMNS;

  protected getProducts() {
    return this.props.products;
  }

  protected renderRow(product: Product) {
    const isOn = this.state.changes[product.ID] ?? product.INVENTORY != null;
    return <TrackingRow product={product} isOn={isOn} onChange={this.change} />;
  }

  protected save() {
    const changes = Object.entries(this.state.changes);
    return this.saveInventories(changes.map(([id, isOn]) => ({ ID: Number(id), INVENTORY: isOn ? 0 : null })));
  }
}

export default setupReduxConnection(pickMenu)(ProductsModal);

interface RowProps {
  product: Product;
  isOn: boolean;
  onChange: (product: Product, isOn: boolean) => void;
}

const TrackingRow = memo(({ product, isOn, onChange }: RowProps) => (
  <Cells columns={COLUMNS}>
    {product.NAME}
    {product.CATEGORY_NAME ?? ""}
    {product.INVENTORY ?? 0}
    <Switch label={product.NAME} value={isOn} duration={200} onPress={() => onChange(product, !isOn)} />
  </Cells>
));

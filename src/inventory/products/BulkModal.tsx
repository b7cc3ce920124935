/*
 * Lets somebody type new counts for many products in one table and save them together. Each
 * keystroke goes to the store as a row under the product's `ID`, and comes back through the props
 * as the text of its field. Saving first looks for text that is no count, then turns the typed
 * rows into records and ends the count once they are saved.
 */
import { memo } from "react";
import { StyleSheet, View } from "react-native";
import type { Product } from "@/records/menu";
import { countOf } from "@/store/actions/stock/counting";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { COLORS, WHITE } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { EditableCounter } from "@/ui/fields/EditableCounter";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { unreadable } from "../common/messages";
import { explain, NO_COUNT, readCount } from "../common/numbers";
import { openCount } from "../common/openCount";
import { Cells, type Column, Entry } from "../common/RowList";
import { ProductListModal, pickMenu } from "./ProductListModal";

const COLUMNS: Column[] = [
  ["Product Name", 3],
  ["Last Update", 2],
  ["Status", 1.5],
  ["Current Stock", 2],
];

const pick = (state: RootState) => ({ ...pickMenu(state), count: countOf(state, "products") });

class BulkModal extends ProductListModal<ReturnType<typeof pick> & WithActions> {
  protected readonly title = "Bulk Edit";
  protected readonly columns = COLUMNS;

  open = () => openCount(this.props.count, () => this.show(), this.props.actions.endCount);

  private readonly type = ({ ID }: Product, typed: string) => {
    // Saving works on the count as it stood when it began, so anything typed after that would be
    // missing from what is sent.
    if (!this.isSaving) this.props.actions.noteCount("products", ID, typed);
  };

  protected getProducts() {
    return this.props.products.filter(isCounted);
  }

  protected renderRow(product: Product) {
    return <BulkItem item={product} typed={this.props.count.rows[product.ID]?.typed} onChange={this.type} />;
  }

  /** Neither an emptied row is sent, nor one of a product that is no longer counted: either would switch its counting. */
  protected save() {
    const { count, actions } = this.props;
    // The first unreadable row stops the whole save, before anything is sent. Untouched rows have
    // no text and pass.
    const wrong = this.getProducts().find(({ ID }) => isWrong(count.rows[ID]?.typed));
    if (wrong) return showAlert(...unreadable(wrong.NAME));
    const countsOf = (products: Product[]) =>
      products.filter(isCounted).flatMap(({ ID }) => {
        const { typed, time } = count.rows[ID] ?? {};
        // A typed "12" becomes 12 with the time noted for its row, and "0" is sent too, being
        // text. An untouched or blank row adds nothing.
        return typed?.trim() ? { ID: String(ID), INVENTORY: Number(typed), counted: time } : [];
      });
    return this.saveInventories(countsOf, () => actions.endCount(count));
  }
}

export default setupReduxConnection(pick)(BulkModal);

/**
 * Zero is a count as well; only null or undefined means that the stock isn't tracked.
 */
const isCounted = ({ INVENTORY }: Product) => INVENTORY != null;

const isWrong = (typed = "") => typed.trim() !== "" && readCount(typed) === null;

interface ItemProps {
  item: Product;
  typed: string | undefined;
  onChange: (item: Product, typed: string) => void;
}

/**
 * A keystroke redraws just its own row as long as the other products stay the same objects. That
 * needs an `onChange` that doesn't change, hence one shared handler that is given the item.
 */
const BulkItem = memo(({ item, typed, onChange }: ItemProps) => {
  const { NAME, INVENTORY, DATE_INVENTORY_UPDATED: updated } = item;
  // The status follows the saved stock, not the typed text. Each row's product has passed
  // `isCounted`, so there is a number to compare.
  const isOut = INVENTORY! <= 0;
  return (
    <Cells columns={COLUMNS}>
      {NAME}
      {updated ? dayjs(updated).format("h:mmA M/DD/YY") : "-"}
      <View style={[styles.badge, isOut && styles.out]}>
        <TaveText style={styles.status}>{isOut ? "Sold out" : "In Stock"}</TaveText>
      </View>
      <Entry error={isWrong(typed) && explain(typed, NO_COUNT)}>
        <EditableCounter label={NAME} value={typed ?? INVENTORY} onChange={(text) => onChange(item, text)} />
      </Entry>
    </Cells>
  );
});

const IN_STOCK_GREEN = "#0DAA6F";

const styles = StyleSheet.create({
  badge: {
    paddingVertical: SPACE.XS,
    paddingHorizontal: SPACE.M,
    borderRadius: RADIUS,
    backgroundColor: IN_STOCK_GREEN,
  },
  out: { backgroundColor: COLORS.SCHEDULE_RED },
  status: { fontSize: 16, color: WHITE },
});

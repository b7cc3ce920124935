/*
 * Supplies the texts, the single quantity field and the store actions with which the shared record
 * dialog adds, edits and deletes a product's fast-add button. A null button stands for a new one
 * throughout.
 */
import type { FormikProps } from "formik";
import { object } from "yup";
import type { InventoryButton } from "@/records/stock";
import { ModalText } from "@/ui/fields/ModalText";
import { numberField } from "../common/numbers";
import { RecordDialog } from "./RecordDialog";

interface Values {
  quantity: string;
}

/** A fast-add button. */
export class ButtonModal extends RecordDialog<InventoryButton, Values> {
  protected readonly texts = {
    noun: "Button",
    add: "Add Button",
    edit: "Edit Button",
    create: "Create Button",
    save: "Save Button",
    remove: "Delete Button",
    question: "Are you sure you want to delete this button?",
  };
  protected readonly schema = object({ quantity: numberField("Quantity is required") });

  protected valuesOf(button: InventoryButton | null) {
    // The form holds text: a button of 25 starts as "25", a new one as an empty field.
    return { quantity: String(button?.QUANTITY ?? "") };
  }

  protected save(button: InventoryButton | null, { quantity }: Values) {
    // The text becomes a whole number here, cut and not rounded: 12.7 would be saved as 12.
    return this.props.actions.saveStockButton(this.props.product.ID, button, Math.trunc(Number(quantity)));
  }

  protected remove(button: InventoryButton) {
    return this.props.actions.deleteStockButton(button);
  }

  protected renderFields(options: FormikProps<Values>) {
    return (
      <ModalText
        options={options}
        name="quantity"
        label="Button Quantity"
        placeholder="25"
        keyboardType="number-pad"
        onSubmitEditing={() => options.handleSubmit()}
      />
    );
  }
}

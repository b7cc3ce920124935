/*
 * Draws the top of the product dialog: the name, the quantity and the button that adds or updates
 * for the current amount. Whether the draft has a `payload` decides between a new line and one
 * already in the cart, and with it the label, the handler and the trash button. Changes go up
 * through the callbacks and come back as a new draft.
 */
import { useMemo } from "react";
import { StyleSheet } from "react-native";
import { SquareButton } from "@/ui/buttons/SquareButton";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { SheetHeader } from "@/ui/dialogs/SheetHeader";
import { SPACE } from "@/ui/sizes";
import { toDollars } from "@/values/money";
import { Counter } from "./Counter";
import { fetchPrice, type LineDraft } from "./lineDraft";

interface Props {
  draft: LineDraft;
  /** The line can't be added before it is complete. */
  isMissing: boolean;
  setQuantity: (quantity: number | string) => void;
  onAdd: () => void;
  onUpdate: () => void;
  onRemove: () => void;
}

/** What is being sold, how many, and the buttons that say for how much. */
export function ProductHeader({ draft, isMissing, setQuantity, onAdd, onUpdate, onRemove }: Props) {
  const { product, price, quantity, customizations, productDiscounts } = draft;
  // Depends on the five fields and not on `draft`, which is a new object after each change: typing
  // notes then leaves the amount alone. It covers the whole quantity, so two at $3.25 read $6.50.
  const amount = useMemo(
    () => toDollars(fetchPrice({ product, price, quantity, customizations, productDiscounts })),
    [product, price, quantity, customizations, productDiscounts],
  );
  return (
    <SheetHeader title={product.NAME}>
      <Counter editable value={quantity} onChange={setQuantity} isWrong={isMissing && quantity === 0} />
      {draft.payload && <SquareButton icon="trash" buttonSize={54} iconSize={24} label="Remove" onPress={onRemove} />}
      <TaveButton onPress={draft.payload ? onUpdate : onAdd} containerStyle={styles.button}>
        {`${draft.payload ? "Update" : "Add"} $${amount}`}
      </TaveButton>
    </SheetHeader>
  );
}

const styles = StyleSheet.create({
  button: { paddingHorizontal: SPACE.XL },
});

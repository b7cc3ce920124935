/*
 * Draws the row for one line draft: the product's name, an editable counter, and a button that
 * carries the price. It holds no state of its own; the draft comes in through props and changes go
 * back out through the callbacks. A draft with a payload gets the trash button and Update, one
 * without gets Add.
 */
import { useMemo } from "react";
import { StyleSheet, View } from "react-native";
import { COLORS } from "@/ui/colors";
import { MarlText } from "@/ui/MarlText";
import { SquareButton } from "@/ui/SquareButton";
import { SPACE } from "@/ui/sizes";
import { TaveButton } from "@/ui/TaveButton";
import { toDollars } from "@/values/money";
import { Counter } from "./Counter";
import { fetchPrice, type LineDraft } from "./lineDraft";

interface Props {
  draft: LineDraft;
  /**
   * Takes a string as well as a number, since the counter's value is passed on unchanged.
   */
  setQuantity: (quantity: number | string) => void;
  onAdd: () => void;
  onUpdate: () => void;
  onRemove: () => void;
}

/** What is being sold, how many, and the buttons that say for how much. */
export function ProductHeader({ draft, setQuantity, onAdd, onUpdate, onRemove }: Props) {
  const { product, price, quantity, customizations, productDiscounts } = draft;
  // The amount is worked out again only when one of these five fields changes. A further field
  // given to fetchPrice has to go into the dependency list too, or the button would keep showing
  // the old amount.
  const amount = useMemo(
    () => toDollars(fetchPrice({ product, price, quantity, customizations, productDiscounts })),
    [product, price, quantity, customizations, productDiscounts],
  );
  return (
    <View style={styles.header}>
      <MarlText role="heading" numberOfLines={2} style={styles.name}>
        {product.NAME}
      </MarlText>
      <Counter editable value={quantity} onChange={setQuantity} />
      {draft.payload && <SquareButton icon="trash" buttonSize={54} iconSize={24} label="Remove" onPress={onRemove} />}
      <TaveButton onPress={draft.payload ? onUpdate : onAdd} containerStyle={styles.button}>
        {`${draft.payload ? "Update" : "Add"} $${amount}`}
      </TaveButton>
    </View>
  );
}

const styles = StyleSheet.create({
  header: {
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.L,
    paddingHorizontal: SPACE.XL,
    paddingVertical: SPACE.M,
  },
  name: { flex: 1, fontSize: 32, lineHeight: 38, fontWeight: "700", color: COLORS.TEXT_LIGHT_BLACK },
  button: { paddingHorizontal: SPACE.XL },
});

import { memo } from "react";
import { useDispatch } from "react-redux";
import type { TicketDiscount } from "@/records/tickets";
import { removeTicketDiscount } from "@/store/actions/cart/ticketDiscounts";
import type { Dispatch } from "@/store/reducer";
import { tellNotSent } from "@/ui/dialogs/tellNotSent";
import { toDollars } from "@/values/money";
import { CartRow, Detail } from "./CartRow";

interface Props {
  item: TicketDiscount;
  /** Gets the discount, so that all rows share one function. */
  onPress: (item: TicketDiscount) => void;
}

/** A discount on the whole cart, with what it took off. */
export const CartDiscount = memo(function CartDiscount({ item, onPress }: Props) {
  const dispatch = useDispatch<Dispatch>();
  const removeCart = () => void dispatch(removeTicketDiscount(item)).catch(tellNotSent);
  const isPaid = Boolean(item.DATE_PAYED);
  return (
    <CartRow
      id={item.ID ?? item.NAME ?? ""}
      name={item.NAME ?? "Discount"}
      amount={`-${toDollars(item.AMOUNT_ADJUSTED, true)}`}
      isPaid={isPaid}
      onPress={() => onPress(item)}
      onDelete={removeCart}
    >
      <Detail isPaid={isPaid} text={item.NOTES} />
    </CartRow>
  );
});

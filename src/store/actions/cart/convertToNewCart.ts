import { updateCartItem } from "@/pricing/cart";
import { fetchLineItem, fetchTicketDiscount } from "@/pricing/lines";
import { CUSTOM_PRODUCT_TYPE, DISCOUNT_TYPE } from "@/records/lineTypes";
import { CUSTOMIZATION_TYPES, type MenuDiscount } from "@/records/menu";
import type { LineItem, LineItemSelection, TicketDiscount, TicketRecord } from "@/records/tickets";
import { hasId, wholeNumber } from "@/store/changeList";
import type { Thunk } from "@/store/reducer";
import { fetchDefaultTaxRates } from "@/store/slices/shop";
import { randomId } from "@/values/ids";
import { toDollars } from "@/values/money";

/**
 * A ticket of the older form, priced anew in the current one: its discounts were lines, and its products were not
 * taken apart into selections. What is no longer on the menu is left out. A ticket that can't be read stays as it is.
 */
export const convertToNewCart =
  (ticket: TicketRecord): Thunk<TicketRecord> =>
  (dispatch) => {
    try {
      return dispatch(convert(ticket));
    } catch {
      return ticket;
    }
  };

const convert =
  (ticket: TicketRecord): Thunk<TicketRecord> =>
  (dispatch, getState) => {
    const { menu, shop } = getState();
    const defaultRates = dispatch(fetchDefaultTaxRates());

    const convertLine = (line: LineItem): LineItem[] => {
      if (!line.SELECTIONS) return [];
      const { ID, QUANTITY: quantity } = line;
      const selections = line.SELECTIONS.filter((selection) => !isDiscount(selection));
      if (line.TYPE === "PRODUCT") {
        const product = menu.products.find(hasId(wholeNumber(line.OBJECT_ID ?? "")));
        if (!product) return [];
        const { DISCOUNTS: discounts = [], NOTES: notes } = line;
        const rates = product.TAX_RATES;
        return [fetchLineItem({ ID, product, discounts, rates, selections, quantity, notes, excludeProduct: true })];
      }
      if (line.TYPE !== CUSTOM_PRODUCT_TYPE) return [{ ...line, SELECTIONS: selections }];
      const PRICE = line.AMOUNT + (line.AMOUNT_DISCOUNT ?? 0);
      const product = { ID: null, NAME: line.NAME || "Custom Priced Item", LOGO: null, PRICE };
      const rates = line.AMOUNT_TAX > 0 ? defaultRates : [];
      return [fetchLineItem({ ID, product, rates, quantity, notes: "", TYPE: CUSTOM_PRODUCT_TYPE })];
    };

    const rows = ticket.ITEMS.filter((line) => line.TYPE === DISCOUNT_TYPE);
    const lines = ticket.ITEMS.filter((line) => line.TYPE !== DISCOUNT_TYPE);
    const { items, discounts } = updateCartItem({
      items: lines.flatMap(convertLine),
      discounts: [...(ticket.DISCOUNTS ?? []), ...rows.flatMap((row) => convertDiscount(row, menu.discounts))],
      settings: shop.settings,
    });
    return { ...ticket, ITEMS: items, DISCOUNTS: discounts };
  };

const isDiscount = ({ AMOUNT, MODIFIER_TYPE }: LineItemSelection) =>
  AMOUNT < 0 || MODIFIER_TYPE === CUSTOMIZATION_TYPES.DISCOUNT || MODIFIER_TYPE === 69420;

/** Typed discounts told their percentage in the notes; others go by the name of a discount of the menu. */
function convertDiscount({ NAME, NOTES, AMOUNT }: LineItem, menu: MenuDiscount[]): TicketDiscount[] {
  const make = (discount: { ID: number | null; TYPE: number; CONTENT: number }) => ({
    ...fetchTicketDiscount({ discount }),
    ID: randomId(),
    TYPE: DISCOUNT_TYPE,
    NAME,
  });
  if (NAME === "% Custom Discount" || NAME === "$ Custom Discount") {
    const percentage = NAME.startsWith("%") && NOTES?.includes("%") ? wholeNumber(NOTES) : 0;
    const discount = percentage ? { TYPE: 1, CONTENT: percentage } : { TYPE: 0, CONTENT: -AMOUNT };
    return [{ ...make({ ID: null, ...discount }), NOTES: NOTES ?? "" }];
  }
  const source = menu.find((discount) => discount.NAME === NAME);
  if (!source) return [];
  const discount = make(source);
  const { PERCENT_AMOUNT } = discount;
  return [{ ...discount, NOTES: PERCENT_AMOUNT ? `${PERCENT_AMOUNT}%` : toDollars(source.CONTENT, true) }];
}

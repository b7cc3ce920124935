import { View } from "react-native";
import { fetchEmployeeDiscount } from "@/pricing/employeeDiscount";
import { fetchCustomLineItem, fetchLineItemDiscount, fetchLineItemSelection } from "@/pricing/lines";
import { exampleDeviceSettings, exampleEmployees } from "@/records/examples";
import { exampleMenu } from "@/records/examples/menu";
import { exampleGroups, exampleProducts } from "@/records/examples/products";
import { exampleLine, examplePaymentIntent, exampleTicket } from "@/records/examples/tickets";
import type { LineItem, TicketRecord } from "@/records/tickets";
import CartPanel from "@/register/cart/CartPanel";
import DiscountTiles from "@/register/discounts/DiscountTiles";
import { buildLine, draftProduct } from "@/register/productDialog/lineDraft";
import { addCartLine, changeCart } from "@/store/actions/cart/cart";
import { freeCart, openTicket } from "@/store/actions/cart/cartTicket";
import { addTicketDiscount } from "@/store/actions/cart/ticketDiscounts";
import { setupStore } from "@/store/setupStore";
import { updateMenu } from "@/store/slices/menu";
import { updateShop } from "@/store/slices/shop";
import { updateTicketData } from "@/store/slices/tickets";
import { TaveButton } from "@/ui/buttons/TaveButton";

const { latte, cookie, turkeyClub, salmonBagel, drip } = exampleProducts;
const { dispatch } = setupStore();
dispatch(updateMenu({ ...exampleMenu, ruleDiscounts: [] }));
dispatch(updateShop({ employee: exampleEmployees.manager, deviceSettings: exampleDeviceSettings }));

const syrups = exampleGroups.syrups;
const vanilla = fetchLineItemSelection({ modifier: syrups, option: syrups.OPTIONS[0], quantity: 2 });
const draft = draftProduct(latte);
const oatLatte = buildLine({
  ...draft,
  customizations: [...draft.customizations, vanilla],
  quantity: 2,
  notes: "Extra hot",
});
const discounted: LineItem = {
  ...exampleLine(cookie, { QUANTITY: 3 }),
  DISCOUNTS: [
    { ...fetchLineItemDiscount({ discount: { ID: null, TYPE: 0, CONTENT: 50 } }), NAME: "$ Custom Product Discount" },
  ],
};
const fee = fetchCustomLineItem(150, "$ Custom Fee", "TICKET_FEE");

const ticket = (more: Partial<TicketRecord>) => {
  const made = exampleTicket({ NAME: "Ada Lovelace", DATE_SENT: null, ...more });
  dispatch(updateTicketData([made]));
  dispatch(openTicket(made));
};

const states: Record<string, () => void> = {
  Empty: () => {},
  One: () => dispatch(addCartLine(exampleLine(latte))),
  Full: () => {
    for (const line of [oatLatte, exampleLine(turkeyClub), discounted, exampleLine(salmonBagel), fee])
      dispatch(addCartLine(line));
    dispatch(addTicketDiscount(fetchEmployeeDiscount(exampleMenu.discounts[0]!, null)));
  },
  Hundred: () => {
    const items = Array.from({ length: 100 }, (_, at) => exampleLine(exampleMenu.products[at % 40]));
    dispatch(changeCart((cart) => ({ ...cart, items })));
  },
  Long: () => {
    const NAME = "The Mill's Famous Half-and-Half Breakfast Platter with Everything";
    dispatch(
      addCartLine({
        ...exampleLine(drip),
        NAME,
        NOTES: "No onions, dressing on the side, and please cut it in half for the kids",
      }),
    );
    dispatch(addCartLine({ ...exampleLine(drip, { QUANTITY: 12 }), NAME: "Supercalifragilisticexpialidocious" }));
  },
  Saved: () => ticket({ ITEMS: [exampleLine(latte), exampleLine(cookie)] }),
  "Partly Paid": () => ticket({ ITEMS: [exampleLine(latte, { DATE_PAYED: 1 }), exampleLine(cookie)] }),
  Paid: () => {
    const ITEMS = [exampleLine(latte, { DATE_PAYED: 1 })];
    ticket({ ITEMS, PAYMENT_INTENT: examplePaymentIntent(ITEMS, { AMOUNT_PAYED: 500 }) });
  },
  "At a Table": () => ticket({ NAME: "Window 1", TICKET_TYPE_TYPE: "TABLE", ITEMS: [exampleLine(latte)] }),
};

/** The cart of the register, in its states, and the tiles with discounts. */
export default function Cart() {
  return (
    <View style={{ flex: 1, flexDirection: "row", padding: 12, backgroundColor: "#292C4B" }}>
      <View style={{ flex: 1, backgroundColor: "white", borderRadius: 12 }}>
        <View style={{ flexDirection: "row", flexWrap: "wrap", gap: 12 }}>
          {Object.entries(states).map(([name, show]) => (
            <TaveButton
              key={name}
              alt
              onPress={() => {
                dispatch(freeCart());
                show();
              }}
            >
              {name}
            </TaveButton>
          ))}
        </View>
        <DiscountTiles />
      </View>
      <CartPanel navigation={{ navigate: () => {} } as never} />
    </View>
  );
}

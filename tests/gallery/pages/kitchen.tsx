/*
 * Shows the ticket screen of the kitchen with made-up orders in varied states: sent, scheduled,
 * started and partly completed. The tickets are built once when the module loads, with times
 * relative to that moment. The first render puts menu, settings, tickets and delivery groups into
 * the store, and TicketScreen, mounted under a drawer navigator, gets no props from here.
 */
import { createDrawerNavigator } from "@react-navigation/drawer";
import { NavigationContainer } from "@react-navigation/native";
import { useState } from "react";
import TicketScreen from "@/orders/kitchen/TicketScreen";
import { exampleSettings } from "@/records/examples";
import { exampleMenu, exampleOrderTypes } from "@/records/examples/menu";
import { exampleGroups, exampleProducts } from "@/records/examples/products";
import { exampleLine, examplePaidTicket, exampleTicket } from "@/records/examples/tickets";
import type { OrderType } from "@/records/menu";
import type { LineItemSelection, TicketRecord } from "@/records/tickets";
import { getStore } from "@/running";
import { setGroups } from "@/store/slices/delivery";
import { updateMenu } from "@/store/slices/menu";
import { updateShop } from "@/store/slices/shop";
import { updateTicketData } from "@/store/slices/tickets";

/**
 * Created outside the component, because a new navigator on each render would be a new component
 * type and remount its screens.
 */
const Drawer = createDrawerNavigator();
const MINUTE = 60_000;
/**
 * Read once, so the times below keep their distances to each other while the tickets grow older as
 * the page stays open.
 */
const now = Date.now();
const { latte, croissant, cappuccino, avocadoToast, turkeyClub, lemonade, drip, cinnamonRoll } = exampleProducts;

/**
 * Copies the first selection of a default example line for the fields not named here, then
 * overwrites the modifier and option. The default line must have at least one selection, as the
 * non-null assertion hides an empty list from the type check.
 */
const choice = (of: { ID: number; NAME: string; SEQ: number; TYPE: number }, name: string, QUANTITY = 1) =>
  ({
    ...exampleLine().SELECTIONS[0]!,
    MODIFIER_ID: of.ID,
    MODIFIER_NAME: of.NAME,
    MODIFIER_TYPE: of.TYPE,
    SEQ: of.SEQ,
    OPTION_NAME: name,
    QUANTITY,
  }) satisfies LineItemSelection;
/**
 * Renames the fields of an order type to those a ticket carries. Spread it before any override:
 * the mobile ticket below takes the pickup type and then replaces its TICKET_TYPE_TYPE.
 */
const typed = ({ ID, NAME, TYPE, COLOR }: OrderType) => ({
  TICKET_TYPE_ID: ID,
  TICKET_TYPE_NAME: NAME,
  TICKET_TYPE_TYPE: TYPE,
  TICKET_TYPE_COLOR: COLOR,
});
const withMilk = exampleLine(latte, { QUANTITY: 2 });
// Assigns a new array instead of pushing, so an array shared with the example product would stay
// as it was. The two syrups share ID 77 and SEQ 4, which makes them two options of one modifier,
// with quantities 2 and 1.
withMilk.SELECTIONS = [
  ...withMilk.SELECTIONS,
  choice(exampleGroups.milk, "Oat"),
  choice({ ID: 77, NAME: "Syrup", SEQ: 4, TYPE: 3 }, "Vanilla", 2),
  choice({ ID: 77, NAME: "Syrup", SEQ: 4, TYPE: 3 }, "Caramel"),
];

const tickets: TicketRecord[] = [
  examplePaidTicket({
    NAME: "Noor Hale",
    ITEMS: [withMilk, exampleLine(avocadoToast, { NOTES: "No chili, please" })],
    NOTES: "Allergic to hazelnuts",
    DATE_SENT: now - 6 * MINUTE,
  }),
  examplePaidTicket({
    ...typed(exampleOrderTypes.pickup),
    TICKET_TYPE_TYPE: "MOBILE",
    NAME: "Otis Marsh",
    PLATFORM: "MOBILE",
    EMPLOYEE_NAME: null,
    ITEMS: [exampleLine(latte, { QUANTITY: 2 }), exampleLine(croissant)],
    DATE_SENT: now - 2 * MINUTE,
  }),
  exampleTicket({ NAME: "Register Order", ITEMS: [exampleLine(cappuccino)], DATE_SENT: now - MINUTE }),
  examplePaidTicket({
    ...typed(exampleOrderTypes.pickup),
    NAME: "Alder Bay Library",
    ITEMS: [exampleLine(turkeyClub, { QUANTITY: 6 }), exampleLine(lemonade, { QUANTITY: 6 })],
    DATE_SCHEDULED: now + 180 * MINUTE,
  }),
  exampleTicket({
    ...typed(exampleOrderTypes.delivery),
    NAME: "Quincy Featherstonehaugh-Montgomery",
    DATE_SENT: now - 7 * MINUTE,
    DATE_SCHEDULED: now + 20 * MINUTE,
    ITEMS: [{ ...exampleLine(turkeyClub), DATE_STARTED: now - 2 * MINUTE, DATE_CREATED: now }],
    INTERNAL_NOTES: "Regular, likes it crisp",
    PROMPT_RESPONSES: [
      { Prompts: { FULL_NAME: "Name on the Cup", SHORT_NAME: "Cup Name" }, Prompt_Responses: { ID: 1, RESPONSE: "Q" } },
    ],
    DELIVERY: {
      ID: 1,
      PAY_AT_DOOR: 1,
      DELIVERY_GROUP_ID: 5,
      DRIVE: { SUPPORT_ID: "x", DATE_PICKUP_ESTIMATED: now + 25 * MINUTE },
    } as TicketRecord["DELIVERY"],
  }),
  examplePaidTicket({
    ...typed(exampleOrderTypes.table),
    NAME: "Window 2",
    ITEMS: [
      { ...exampleLine(drip), DATE_STARTED: now - 5 * MINUTE, DATE_COMPLETED: now - MINUTE },
      { ...exampleLine(cinnamonRoll), DATE_STARTED: now - 5 * MINUTE },
    ],
    DATE_SENT: now - 9 * MINUTE,
  }),
];

/** The kitchen with a few orders. */
export default function Kitchen() {
  // The initializer of useState runs during the first render, before the children render, so
  // TicketScreen finds a filled store at once. An effect would run only after the screen had
  // rendered without the data. The state itself is not used.
  useState(() => {
    const { dispatch } = getStore()!;
    dispatch(updateMenu(exampleMenu));
    const deviceSettings = {
      HIDE_TICKET_NUMBERS: "0",
      SCHEDULED_VIEW: "30",
      TICKET_TIMER: "1",
      TICKET_TIMER_WARNING: "300",
      TICKET_TIMER_ERROR: "500",
    };
    dispatch(updateShop({ settings: exampleSettings, deviceSettings }));
    dispatch(updateTicketData(tickets));
    // The ID must equal the DELIVERY_GROUP_ID of the delivery ticket above, 5, for the two to
    // match.
    dispatch(setGroups([{ ID: 5, NAME: "North Side", COLOR: "2E8B57", DATE_CREATED: now }]));
  });
  return (
    <NavigationContainer>
      <Drawer.Navigator screenOptions={{ headerShown: false }}>
        <Drawer.Screen name="Tickets" component={TicketScreen} />
      </Drawer.Navigator>
    </NavigationContainer>
  );
}

/*
 * Stores a list of open orders, seats one of them at a table and adjusts the settings and products
 * that show these features. The orders are built in memory with times counted back from now, and
 * are then numbered and put in the order of the array. Seating comes after that, because it looks
 * for its party among the stored tickets. All writes happen inside a single database change, and a
 * check that is already there stops the whole seed, not just the seating.
 */
import { DAY, HOUR, MINUTE, type Time } from "@/records/common";
import { exampleDevices, exampleEmployees, exampleLocation } from "@/records/examples";
import { exampleOrderTypes } from "@/records/examples/menu";
import { exampleGroups, exampleProducts } from "@/records/examples/products";
import { exampleLine, examplePaymentIntent, exampleTicket } from "@/records/examples/tickets";
import type { Product } from "@/records/menu";
import type { TicketRecord } from "@/records/tickets";
import { FIRST_HOUR } from "@/values/businessDay";
import { seat } from "../office/checks";
import { toDelivery } from "../office/delivery";
import type { Office } from "../office/office";
import { settingsOf } from "../office/settings";
import { businessDay, shopDay, whenShown } from "../office/shopTime";
import { typeFields } from "../office/tickets";
import { exampleAddresses, newcomers } from "./customers";
import { pastTicketID } from "./pastIDs";
import { exampleTables } from "./tables";

const { latte, cappuccino, croissant, turkeyClub, lemonade, cookie, drip, caprese, bagel, icedLatte } = exampleProducts;

/** Orders that both registers have kept open, for each tab of their list, and a party at a table. */
export function seedSavedOrders(office: Office): void {
  if (office.checks.list().length) return;
  const now = Date.now();
  // The moment today's business began, as a timestamp. It is the earliest creation time for orders
  // less than a day old.
  const opening = whenShown(businessDay(now, exampleLocation.ID) + FIRST_HOUR * HOUR, exampleLocation.ID);
  const { june, priya } = newcomers;
  const atBar = { DEVICE_ID: exampleDevices.bar.ID, DEVICE_NAME: exampleDevices.bar.NAME };
  const toGo = typeFields(exampleOrderTypes.toGo);
  // `ago` is in milliseconds. An order at least a day old takes an ID made for its own past time,
  // while a younger one keeps the ID from `exampleTicket`. `more` is spread last, so it wins over
  // the defaults. Ten minutes after opening, an order from 40 minutes ago is dated at the opening
  // itself.
  const order = (NAME: string, ago: number, products: Product[], more: Partial<TicketRecord> = {}) =>
    exampleTicket({
      NAME,
      ...(ago >= DAY && { ID: pastTicketID(office, now - ago) }),
      DATE_SENT: null,
      DATE_CREATED: ago < DAY ? Math.max(now - ago, opening) : now - ago, // also at ten past five
      ITEMS: products.map((product) => exampleLine(product)),
      ...more,
    });
  // Half past the given hour on the next shop day: 7 gives 7:30 and 12 gives 12:30.
  const tomorrow = (hour: number) =>
    whenShown(shopDay(now, exampleLocation.ID) + DAY + hour * HOUR + 30 * MINUTE, exampleLocation.ID);

  office.db.change(() => {
    // Put first, because the tab below names this card's ID as its pre-authorization.
    const card = office.keyedCards.put({ ID: "pm_example1", brand: "visa", last4: "4242", kind: "good" });
    // Built ahead of the list, since its payment intent is made from the same items and must carry
    // the ID that the ticket already refers to.
    const tab = order(priya.FULL_NAME, 25 * MINUTE, [icedLatte, cookie], { ...atBar, PHONE: priya.PHONE });
    const orders = [
      order("Book Club", 40 * MINUTE, [latte, cappuccino, drip, croissant, cookie, caprese]),
      {
        ...tab,
        PAYMENT_INTENT: examplePaymentIntent(tab.ITEMS, { ID: tab.PAYMENT_INTENT_ID, PRE_AUTHORIZATION_ID: card.ID }),
      },
      order("Theo", 8 * MINUTE, [bagel, drip], toGo),
      order("Rowing Club", HOUR, [croissant, croissant, drip], { ...atBar, ...toGo, DATE_SCHEDULED: tomorrow(7) }),
      order(june.FULL_NAME, 50 * MINUTE, [turkeyClub, lemonade], {
        ...typeFields(exampleOrderTypes.delivery),
        PHONE: june.PHONE,
        DATE_SCHEDULED: tomorrow(12),
        DELIVERY: deliveryTo(office, june.ACCOUNT_ID, tomorrow(12)),
      }),
      order("Marta", DAY + HOUR, [cappuccino], atBar),
      order("Harbor Office", 2 * DAY, [caprese, lemonade], { ...toGo, DATE_SCHEDULED: now - DAY - HOUR }),
    ];
    // Numbers are drawn while storing, so they follow the array. `startMorning` draws from the
    // same "ticket number" sequence.
    for (const ticket of orders) office.tickets.put({ ...ticket, TICKET_NUMBER: office.db.next("ticket number", 101) });

    // "Window 2" is also the name of an open ticket from `startMorning`. If that one is stored it
    // becomes the party, otherwise the Book Club is seated.
    const party = office.tickets.find(({ NAME }) => NAME === exampleTables[1]!.NAME) ?? orders[0]!;
    seat(office, party, exampleTables[1]!.ID, exampleEmployees.barista.ID);
    // The present settings are spread first, so that the rest survive when the whole record is
    // put. Both switches are "0" in `locationChoices`.
    const SETTINGS = {
      ...settingsOf(office, exampleLocation.ID),
      SAVED_TICKET_MODAL_TABS: "1",
      TABLE_SERVICE_ENABLED: "1",
    };
    office.settings.put({ ID: exampleLocation.ID, SETTINGS });
    disableSome(office);
  });
}

/**
 * The account must be one of those in `exampleAddresses`, as the result of the search is used
 * without a check.
 */
const deliveryTo = (office: Office, account: number | null, DATE_SCHEDULED: Time) =>
  toDelivery(
    office,
    { LOCATION_ID: exampleLocation.ID, DATE_SCHEDULED, DELIVERY: null },
    { ADDRESS: exampleAddresses.find(({ ACCOUNT_ID }) => ACCOUNT_ID === account)!, PAY_AT_DOOR: 1 },
  );

/** What edit mode lists as disabled. */
function disableSome({ products }: Office): void {
  // Starts from the stored product and not from the example, so fields that were changed earlier
  // are kept.
  const change = ({ ID }: Product, fields: Partial<Product>) => products.put({ ...products.get(ID)!, ...fields });
  change(exampleProducts.gingerShot, { ENABLED: 0, INVENTORY: 0, INVENTORY_ID: 1806 });
  change(exampleProducts.affogato, { ENABLED: 0, KIOSK_ENABLED: 0 });
  // A product carries its own copy of a customization group, so a group has to be switched off in
  // each product that has it. The product's other groups pass through as they are.
  const off = [exampleGroups.fillings.ID, exampleGroups.dressing.ID];
  for (const product of products.filter(({ CUSTOMIZATIONS }) => CUSTOMIZATIONS.some(({ ID }) => off.includes(ID)))) {
    const CUSTOMIZATIONS = product.CUSTOMIZATIONS.map((group) =>
      off.includes(group.ID) ? { ...group, ENABLED: 0 as const } : group,
    );
    change(product, { CUSTOMIZATIONS });
  }
}

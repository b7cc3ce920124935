/*
 * Fills the demo with delivery orders in different states: late, due soon, to be paid at the door,
 * scheduled for later, and one already delivered. `seedDeliveries` passes each through
 * `addDelivery`, which works out its times, builds the ticket and stores it with its delivery. The
 * barista's open timesheet becomes the driver's, so that card has to be there first.
 */
import { MINUTE } from "@/records/common";
import { exampleEmployees, exampleLocation } from "@/records/examples";
import { exampleOrderTypes } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, exampleTicket } from "@/records/examples/tickets";
import type { Product } from "@/records/menu";
import type { Delivery } from "@/records/tickets";
import { toDelivery } from "../office/delivery";
import type { Office } from "../office/office";
import { openCardOf } from "../office/staff";
import { typeFields } from "../office/tickets";
import { addressesInZones } from "./addresses";
import { paidByCard } from "./paidByCard";

interface Order {
  /**
   * An index into `addressesInZones`, not a house number. The list has 26 entries, so 25 is the
   * last, 14 Cedar Court; changing `streets` moves the orders elsewhere.
   */
  name: string;
  /** Which of the town's addresses. */
  house: number;
  products: Product[];
  /** Minutes from now. */
  due: number;
  isScheduled?: boolean;
  /** It is paid at the door, with this tip. */
  doorTip?: number;
}

const { latte, croissant, cappuccino, turkeyClub, lemonade, avocadoToast, coldBrew, cinnamonRoll } = exampleProducts;

/**
 * Hugo and Ida share address 9, so two orders go to one door.
 */
const waiting: Order[] = [
  { name: "Gwen Lowe", house: 19, products: [turkeyClub, lemonade], due: -8 },
  { name: "Hugo Rana", house: 9, products: [latte, croissant], due: 14 },
  { name: "Ida Stone", house: 9, products: [avocadoToast], due: 22 },
  { name: "Jonas Voss", house: 18, products: [turkeyClub, coldBrew], due: 28, doorTip: 400 },
  { name: "Kaya Tran", house: 25, products: [cappuccino, cinnamonRoll], due: 37 },
  { name: "Alder Bay Elementary", house: 14, products: [lemonade, turkeyClub, croissant], due: 150, isScheduled: true },
];

/** Orders that wait for a driver, and a driver who is back from the day's first run. */
export function seedDeliveries(office: Office): void {
  // Any delivery run means the seeding was done, so a second call adds nothing.
  if (office.deliveryRuns.list().length) return;
  const now = Date.now();
  const card = openCardOf(office, exampleEmployees.barista.ID)!;
  office.db.change(() => {
    for (const order of waiting) addDelivery(office, order);
    const { EMPLOYEE_ID, FULL_NAME: EMPLOYEE_NAME } = office.timesheets.put({ ...card, DELIVERY: 1, COLOR: "2f7dc6" });
    const ago = (minutes: number) => now - minutes * MINUTE;
    // The order was due 30 minutes ago and delivered 32 minutes ago, so just in time.
    const way = { DATE_STARTED: ago(42), DATE_ARRIVED: ago(34), DATE_DELIVERED: ago(32) };
    const order = { name: "Mina Osei", house: 6, products: [latte, avocadoToast], due: -30 };
    const { ID } = addDelivery(office, order, { EMPLOYEE_ID, EMPLOYEE_NAME, DELIVERY_RUN_ID: 1, ...way });
    // The run and the delivery name each other, by DELIVERY_RUN_ID and TICKETS. The ticket is
    // therefore stored first, as its ID is needed here. The driver came back 24 minutes ago, two
    // before the estimate.
    office.deliveryRuns.put({
      ID: 1,
      LOCATION_ID: exampleLocation.ID,
      EMPLOYEE_ID,
      TIMESHEET_ID: card.ID,
      TICKETS: [ID],
      DATE_STARTED: way.DATE_STARTED,
      DATE_ESTIMATE: ago(22),
      DATE_ARRIVED: ago(24),
    });
  });
}

/** An order from the website. It is cooked, unless it is for later. */
export function addDelivery(office: Office, order: Order, more: Partial<Delivery> = {}) {
  const { name, house, products, due, isScheduled, doorTip } = order;
  const DATE_ESTIMATE = Date.now() + due * MINUTE;
  // Sent 40 minutes before it is due, but at least two minutes ago. Due in 14 minutes means sent
  // 26 minutes ago; due in 150 would fall in the future, so it becomes two minutes ago. Cooking
  // takes two minutes, so it never ends later than now.
  const DATE_SENT = Math.min(DATE_ESTIMATE - 40 * MINUTE, Date.now() - 2 * MINUTE);
  const cooked = isScheduled ? {} : { DATE_STARTED: DATE_SENT, DATE_COMPLETED: DATE_SENT + 2 * MINUTE };
  const tips = doorTip ? [tipLine(doorTip)] : [];
  // An order with a door tip isn't paid yet, so it skips `paidByCard`.
  const ticket = (doorTip ? exampleTicket : paidByCard)({
    ...typeFields(exampleOrderTypes.delivery),
    ...{ DEVICE_ID: null, DEVICE_NAME: null, EMPLOYEE_ID: null, EMPLOYEE_NAME: null, PLATFORM: "WEB" },
    ...cooked,
    NAME: name,
    TICKET_NUMBER: office.db.next("ticket number", 101),
    ITEMS: [...products.map((product) => exampleLine(product, cooked)), ...tips],
    DATE_SENT,
    DATE_SCHEDULED: isScheduled ? DATE_ESTIMATE : null,
  });
  const delivery = toDelivery(office, ticket, { ADDRESS: addressesInZones[house]!, PAY_AT_DOOR: doorTip ? 1 : 0 });
  // `more` comes last and so can add a driver and times to the delivery, or replace its estimate.
  return office.tickets.put({ ...ticket, DELIVERY: { ...delivery, DATE_ESTIMATE, ...more } });
}

/**
 * Borrows a latte's line for its shape and clears what ties it to the product. Without tax, TOTAL
 * is the tip itself.
 */
const tipLine = (AMOUNT: number) =>
  exampleLine(latte, {
    NAME: "Tip",
    TYPE: "PRE_TIP",
    OBJECT_ID: null,
    LOGO: null,
    AMOUNT,
    AMOUNT_TAX: 0,
    TOTAL: AMOUNT,
    TAX_RATES: [],
    SELECTIONS: [],
  });

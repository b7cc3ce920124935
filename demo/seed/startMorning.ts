/*
 * Puts four orders of the current day into the office: one paid at the café, two paid online and
 * one still open at the bar. They are built in full before anything is written, then numbered and
 * stored together in a single change. Times are counted from the moment of the call, so the orders
 * look recent whenever it runs.
 */
import { MINUTE } from "@/records/common";
import { exampleDevices } from "@/records/examples";
import { exampleOrderTypes } from "@/records/examples/menu";
import { exampleProducts } from "@/records/examples/products";
import { exampleLine, exampleTicket } from "@/records/examples/tickets";
import type { TicketRecord } from "@/records/tickets";
import type { Office } from "../office/office";
import { typeFields } from "../office/tickets";
import { paidByCard } from "./paidByCard";
import { LAST_PAST_ID } from "./pastIDs";

/** What the café has in hand when somebody opens it for the first time: the kitchen isn't empty. */
export function startMorning({ db, tickets }: Office): void {
  // Tickets of the seeded past have IDs up to LAST_PAST_ID and don't count, so this can run after
  // the past is seeded. One newer ticket is enough to skip it.
  if (tickets.find(({ ID }) => ID > LAST_PAST_ID)) return;
  const now = Date.now();
  const { latte, croissant, cappuccino, avocadoToast, turkeyClub, lemonade, drip, cinnamonRoll } = exampleProducts;
  // No register and no employee took an online order, so these fields are cleared explicitly.
  const online = { DEVICE_ID: null, DEVICE_NAME: null, EMPLOYEE_ID: null, EMPLOYEE_NAME: null };
  // The library's order has a time three hours ahead and is given no DATE_SENT. `seedSavedOrders`
  // finds the open one by its name, "Window 2", which has to match the table's.
  const orders: TicketRecord[] = [
    paidByCard({
      NAME: "Noor Hale",
      ITEMS: [exampleLine(cappuccino), exampleLine(avocadoToast, { NOTES: "No chili, please" })],
      DATE_SENT: now - 6 * MINUTE,
    }),
    paidByCard({
      ...online,
      ...typeFields(exampleOrderTypes.pickup),
      NAME: "Otis Marsh",
      PLATFORM: "MOBILE",
      ITEMS: [exampleLine(latte, { QUANTITY: 2 }), exampleLine(croissant)],
      DATE_SENT: now - 2 * MINUTE,
    }),
    paidByCard({
      ...online,
      ...typeFields(exampleOrderTypes.pickup),
      NAME: "Alder Bay Library",
      PLATFORM: "WEB",
      ITEMS: [exampleLine(turkeyClub, { QUANTITY: 6 }), exampleLine(lemonade, { QUANTITY: 6 })],
      DATE_SCHEDULED: now + 180 * MINUTE,
    }),
    // Still open: it can be picked up at the register and paid.
    exampleTicket({
      ...typeFields(exampleOrderTypes.table),
      NAME: "Window 2",
      DEVICE_NAME: exampleDevices.bar.NAME,
      DEVICE_ID: exampleDevices.bar.ID,
      ITEMS: [exampleLine(drip), exampleLine(cinnamonRoll)],
    }),
  ];
  db.change(() => {
    for (const order of orders) tickets.put({ ...order, TICKET_NUMBER: db.next("ticket number", 101) });
  });
}

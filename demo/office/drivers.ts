// A driver is an open time card that is marked for delivery. With driver banking they carry cash: a drawer of their own.

import { TRANSACTION_TYPES } from "@/backoffice/constants";
import type { PaymentSource } from "@/records/checkout";
import type { Time } from "@/records/common";
import type { DeliveryOrder } from "@/records/delivery";
import type { DriverBankOrder } from "@/records/staff";
import { type Call, Refusal } from "../call";
import {
  activeDrawer,
  addDrawer,
  bookCash,
  bookEvent,
  findOpenDrawer,
  newEvent,
  type OfficeDrawer,
  saveDrawer,
} from "./cash";
import { listOrders, milesBetween, zoneOf } from "./delivery";
import { listOwn } from "./located";
import { earnPoints } from "./loyalty";
import type { Office } from "./office";
import { isTip, pay } from "./payments";
import { settingsOf } from "./settings";
import { type OfficeCard, openCardOf } from "./staff";
import { sum } from "./sum";
import { asCharged, finish } from "./tickets";

export function findDriver({ office, location }: Call, employee: unknown): OfficeCard {
  const card = openCardOf(office, Number(employee));
  if (!card?.DELIVERY || card.LOCATION_ID !== location.ID) throw new Refusal("DRIVER_INVALID", "This is no driver.");
  return card;
}

export const openRunOf = ({ deliveryRuns }: Office, driver: OfficeCard) =>
  deliveryRuns.find(({ EMPLOYEE_ID, DATE_ARRIVED }) => EMPLOYEE_ID === driver.EMPLOYEE_ID && DATE_ARRIVED == null);

export const bankOf = (call: Call, driver: OfficeCard) =>
  listOwn(call, call.office.drawers).find(
    ({ EMPLOYEE_ID, DATE_CLOSE }) => EMPLOYEE_ID === driver.EMPLOYEE_ID && !DATE_CLOSE,
  );

/** Its starting cash comes out of the drawer that the request names. */
export function openBank(call: Call, { EMPLOYEE_ID, FULL_NAME }: OfficeCard): void {
  const { office, location, body } = call;
  const AMOUNT_OPEN = Number(settingsOf(office, location.ID).DRIVER_BANK_DEFAULT) || 0;
  bookEvent(call, findOpenDrawer(call, body.DRAWER_ID), {
    AMOUNT: 0 - AMOUNT_OPEN,
    NOTES: `Driver bank for ${FULL_NAME}`,
  });
  addDrawer(office, {
    LOCATION_ID: location.ID,
    EMPLOYEE_ID,
    EMPLOYEE_NAME: FULL_NAME,
    DATE_OPEN: Date.now(),
    AMOUNT_OPEN,
  });
}

/** What a driver delivered between two times. */
export const listBankOrders = (call: Call, employee: number, from: Time, until = Date.now()): DriverBankOrder[] =>
  listOrders(call)
    .filter(
      ({ DELIVERY: { EMPLOYEE_ID, DATE_DELIVERED: at } }) =>
        EMPLOYEE_ID === employee && at && at >= from && at <= until,
    )
    .map((order) => toBankOrder(call, order));

function toBankOrder(call: Call, order: DeliveryOrder): DriverBankOrder {
  const { DELIVERY } = order;
  const { ID, NAME, ITEMS, PAYMENT_INTENT } = asCharged(order);
  const due = DELIVERY.PAY_AT_DOOR ? sum(ITEMS, (line) => (line.DATE_PAYED ? 0 : line.TOTAL)) : 0;
  const atDoor = call.office.doorPayments.get(ID)?.AMOUNT ?? due;
  const zone = zoneOf(call, DELIVERY.ADDRESS);
  const miles = milesBetween(call.location, DELIVERY.ADDRESS);
  const isCash = atDoor > 0 || PAYMENT_INTENT.PAYMENTS.every(({ TYPE }) => TYPE === "CASH");
  return {
    ID,
    NAME,
    TOTAL: atDoor || PAYMENT_INTENT.TOTAL,
    TIP: sum(ITEMS, (line) => (isTip(line) ? line.AMOUNT - line.AMOUNT_REFUNDED : 0)),
    DELIVERY_COMPENSATION: zone ? zone.DELIVERY_COMPENSATION + Math.round(miles * zone.MILE_COMPENSATION) : 0,
    PAY_AT_DOOR: atDoor > 0 ? 1 : 0,
    TRANSACTION_TYPE: isCash ? TRANSACTION_TYPES.CASH : TRANSACTION_TYPES.CARD,
  };
}

/**
 * The driver keeps what they have earned and hands in the rest of the starting cash, which is the request's `AMOUNT`.
 * Beside it comes the cash of the doors, which pays its own tickets. All of it lies in a drawer then: the bank is empty.
 */
export function settleBank(call: Call, bank: OfficeDrawer): void {
  const { office, body, number, tell } = call;
  const orders = listBankOrders(call, bank.EMPLOYEE_ID!, bank.DATE_OPEN!);
  const earned = sum(orders, ({ TIP, DELIVERY_COMPENSATION }) => TIP + DELIVERY_COMPENSATION);
  const AMOUNT = bank.AMOUNT_OPEN - earned;
  if (number("AMOUNT") !== AMOUNT) throw new Refusal("AMOUNT_INVALID", "The driver's orders have changed meanwhile.");
  // Banking may have been switched off while the driver was out: then no drawer is named.
  const drawer = body.DRAWER_ID == null ? activeDrawer(call) : findOpenDrawer(call, body.DRAWER_ID);
  if (drawer) bookEvent(call, drawer, { AMOUNT, NOTES: `Driver bank of ${bank.EMPLOYEE_NAME}` });

  const atDoors = orders.filter(({ PAY_AT_DOOR }) => PAY_AT_DOOR);
  for (const { ID, TOTAL, TIP } of atDoors) {
    const cash = { TYPE: "CASH", AMOUNT: TOTAL, AMOUNT_TIP: TIP, CONTENT: TOTAL } as PaymentSource;
    const paid = earnPoints(
      office,
      pay(office, asCharged(office.tickets.get(ID)!), [cash], { EMPLOYEE_ID: bank.EMPLOYEE_ID, DEVICE_ID: null }),
    );
    tell("TICKET_PROCESSED", paid);
    office.tickets.put(finish(office, paid, tell));
    office.doorPayments.put({ ID, AMOUNT: TOTAL });
    bookCash(call, TOTAL, drawer?.ID);
  }
  const card = openCardOf(office, bank.EMPLOYEE_ID)!;
  const AMOUNT_TIPS_PAYED = card.AMOUNT_TIPS_PAYED + sum(orders, ({ TIP }) => TIP);
  office.timesheets.put({ ...card, AMOUNT_TIPS_PAYED });
  const taken = { "Tips and delivery pay": earned, "Handed in": AMOUNT };
  const PAYINS = Object.entries(taken).map(([NOTES, cents]) => newEvent(office, { AMOUNT: 0 - cents, NOTES }));
  saveDrawer(office, { ...bank, PAYINS, DATE_CLOSE: Date.now(), AMOUNT_CLOSE: 0, CASH_REMAINING: 0 });
}

// One sale of the past: who came, how they paid, and what became of it.
import { fetchCustomLineItem, fetchGiftCardLineItem, fetchLineItemSelection } from "@/pricing/lines";
import { getServiceFees } from "@/pricing/serviceFees";
import { type Cents, MINUTE, type Time } from "@/records/common";
import { exampleMenu, exampleOrderTypes } from "@/records/examples/menu";
import { examplePaymentIntent, exampleStoredLine, exampleTicket } from "@/records/examples/tickets";
import type { OrderType } from "@/records/menu";
import type { Location } from "@/records/shop";
import type { Delivery, LineItem, Payment, PaymentType, TicketRecord } from "@/records/tickets";
import { pointsLeft, withPoints } from "../office/loyalty";
import type { Office } from "../office/office";
import { withPayments } from "../office/payments";
import { sharesOfAmount, sharesOfLines, withRefund } from "../office/refunds";
import { shopTime } from "../office/shopTime";
import { sum } from "../office/sum";
import { typeFields, withLines } from "../office/tickets";
import { addressesInZones } from "./addresses";
import { onDuty } from "./crew";
import { newcomers, regulars } from "./customers";
import type { Dice } from "./dice";
import { exampleGiftCard } from "./giftCards";
import { pastTicketID } from "./pastIDs";
import { rollOrder } from "./pastOrders";

export type Occasion =
  "held" | "invoice" | "voucher" | "third party" | "line refunded" | "amount refunded" | "refunded" | "voided";

export interface Sale {
  location: Location;
  /** 1: yesterday. */
  ago: number;
  /**
   * The real time, not the shop's: order converts it with shopTime where the hour of the day
   * matters.
   */
  time: Time;
  dice: Dice;
  /** What makes it stand out. */
  occasion?: Occasion;
}

type Seeding = Sale & { office: Office; nextID: () => number };

/**
 * order builds the ticket, pay settles it and afterwards takes back what was refunded; it is
 * stored once, when it is finished. Gift cards are stored on the way, as they are sold or spent. A
 * card can pay only if the sale that sold it was seeded earlier, so the oldest sales have to come
 * first for cards to be used.
 */
export function seedSale(office: Office, sale: Sale): void {
  const seeding = { ...sale, office, nextID: () => office.db.next("past record", 20_000_001) };
  const channel = rollChannel(sale);
  const ticket = afterwards(seeding, pay(seeding, order(seeding, channel), channel));
  // Points are reckoned last, on the ticket as payments and refunds have left it, and only for a
  // guest with an account.
  office.tickets.put(ticket.ACCOUNT_ID ? withPoints(ticket, pointsLeft(ticket)) : ticket);
}

// ---------------------------------------------------------------------------------------------------------- the order

interface Channel {
  PLATFORM: string;
  type: OrderType;
}

const { forHere, toGo, table, pickup, delivery, tab } = exampleOrderTypes;

/**
 * The weights add up to 100, so they read as percentages: 70 at a register, 9 at the kiosk, 21
 * online.
 */
const CHANNELS: [Channel, number][] = [
  [{ PLATFORM: "POS", type: forHere }, 28],
  [{ PLATFORM: "POS", type: toGo }, 34],
  [{ PLATFORM: "POS", type: table }, 6],
  [{ PLATFORM: "POS", type: tab }, 2],
  [{ PLATFORM: "KIOSK", type: toGo }, 9],
  [{ PLATFORM: "MOBILE", type: pickup }, 13],
  [{ PLATFORM: "WEB", type: pickup }, 4],
  [{ PLATFORM: "WEB", type: delivery }, 4],
];

function rollChannel({ dice, occasion }: Sale): Channel {
  if (occasion === "third party") return { PLATFORM: "WEB", type: pickup };
  return occasion ? { PLATFORM: "POS", type: occasion === "held" ? tab : toGo } : dice.weighted(CHANNELS);
}

const KNOWN = [...regulars.slice(0, 20), ...Object.values(newcomers)];
const CALLED = "Alma Bruno Chiara Dario Esme Felix Greta Hana Imre Jules Kofi Lena Milo Nadia Oskar Paloma".split(" ");
const NOTES = ["No straws, please", "Extra napkins", "Picking up for a friend", "Running five minutes late"];

function order(seeding: Seeding, { PLATFORM, type }: Channel): TicketRecord {
  const { office, location, ago, time, dice, occasion, nextID } = seeding;
  const isOnline = PLATFORM === "MOBILE" || PLATFORM === "WEB";
  const patron = isOnline || dice.percent(18) ? dice.oneOf(KNOWN) : null;
  const called = occasion || PLATFORM === "KIOSK" || dice.percent(70) ? dice.oneOf(CALLED) : "Register Order";
  // Only the first two registers sell, the first in 70 of 100 sales. If the location lacks the one
  // that is rolled, the ticket has no device, just like an online order.
  const registers = office.devices.filter(({ LOCATION_ID }) => LOCATION_ID === location.ID).slice(0, 2);
  const device = isOnline ? undefined : registers[dice.percent(70) ? 0 : 1];
  // The hour at which the shift changes is rolled anew for each sale, so the crews overlap around
  // noon: a sale at 12:30 falls to the early one if 13 is rolled, to the late one if 12 is. Before
  // 11 it is always early, from 14 on always late.
  const cashier = () =>
    onDuty(
      location.ID,
      ago,
      new Date(shopTime(time, location.ID)).getUTCHours() < dice.between(11, 14) ? "early" : "late",
    );
  const employee = PLATFORM === "POS" ? cashier() : null;
  const progress = {
    DATE_STARTED: time + dice.between(1, 3) * MINUTE,
    DATE_COMPLETED: time + dice.between(4, 9) * MINUTE,
  };
  // The ID falls by one for every five seconds back: a sale one day before the start gets
  // 1,400,000 - 17,280 = 1,382,720, or the next lower one that is free. It isn't taken until
  // seedSale stores the ticket, so one sale has to be finished before the next begins.
  const ID = pastTicketID(office, time);
  const intentID = nextID();
  const empty = exampleTicket({
    ID,
    UNIQUE_ID: `tick_past${ID}`,
    TICKET_NUMBER: office.db.next("ticket number", 101),
    NAME: occasion === "invoice" ? "Harbor Rowing Club" : patron?.FULL_NAME || called,
    PHONE: patron?.PHONE ?? null,
    EMAIL: patron?.EMAIL ?? null,
    ACCOUNT_ID: patron?.ACCOUNT_ID ?? null,
    LOCATION_ID: location.ID,
    TYPE: occasion === "invoice" ? "INVOICE" : "TAVERO",
    PLATFORM,
    THIRD_PARTY_ID: occasion === "third party" ? `EATS-${ID}` : null,
    DEVICE_ID: device?.ID ?? null,
    DEVICE_NAME: device?.NAME ?? null,
    EMPLOYEE_ID: employee?.ID ?? null,
    EMPLOYEE_NAME: employee?.FULL_NAME ?? null,
    ...typeFields(type),
    NOTES: isOnline && dice.percent(15) ? dice.oneOf(NOTES) : null,
    DATE_SENT: time,
    DATE_SCHEDULED: isOnline && dice.percent(25) ? time + 20 * MINUTE : null,
    DATE_VIEWED: progress.DATE_STARTED,
    ...progress,
    DATE_CLOSED: progress.DATE_COMPLETED,
    BATCHES: [{ ID: nextID(), DATE_CREATED: time, DATE_SENT: time }],
    DELIVERY: type === delivery ? delivered(seeding, progress.DATE_COMPLETED) : null,
    ITEMS: [],
    PAYMENT_INTENT: examplePaymentIntent([], {
      ID: intentID,
      UNIQUE_ID: `pi_past${ID}`,
      LOCATION_ID: location.ID,
      DATE_CREATED: time,
    }),
  });

  const { items, discounts } = rollOrder(
    dice,
    shopTime(time, location.ID),
    Boolean(occasion) || type === delivery || type === table,
  );
  // Service fees are reckoned on the items alone, before fees, tip and delivery are added. The
  // reward is 0 because pay decides on one only later.
  const base = { total: sum(items, ({ TOTAL }) => TOTAL), amount: sum(items, ({ AMOUNT }) => AMOUNT) };
  const fees = getServiceFees(exampleMenu.serviceFees, { ...base, type: type.ID, isTaxed: true, reward: 0 });
  const lines = [
    ...items.map((line) => ({ ...line, ...progress })),
    ...fees.map(({ line }) => line),
    ...(type === delivery ? [fetchCustomLineItem(250, "Delivery Fee", "FEE", { AMOUNT_FEES: 250 })] : []),
  ];
  const given = discounts.map((discount) => ({ ...discount, ID: nextID(), EMPLOYEE_ID: employee?.ID ?? null }));
  // The discounts go on the empty ticket first. The lines follow one at a time, since withLine
  // counts those on the ticket to number the next.
  const ticket = lines.reduce((held, line) => withLine(seeding, held, line), withLines(empty, [], given));
  return PLATFORM === "POS" && !occasion && dice.percent(3) ? withGiftCard(seeding, ticket) : ticket;
}

/**
 * Needs a ticket that has its batch already. The line gets a new ID in place of the one it came
 * with, and SEQ runs from 1 in the order of adding.
 */
function withLine({ time, nextID }: Seeding, ticket: TicketRecord, line: LineItem): TicketRecord {
  const stored: LineItem = {
    DATE_STARTED: null,
    DATE_COMPLETED: null,
    ...exampleStoredLine({ ...line, ID: nextID(), DATE_CREATED: time }),
    TICKET_ID: ticket.ID,
    BATCH_ID: ticket.BATCHES[0]!.ID,
    SEQ: ticket.ITEMS.length + 1,
    DATE_REFUNDED: null,
    AUTO_COMPLETED: 0,
  };
  return withLines(ticket, [...ticket.ITEMS, stored]);
}

/**
 * An order of 12:00 that is ready at 12:06 leaves at 12:10, arrives at 12:23 and is handed over at
 * 12:25, before the estimate of 12:40.
 */
const delivered = ({ location, ago, dice, time, nextID }: Seeding, ready: Time): Delivery => ({
  ID: nextID(),
  ADDRESS: dice.oneOf(addressesInZones),
  PAY_AT_DOOR: 0,
  DATE_ESTIMATE: time + 40 * MINUTE,
  DATE_STARTED: ready + 4 * MINUTE,
  DATE_ARRIVED: ready + 17 * MINUTE,
  DATE_DELIVERED: ready + 19 * MINUTE,
  EMPLOYEE_ID: onDuty(location.ID, ago, "early").ID,
  EMPLOYEE_NAME: onDuty(location.ID, ago, "early").FULL_NAME,
  DELIVERY_GROUP_ID: null,
  DELIVERY_GROUP_NAME: null,
  DELIVERY_RUN_ID: null,
  DRIVE: null,
});

/** The gift cards that were sold in the past are numbered from here. Only those are spent in it. */
const FIRST_CARD = 50_001;

/**
 * Sells a card as one more line and stores the card itself. The same number stands in the line's
 * selection and in the card's PAN_ID, and the card's log points back to the ticket and the line,
 * which is the last one because withLine has just added it.
 */
function withGiftCard(seeding: Seeding, unsold: TicketRecord): TicketRecord {
  const { office, location, time, dice } = seeding;
  const ID = office.db.next("past gift card", FIRST_CARD);
  const PAN_ID = `60064900770${ID}`;
  const price = dice.oneOf([2500, 5000]);
  const number = fetchLineItemSelection({ MODIFIER_NAME: "PAN", MODIFIER_TYPE: -1, OPTION_NAME: PAN_ID });
  const ticket = withLine(seeding, unsold, fetchGiftCardLineItem({ price, selections: [number] }));
  const sold = { TYPE: "ACTIVATION", AMOUNT: price, TICKET_ID: ticket.ID, LINE_ID: ticket.ITEMS.at(-1)!.ID };
  const card = { ...exampleGiftCard(ID, PAN_ID, [price]), LOCATION_ID: location.ID, DATE_CREATED: time };
  office.giftCards.put({ ...card, LOGS: [{ ...sold, DATE_CREATED: time }] });
  return ticket;
}

// -------------------------------------------------------------------------------------------------------- the payment

const AT_THE_COUNTER: [PaymentType[], number][] = [
  [["CARD_PRESENT"], 62],
  [["CASH"], 24],
  [["GIFT_CARD"], 4],
  [["E_GIFT_CARD"], 2],
  [["CARD_NOT_PRESENT"], 2],
  [["CUSTOM_TYPE"], 3],
  [["CASH", "CARD_PRESENT"], 3],
];

/**
 * The order of the tests counts: occasions with a tender of their own come first, then whatever is
 * paid online, and the occasions that are left fall to a card at the counter.
 */
function rollTenders({ dice, occasion }: Sale, { PLATFORM, type }: Channel): PaymentType[] {
  if (occasion === "line refunded") return ["CASH"];
  if (occasion === "voucher") return ["CUSTOM_TYPE"];
  if (occasion === "invoice" || PLATFORM === "MOBILE" || PLATFORM === "WEB") return ["CARD_NOT_PRESENT"];
  return occasion || type === tab || PLATFORM === "KIOSK" ? ["CARD_PRESENT"] : dice.weighted(AT_THE_COUNTER);
}

/**
 * Splits the total over the tenders; the last one takes the remainder and the whole tip. With a
 * TOTAL of 1235 and a tip of 247, cash and card become 617 in cash and 618 + 247 = 865 by card,
 * together 1482.
 */
function pay(seeding: Seeding, untipped: TicketRecord, channel: Channel): TicketRecord {
  const { time, dice, occasion } = seeding;
  const isRewarded = untipped.ACCOUNT_ID && channel.PLATFORM === "POS" && !occasion && dice.percent(8);
  const tenders: PaymentType[] = isRewarded ? ["REWARD", "CARD_PRESENT"] : rollTenders(seeding, channel);
  const { TOTAL } = untipped.PAYMENT_INTENT;
  // A held sale gets no tip. Otherwise the last tender decides, unless TIPPED names the occasion:
  // 60 in 100 tip by card, 8 by anything else.
  const isTipped =
    occasion !== "held" && dice.percent(TIPPED[occasion ?? ""] ?? (tenders.at(-1)!.startsWith("CARD") ? 60 : 8));
  const tip = !isTipped ? 0 : TOTAL < 1000 ? dice.oneOf([100, 100, 200]) : Math.round(TOTAL * dice.oneOf(TIPS));
  const tipLine = fetchCustomLineItem(tip, "Tip", occasion === "third party" ? "THIRD_PARTY_TIP" : "TIP");
  const ticket = tip ? withLine(seeding, untipped, tipLine) : untipped;
  // A reward pays for the ticket's first line. With a single tender the factor is 0, so first is 0
  // and the whole total falls to the last payment.
  const first = isRewarded ? ticket.ITEMS[0]!.TOTAL : Math.floor(TOTAL / 2) * (tenders.length - 1);
  const payments = tenders.map((TYPE, at) =>
    at < tenders.length - 1
      ? take(seeding, ticket, TYPE, first, 0)
      : take(seeding, ticket, TYPE, TOTAL - first + tip, tip),
  );
  // A reward can cover the whole total, which leaves the card nothing to pay; such a payment is
  // dropped.
  return withPayments(
    ticket,
    payments.filter(({ AMOUNT }) => AMOUNT > 0),
    time,
  );
}

/** How many in a hundred tip, where it doesn't follow from their tender. */
const TIPPED: Record<string, number> = { voucher: 100, "third party": 100 };
const TIPS = [0.1, 0.15, 0.18, 0.2];
const BRANDS = ["visa", "visa", "visa", "mastercard", "mastercard", "amex", "discover"];

function take(seeding: Seeding, ticket: TicketRecord, TYPE: PaymentType, AMOUNT: Cents, AMOUNT_TIP: Cents): Payment {
  const { office, time, dice, occasion, nextID } = seeding;
  const ID = nextID();
  const payment = {
    ID,
    UNIQUE_ID: `pay_past${ID}`,
    PAYMENT_INTENT_ID: ticket.PAYMENT_INTENT_ID,
    TYPE,
    AMOUNT,
    AMOUNT_TIP,
    AMOUNT_REFUNDED: 0,
    DATE_CREATED: time,
    DATE_CAPTURED: occasion === "held" ? null : time,
    CARD: null,
  };
  if (TYPE === "REWARD") return { ...payment, CONTENT: ticket.ITEMS[0]!.OBJECT_ID };
  if (TYPE === "CUSTOM_TYPE") return { ...payment, CONTENT: dice.oneOf(exampleMenu.otherPayments).ID };
  if (TYPE.startsWith("CARD")) {
    const LAST_FOUR = String(dice.between(1000, 9999));
    const CARD = { BRAND: dice.oneOf(BRANDS), FUNDING: dice.percent(65) ? "credit" : "debit", LAST_FOUR };
    return { ...payment, CONTENT: `pi_past${ID}`, CARD };
  }
  // The card has to come from the seeded past, be older than this sale and cover the whole amount,
  // tip included: a gift card never pays a part.
  const isFit = ({ ID, BALANCE, DATE_CREATED }: { ID: number; BALANCE: Cents; DATE_CREATED: Time }) =>
    ID >= FIRST_CARD && BALANCE >= AMOUNT && DATE_CREATED < time;
  // False for cash and undefined when no card fits; both go on as cash.
  const card = TYPE.endsWith("GIFT_CARD") && office.giftCards.find(isFit);
  if (!card) {
    // Cash is rounded up to whole bills of one kind: 1235 is paid with 1300, 1500, 2000 or 2000.
    const bill = dice.oneOf([100, 500, 1000, 2000]);
    return { ...payment, TYPE: "CASH", CONTENT: Math.ceil(AMOUNT / bill) * bill };
  }
  const used = { TYPE: "USAGE", AMOUNT: -AMOUNT, TICKET_ID: ticket.ID, DATE_CREATED: time };
  // Balance and log change together: 1235 from a card of 2500 leaves 1265 for the sales after it.
  office.giftCards.put({ ...card, BALANCE: card.BALANCE - AMOUNT, LOGS: [...card.LOGS, used] });
  return { ...payment, CONTENT: TYPE === "GIFT_CARD" ? card.PAN_ID : `${card.PAN_ID}-${card.ID}` };
}

// --------------------------------------------------------------------------------------------------------- afterwards

const REASONS: Partial<Record<Occasion, string>> = {
  "line refunded": "Made with the wrong milk",
  "amount refunded": "Waited too long",
  refunded: "Order was never picked up",
  voided: "Rung up twice",
};

/**
 * REASONS gives the note and also decides which occasions are undone at all; other tickets pass
 * through unchanged.
 */
function afterwards({ office, location, ago, time, occasion, nextID }: Seeding, ticket: TicketRecord): TicketRecord {
  const NOTES = occasion && REASONS[occasion];
  if (!NOTES) return ticket;
  const ids = ticket.ITEMS.map(({ ID }) => ID);
  // An amount is in cents, so 300 is $3.00. A refund by line takes the first line, or all of them,
  // fees and tip included.
  const shares =
    occasion === "amount refunded"
      ? sharesOfAmount(office, ticket, 300)
      : sharesOfLines(office, ticket, occasion === "line refunded" ? ids.slice(0, 1) : ids);
  const later = time + 25 * MINUTE;
  const details = { EMPLOYEE_NAME: onDuty(location.ID, ago, "late").FULL_NAME, NOTES, DATE_CREATED: later };
  const refunded = withRefund(ticket, shares, details, nextID).ticket;
  if (occasion !== "voided") return refunded;
  // A void is a full refund first, then marked with the same time on both the ticket and its
  // payment intent.
  const PAYMENT_INTENT = { ...refunded.PAYMENT_INTENT, DATE_VOIDED: later };
  return { ...refunded, STATUS: "VOIDED", DATE_VOIDED: later, PAYMENT_INTENT };
}

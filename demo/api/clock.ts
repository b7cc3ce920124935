// The time clock: punches, breaks, corrections, and the payout of tips.
import { type Cents, DAY, type Time } from "@/records/common";
import { type Break, type ClockValidation, minuteOf, type OpenCard } from "@/records/staff";
import { type Call, Refusal, type Routes } from "../call";
import { bookEvent, findOpenDrawer } from "../office/cash";
import { FIRST_ID, findOwn, listOwn } from "../office/located";
import { shopDay } from "../office/shopTime";
import {
  byPin,
  clockIn,
  clockOut,
  findEmployee,
  findRole,
  isManager,
  type OfficeCard,
  openCardOf,
  runningBreak,
  saveBreak,
  shiftsOf,
  withMinutes,
} from "../office/staff";
import { sum } from "../office/sum";
import { tipMethodOf, tipsByCard } from "../reports/tips";
import { exampleBreakOptions } from "../seed/staff";

export const clockRoutes: Routes = {
  "POST team/clock/validate": (call): ClockValidation => {
    const employee = findEmployee(call.office, call.body.PIN);
    const card = openHere(call, employee.ID);
    const dayOf = (time: Time) => shopDay(time, call.location.ID);
    // Days are compared in the location's own shop time, so a shift counts for today whatever its
    // hour.
    const shift = shiftsOf(call).find(
      ({ EMPLOYEE_ID, DATE_START }) => EMPLOYEE_ID === employee.ID && dayOf(DATE_START) === dayOf(Date.now()),
    );
    // At most one card is listed. A missing shift is sent as null, since JSON would drop an
    // undefined key.
    return { ...choicesOf(call, employee.ID), cards: card ? [card] : [], shift: shift ?? null };
  },
  "GET team/time/card/:id": (call): OpenCard => {
    const card = findOwn(call, call.office.timesheets);
    return { ...choicesOf(call, card.EMPLOYEE_ID), card };
  },

  "POST team/clock/in": (call) => clockIn(call, findEmployee(call.office, call.body.PIN), Date.now()),
  "POST team/clock/out": (call) => {
    const card = findOwn(call, call.office.timesheets, call.body.TIME_CARD_ID);
    // The PIN must belong to the owner of the card; a manager's is refused here as well.
    if (findEmployee(call.office, call.body.PIN).ID !== card.EMPLOYEE_ID) throw new Refusal("EMPLOYEE_INVALID");
    if (card.DATE_END != null) throw new Refusal("TIMESHEET_INVALID");
    return clockOut(call, card, Date.now());
  },
  /** Out when a card is open, else in. */
  "POST team/clock": (call) => {
    const employee = byPin(call.office, call.text("PIN"));
    if (!employee) throw new Refusal("PIN_INVALID");
    const card = openHere(call, employee.ID);
    // A card with a delivery is not clocked out: the answer reports the delivery and nothing is
    // stored.
    if (card?.DELIVERY) return { NEEDS_DELIVERY: true };
    return card ? clockOut(call, card, Date.now()) : clockIn(call, employee, Date.now());
  },
  /** The same at an earlier time. It doesn't know a stamp that it has had before. */
  "POST team/clock/offline": (call) => {
    const employee = findEmployee(call.office, call.body.PIN);
    const time = call.number("TIMESTAMP");
    findRole(employee, call.body.EMPLOYEE_ROLE_ID);
    const card = openHere(call, employee.ID);
    if (!card) return clockIn(call, employee, time);
    // Without a connection nobody could end a break.
    const rest = runningBreak(card);
    // The break can't end before it began: a punch stamped 12:00 with a break from 12:05 ends the
    // break at 12:05. clockOut needs the card that saveBreak returns, since the old copy still has
    // the break running.
    const rested = rest ? saveBreak(call, card, { ...rest, DATE_END: Math.max(time, rest.DATE_START) }) : card;
    return clockOut(call, rested, time);
  },

  "POST team/break": (call) => {
    const { office, number, tell } = call;
    const card = openHere(call, number("EMPLOYEE_ID"));
    const option = exampleBreakOptions.find(({ ID }) => ID === number("BREAK_OPTION_ID"));
    if (!card) throw new Refusal("TIMESHEET_INVALID");
    if (!option) throw new Refusal("RECORD_NOT_FOUND");
    if (runningBreak(card)) throw new Refusal("OPEN_BREAK");
    // IS_PAID is copied from the option because a later correction may change it for this break
    // alone.
    const rest: Break = {
      ID: office.db.next("break", FIRST_ID),
      EMPLOYEE_ID: card.EMPLOYEE_ID,
      TIMESHEET_ID: card.ID,
      BREAK_OPTION_ID: option.ID,
      BREAK_OPTION: option,
      DATE_START: Date.now(),
      DATE_END: null,
      IS_PAID: option.IS_PAID,
    };
    office.timesheets.put({ ...card, BREAKS: [...card.BREAKS, rest] });
    tell("BREAK_START", rest);
    return rest;
  },
  /** Ends it, unless it has ended. */
  "PATCH team/break/clock/:id": (call) => {
    const { card, rest } = breakOf(call);
    // A repeated request keeps the first end.
    const ended = { ...rest, DATE_END: rest.DATE_END ?? Date.now() };
    saveBreak(call, card, ended);
    return [ended];
  },
  "PATCH team/break/:id": (call) => {
    const { card, rest } = breakOf(call);
    const [DATE_START, DATE_END] = [call.number("DATE_START"), call.number("DATE_END")];
    // The four times must not run backwards: card start, break start, break end, then card end, or
    // now for an open card. Equal minutes pass. With 9:00, 12:00, 11:50 and 17:00 the third is
    // below the second and is refused. The first has none before it and is compared with 0.
    const times = [card.DATE_START, DATE_START, DATE_END, card.DATE_END ?? Date.now()].map(minuteOf);
    if (times.some((time, at) => time < (times[at - 1] ?? 0))) throw new Refusal("DATE_INVALID");
    const changed: Break = { ...rest, DATE_START, DATE_END, IS_PAID: call.body.IS_PAID ? 1 : 0 };
    const saved = saveBreak(call, card, changed);
    if (saved.DATE_END != null) call.tell("EMPLOYEE_CLOCK_OUT", saved); // its minutes have changed
    return changed;
  },
  "PATCH team/timesheet/:id": (call) => {
    const card = findOwn(call, call.office.timesheets);
    // The PIN is that of the manager who corrects the card, not of its owner.
    if (!isManager(findEmployee(call.office, call.body.PIN))) throw new Refusal("EMPLOYEE_NOT_ALLOWED");
    if (card.DATE_END == null) throw new Refusal("TIMESHEET_INVALID");
    const [DATE_START, DATE_END] = [call.number("DATE_START"), call.number("DATE_END")];
    // Start and end may fall in the same minute, and a length of exactly one DAY still passes.
    if (minuteOf(DATE_END) < minuteOf(DATE_START) || DATE_END > DATE_START + DAY) throw new Refusal("DATE_INVALID");
    // Tested with the proposed times and before the write, so a refused correction leaves the card
    // as it was.
    refuseOverlap(call, { ...card, DATE_START, DATE_END });
    // The minutes are worked out again from the new dates, and the correction also marks the card
    // approved.
    const changed = call.office.timesheets.put(withMinutes({ ...card, DATE_START, DATE_END, APPROVED: 1 }));
    call.tell("EMPLOYEE_CLOCK_OUT", changed);
    return changed;
  },

  /** Writes down what is offered: while colleagues are at work, their minutes change the shares of a day. */
  "POST team/timesheets/bless/fetch": (call) => {
    const { office, location } = call;
    const tips = tipsByCard({ office, locations: [location.ID] }, tipMethodOf(office, location.ID));
    // Cards paid out earlier are refreshed too, since a changed share there alters what is owed
    // now. A card without a share gets 0.
    for (const card of [...cardsToPay(call), ...cardsPaidOut(call)]) {
      office.timesheets.put({ ...card, AMOUNT_TIPS: tips.get(card.ID) ?? 0 });
    }
    // Looked up again because the loop has stored changed copies.
    const TIMESHEETS = cardsToPay(call);
    const waiting = TIMESHEETS.filter(({ DATE_BLESSED }) => !DATE_BLESSED);
    // The deficit is 0 or negative. With 3000 waiting and earlier cards overpaid by 500 it is 2500
    // - 3000 = -500. Overpaid by 4000, the sum is held at 0 and the deficit is -3000, never more
    // than the waiting tips.
    return {
      TIMESHEETS,
      TIP_CREDIT_DEFICIT: Math.max(owedFor([...waiting, ...cardsPaidOut(call)]), 0) - owedFor(waiting),
    };
  },
  "POST team/timesheets/bless": (call) => {
    const { office, body, number, tell } = call;
    const cards = cardsToPay(call);
    if (!cards.length || cards.some(({ DATE_END }) => DATE_END == null)) throw new Refusal("TIMESHEET_INVALID");
    if (cards.some(({ DATE_BLESSED }) => DATE_BLESSED)) throw new Refusal("TIMESHEET_BLESSED");
    const earlier = cardsPaidOut(call);
    // Uses the AMOUNT_TIPS stored on the cards and computes no shares itself. Earlier overpayments
    // make the balance smaller, even negative, but the employee is never asked to pay back: owed
    // stops at 0.
    const balance = owedFor([...cards, ...earlier]);
    const owed = Math.max(balance, 0);
    if (number("TIP_AMOUNT") !== owed) throw new Refusal("AMOUNT_INVALID");
    if (body.CASHBOX_MANAGEMENT_ID != null) {
      const drawer = findOpenDrawer(call, body.CASHBOX_MANAGEMENT_ID);
      // Money leaves the drawer, hence the minus. Nothing is booked for 0, because an event of 0
      // stands for a drawer being opened.
      if (owed) bookEvent(call, drawer, { AMOUNT: -owed, NOTES: `Tips of ${cards[0]!.FULL_NAME}` });
    }
    // Earlier cards are levelled, so each of them owes nothing from here on. What they were
    // overpaid is taken from this payout or carried on the first new card.
    for (const card of earlier) office.timesheets.put({ ...card, AMOUNT_TIPS_PAYED: card.AMOUNT_TIPS });
    for (const [at, card] of cards.entries()) {
      // With 3000 of new tips and 4000 overpaid earlier, the balance is -1000, owed is 0 and
      // tooMuch is 1000. The first card is marked as paid 4000 against tips of 3000, so the
      // missing 1000 counts in the next payout. Only one card may carry it, or it would be counted
      // several times.
      const tooMuch = at === 0 ? owed - balance : 0; // until there are tips to take it from
      const paid = { AMOUNT_TIPS_PAYED: card.AMOUNT_TIPS + tooMuch, DATE_BLESSED: Date.now(), IS_PAID_OUT: true };
      tell("TIMESHEET_BLESSED", office.timesheets.put({ ...card, ...paid }));
    }
  },
};

/** The employee's open card, unless it is another location's. */
function openHere({ office, location }: Call, employee: number): OfficeCard | undefined {
  const card = openCardOf(office, employee);
  // An employee at work elsewhere looks here like one without an open card.
  return card?.LOCATION_ID === location.ID ? card : undefined;
}

function choicesOf({ office }: Call, id: number) {
  const employee = office.employees.get(id);
  if (!employee) throw new Refusal("EMPLOYEE_INVALID");
  return { employee, roles: employee.EMPLOYEE_ROLES, breakOptions: exampleBreakOptions };
}

/** Nobody works two shifts at once. Says which card is in the way. */
function refuseOverlap({ office }: Call, { ID, EMPLOYEE_ID, DATE_START, DATE_END }: OfficeCard): void {
  // Both comparisons are strict, so a card that ends at 17:00 doesn't clash with one that starts
  // then. Another card that is still open counts as lasting until now. The card itself is left out
  // by its ID.
  const other = office.timesheets.find(
    (each) =>
      each.EMPLOYEE_ID === EMPLOYEE_ID &&
      each.ID !== ID &&
      minuteOf(each.DATE_START) < minuteOf(DATE_END!) &&
      minuteOf(each.DATE_END ?? Date.now()) > minuteOf(DATE_START),
  );
  if (!other) return;
  const extra = [{ DATE_START: other.DATE_START, DATE_END: other.DATE_END }];
  throw new Refusal("TIMESHEET_OVERLAPS", undefined, { extra });
}

function breakOf(call: Call) {
  const isMeant = ({ ID }: Break) => ID === Number(call.param("id"));
  const card = listOwn(call, call.office.timesheets).find(({ BREAKS }) => BREAKS.some(isMeant));
  if (!card) throw new Refusal("RECORD_NOT_FOUND");
  // The break is sure to be found, because the card was chosen by the same test.
  return { card, rest: card.BREAKS.find(isMeant)! };
}

/**
 * Positive when tips are still to be paid, negative when more was paid than the cards now earn.
 */
const owedFor = (cards: OfficeCard[]): Cents => sum(cards, (card) => card.AMOUNT_TIPS - card.AMOUNT_TIPS_PAYED);

/** The employee's earlier ones. Their tips may have changed since, such as by a refund. */
const cardsPaidOut = (call: Call): OfficeCard[] =>
  listOwn(call, call.office.timesheets).filter(
    (card) => card.EMPLOYEE_ID === call.body.EMPLOYEE_ID && card.DATE_BLESSED && card.IS_PAID_OUT,
  );

function cardsToPay(call: Call): OfficeCard[] {
  // The Set drops repeated IDs; otherwise a card named twice would be counted twice in the sum.
  const cards = [...new Set(call.list("TIMESHEET_IDS"))].map((id) => findOwn(call, call.office.timesheets, id));
  // Every card must belong to the employee in the request, since earlier payouts are gathered by
  // that same ID and settled together with these.
  if (cards.some(({ EMPLOYEE_ID }) => EMPLOYEE_ID !== call.body.EMPLOYEE_ID)) throw new Refusal("EMPLOYEE_INVALID");
  return cards;
}

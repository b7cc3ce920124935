// The days before today, as the staff left them: time cards, a store bank with its drawers, the checklists. Cash and
// tips are those of the tickets that the day has, so seed these first.
import type { ChecklistItem } from "@/records/checklists";
import { type Cents, DAY, HOUR, MINUTE, type Time } from "@/records/common";
import { exampleLocation } from "@/records/examples";
import { exampleTick } from "@/records/examples/checklists";
import type { Employee } from "@/records/shop";
import type { Break } from "@/records/staff";
import type { TicketRecord } from "@/records/tickets";
import { bankTemplate, registersOf } from "../office/banks";
import { addDrawer, saveDrawer } from "../office/cash";
import { plannedRuns } from "../office/checklists";
import { FIRST_ID } from "../office/located";
import type { Office } from "../office/office";
import { atShopTime, businessDay } from "../office/shopTime";
import { withMinutes } from "../office/staff";
import { sum } from "../office/sum";
import { tipMethodOf, tipsByCard } from "../reports/tips";
import { onDuty, type Post } from "./crew";
import { exampleBreakOptions, newCard } from "./staff";

/** Does nothing where there is a past already. */
export function seedStaffHistory(office: Office, days = 7, locations = [exampleLocation.ID]): void {
  // Seeded banks get low IDs from the counter below, so a bank under FIRST_ID shows that the
  // history is in place.
  if (office.banks.find(({ ID }) => ID < FIRST_ID)) return;
  // One counter serves the cards, banks, drawers, pay-ins, tip jars and checklist runs of all days
  // and locations, so no two of them share a number.
  let last = 0;
  office.db.change(() => {
    // Oldest day first, so that IDs rise with time.
    for (let ago = days; ago > 0; ago--) {
      for (const LOCATION_ID of locations) {
        const at = (hour: number, minute = 0) => atShopTime(LOCATION_ID, ago, hour, minute);
        // The range includes its start and excludes its end. A ticket from exactly midnight
        // belongs to the day that begins then, and is not counted twice.
        const [from, to] = [at(0), at(24)];
        const tickets = office.tickets.filter(
          (ticket) => ticket.LOCATION_ID === LOCATION_ID && ticket.DATE_CREATED >= from && ticket.DATE_CREATED < to,
        );
        const who = (post: Post) => onDuty(LOCATION_ID, ago, post);
        const day = { office, LOCATION_ID, ago, at, who, tickets, nextID: () => ++last };
        seedCards(day);
        seedBank(day);
        seedChecklists(day);
      }
    }
    // Waits until all days are stored, because tips are worked out from the cards and tickets that
    // the office holds by then.
    for (const location of locations) payOutTips(office, location);
  });
}

/**
 * What the three seeders share for one day at one location. They draw from the same `nextID`, so
 * the order in which they run decides which IDs their records get.
 */
interface Day {
  office: Office;
  LOCATION_ID: number;
  /** 1: yesterday. */
  ago: number;
  /** That day's time. */
  at: (hour: number, minute?: number) => Time;
  /**
   * The employee who held that post on this day at this location.
   */
  who: (post: Post) => Employee;
  tickets: TicketRecord[];
  nextID: () => number;
}

/** Who comes and goes at which hour. */
const ROTA = [
  { post: "early", from: 6, to: 14 },
  { post: "kitchen", from: 7, to: 15 },
  { post: "late", from: 8, to: 15 },
] as const;

/** Yesterday's tips are still to be paid out. */
function seedCards({ office, LOCATION_ID, ago, at, who, nextID }: Day) {
  const lunch = exampleBreakOptions[1]!;
  for (const { post, from, to } of ROTA) {
    const employee = who(post);
    // The start varies from 8 minutes early to 2 minutes late, without chance, so a day comes out
    // the same each time. Three days ago, employee 5 gets 15 % 11 - 8 = -4, which is 5:56 for a
    // start at 6.
    const card = newCard(nextID(), employee, at(from, ((ago * employee.ID) % 11) - 8));
    // Leaves 0 to 22 minutes after the planned end. For the same employee and day, 26 % 23 = 3
    // gives 14:03.
    const DATE_END = at(to, (ago * 7 + employee.ID) % 23);
    // Lunch starts four hours after the planned start, not the actual one. The break can borrow
    // the card's ID because a card has a single break.
    const rest: Break = {
      ID: card.ID,
      EMPLOYEE_ID: employee.ID,
      TIMESHEET_ID: card.ID,
      BREAK_OPTION_ID: lunch.ID,
      BREAK_OPTION: lunch,
      DATE_START: at(from + 4),
      DATE_END: at(from + 4, lunch.AMOUNT_MINUTES),
      IS_PAID: lunch.IS_PAID,
    };
    // Yesterday's early and late cards at the example location stay without a payout. The
    // kitchen's card and those of other locations are settled.
    const waits = ago === 1 && post !== "kitchen" && LOCATION_ID === exampleLocation.ID;
    const payout = waits ? {} : { DATE_BLESSED: DATE_END + 5 * MINUTE, IS_PAID_OUT: true };
    const SHIFT = { DATE_START: at(from), DATE_END: at(to) };
    // `withMinutes` gets the card with its end and its break already filled in. SHIFT keeps the
    // planned hours beside the actual ones.
    office.timesheets.put(withMinutes({ ...card, LOCATION_ID, DATE_END, SHIFT, BREAKS: [rest], ...payout }));
  }
}

function payOutTips(office: Office, location: number) {
  // The method comes from the location's settings, so these have to be stored before the history
  // is seeded.
  const tips = tipsByCard({ office, locations: [location] }, tipMethodOf(office, location));
  // Cards that still wait for their payout are passed over and keep the zero tips of `newCard`.
  for (const card of office.timesheets.filter(({ ID, IS_PAID_OUT }) => IS_PAID_OUT && tips.has(ID))) {
    const AMOUNT_TIPS = tips.get(card.ID)!;
    office.timesheets.put({ ...card, AMOUNT_TIPS, AMOUNT_TIPS_PAYED: AMOUNT_TIPS });
  }
}

/**
 * In cents, the same as DEFAULT_CASH_AMOUNT in `staffSettings`. A drawer opens with this much, and
 * at most this much stays in it at the close.
 */
const FLOAT = 20_000;
/** By how much the first drawer's count was off, so many days ago; the week repeats. */
const MISCOUNTS: Record<number, Cents> = { 2: -425, 4: 110, 6: -35 };

/**
 * The bank's ID is drawn first, because the drawers refer to it. The bank itself is put after
 * them, since its deposit is what was taken out of the closed drawers.
 */
function seedBank({ office, LOCATION_ID, ago, at, who, tickets, nextID }: Day) {
  const [barista, cook, manager] = [who("early"), who("kitchen"), who("late")];
  const ID = nextID();
  const registers = registersOf(office, LOCATION_ID);
  // A ticket from no known register, such as an online order without a device, counts towards the
  // first one, so its cash is not lost. Where there are no registers, both sides of the comparison
  // below are undefined and the single drawer takes everything.
  const drawerOf = (ticket: TicketRecord) => registers.find(({ ID }) => ID === ticket.DEVICE_ID) ?? registers[0];
  const lemons = { AMOUNT: -1280, NOTES: "Lemons from the market", FULL_NAME: cook.FULL_NAME, DATE_SENT: at(9, 40) };
  // A location without registers still gets one drawer, which belongs to no device.
  const drawers = (registers.length ? registers : [undefined]).map((register, place) => {
    const open = addDrawer(office, {
      ID: nextID(),
      LOCATION_ID,
      STORE_BANK_ID: ID,
      DEVICE_ID: register?.ID ?? null,
      DEVICE_NAME: register?.NAME ?? null,
      DATE_OPEN: at(6, 5 + place),
      AMOUNT_OPEN: FLOAT,
      OPEN_EMPLOYEE_NAME: barista.FULL_NAME,
      CASH_SALES: { TOTAL_COLLECTED: sum(tickets, (each) => (drawerOf(each) === register ? cashOf(each) : 0)) },
      PAYINS: place === 0 && ago % 3 === 0 ? [{ ID: nextID(), ...lemons }] : [],
    });
    // The expected amount is known once `addDrawer` has returned. Nine days ago reads the entry
    // for 9 % 7 = 2: with 31000 expected the first drawer closes at 30575, keeps 20000 and gives
    // 10575 to the deposit. A drawer that closes below the float keeps all it has and adds
    // nothing.
    const AMOUNT_CLOSE = open.AMOUNT_EXPECTED! + (place === 0 ? (MISCOUNTS[ago % 7] ?? 0) : 0);
    return saveDrawer(office, {
      ...open,
      DATE_CLOSE: at(15, 50 + place),
      AMOUNT_CLOSE,
      CASH_REMAINING: Math.min(FLOAT, AMOUNT_CLOSE),
      CLOSE_EMPLOYEE_NAME: manager.FULL_NAME,
      ...(ago > 1 && { DATE_VERIFIED: at(15, 58), AMOUNT_VERIFIED: AMOUNT_CLOSE }),
    });
  });
  office.banks.put({
    ID,
    LOCATION_ID,
    TEMPLATE: bankTemplate,
    DATE_OPEN: at(6),
    DATE_CLOSE: at(15, 45),
    AMOUNT_DEPOSIT: sum(drawers, (drawer) => drawer.AMOUNT_CLOSE! - drawer.CASH_REMAINING!),
    DEPOSIT_EMPLOYEE_NAME: manager.FULL_NAME,
    payins: [],
  });
  // The days before yesterday get no tip jar.
  if (ago > 1) return;
  const jar = { AMOUNT: 2350, EMPLOYEE_NAME: manager.FULL_NAME, DEVICE_NAME: null, DATE_CREATED: at(15, 40) };
  office.tipBuckets.put({ ID: nextID(), LOCATION_ID, STORE_BANK_ID: ID, ...jar });
}

/**
 * Cash that was kept: a payment of 1200 with 300 refunded counts as 900, and other kinds of
 * payment as 0.
 */
const cashOf = ({ PAYMENT_INTENT }: TicketRecord) =>
  sum(PAYMENT_INTENT.PAYMENTS, ({ TYPE, AMOUNT, AMOUNT_REFUNDED }) => (TYPE === "CASH" ? AMOUNT - AMOUNT_REFUNDED : 0));

/**
 * Types without an entry here are answered with one of the item's options.
 */
const ANSWERS: Partial<Record<ChecklistItem["TYPE"], string>> = {
  CHECK: "checked",
  BOOL: "true",
  NUM: "14",
  TEMP: "37.5",
  PICTURE: "product301.png",
  SHORT: "Tomato and basil",
};

/** One opening was forgotten. */
function seedChecklists({ office, LOCATION_ID, ago, who, nextID }: Day) {
  // Counts back from the current business day, which need not be the calendar day.
  const day = businessDay(Date.now(), LOCATION_ID) - ago * DAY;
  // The first planned run of a day goes to the early post, the others to the late one.
  for (const [place, planned] of plannedRuns(day, LOCATION_ID).entries()) {
    const run = { ...planned, ID: nextID() };
    const { FULL_NAME } = who(place === 0 ? "early" : "late");
    const DATE_START = run.DATE_START_BY! + 3 * MINUTE;
    // Optional items stay unticked. Ticks are two minutes apart, so sixteen of them fit into the
    // half hour that a run takes.
    const TICKS = run.CHECKLIST.ITEMS.filter(({ OPTIONAL }) => !OPTIONAL).map((item, step) => {
      // The option changes with the day: four days ago takes the one at index 1, five days ago the
      // one at index 2.
      const content = ANSWERS[item.TYPE] ?? String(item.OPTIONS?.[ago % 3]?.ID);
      return exampleTick(run, item, content, { FULL_NAME, DATE_CREATED: DATE_START + step * 2 * MINUTE });
    });
    const done = { DATE_START, DATE_END: DATE_START + HOUR / 2, CLOSE_EMPLOYEE: { FULL_NAME }, TICKS };
    // The forgotten run is stored as planned, with an ID but without a start, an end or ticks.
    office.checklistRuns.put(ago === 5 && place === 0 ? run : { ...run, ...done });
  }
}

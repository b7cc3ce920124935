import { findCategories, productIdOf } from "@/pricing/menuProducts";
import type { Time } from "@/records/common";
import { HOUR, MINUTE } from "@/records/common";
import { CUSTOM_PRODUCT_TYPE } from "@/records/lineTypes";
import { typesInUse } from "@/records/menu";
import { type DeviceSettings, deviceSetting } from "@/records/settings";
import type { Device } from "@/records/shop";
import { type LineItem, sentBatches, type TicketRecord } from "@/records/tickets";
import { startOfBusinessDay } from "@/values/businessDay";
import { parseFilter, passesFilter, whileNamed } from "@/values/filter";
import { perObject } from "@/values/perObject";
import type { MenuState } from "./slices/menu";

/** An open ticket as a kitchen screen shows it on one card. Each send of a table's ticket has a card of its own. */
export interface KitchenTicket extends TicketRecord {
  /** The lines that this screen shows: whatever it counts, starts or completes is about them alone. */
  FILTERED_ITEMS: LineItem[];
  /** The send that the card stands for. */
  BATCH_ID?: number;
  /** How many lines the cards of the ticket's other sends have that are to be handed out. */
  linesElsewhere?: number;
}

/** What the filters of a kitchen screen name. */
interface Named extends Pick<MenuState, "products" | "categories" | "orderTypes"> {
  devices: Device[];
}

export type Kitchen = ReturnType<typeof makeKitchen>;

/** What the kitchen screen of a device shows, by its settings. */
export function makeKitchen(settings: DeviceSettings, { products, ...named }: Named) {
  const filter = (key: Parameters<typeof deviceSetting>[1]) => parseFilter(deviceSetting(settings, key));
  const categories = whileNamed(filter("TICKET_CATEGORIES"), named.categories);
  const shownAnyway = filter("TICKET_PRODUCTS");
  const platforms = filter("TICKET_PLATFORMS");
  const devices = whileNamed(filter("TICKET_DEVICES"), named.devices);
  const types = whileNamed(filter("TICKET_TYPES"), typesInUse(named.orderTypes));
  const hidesCustomItems = deviceSetting(settings, "HIDE_CUSTOM_ITEMS") === "1";
  const isExpo = deviceSetting(settings, "TICKET_EXPO_SCREEN") === "1";
  const ahead = Number.parseInt(deviceSetting(settings, "SCHEDULED_VIEW"), 10) * MINUTE;
  const categoryOf = findCategories(products);

  const showsLine = (line: LineItem) => {
    if (line.AUTO_COMPLETED === 1) return false;
    if (line.TYPE === CUSTOM_PRODUCT_TYPE) return !hidesCustomItems;
    if (line.TYPE !== "PRODUCT") return false;
    if (shownAnyway.length > 0 && passesFilter(shownAnyway, productIdOf(line))) return true;
    const category = categoryOf(line);
    return category === undefined || passesFilter(categories, category); // new on the menu, and not known here yet
  };

  const takes = ({ DEVICE_ID, PLATFORM, TICKET_TYPE_ID }: TicketRecord) =>
    (!DEVICE_ID || passesFilter(devices, DEVICE_ID)) &&
    passesFilter(platforms, PLATFORM) &&
    passesFilter(types, TICKET_TYPE_ID);

  const isToDo = ({ DATE_CLOSED, FILTERED_ITEMS }: KitchenTicket) =>
    isExpo && !DATE_CLOSED ? FILTERED_ITEMS.length > 0 : FILTERED_ITEMS.some((line) => !line.DATE_COMPLETED);

  // A ticket that no event has changed keeps what was made of it: the screen needn't draw it again.
  const withShownLines = perObject(
    (ticket: TicketRecord): KitchenTicket => ({ ...ticket, FILTERED_ITEMS: linesOf(ticket).filter(showsLine) }),
  );

  const isForHere = (ticket: TicketRecord) =>
    ticket.DATE_SENT && !ticket.DATE_COMPLETED && !ticket.PAYMENT_INTENT?.DATE_VOIDED && takes(ticket);

  const asHandedOut = (card: KitchenTicket) => (isExpo ? withNews(card) : card);
  const toDo = (cards: KitchenTicket[]) => countElsewhere(cards.map(asHandedOut).filter(isToDo));
  const cardsOf = perObject((ticket: TicketRecord) => (isForHere(ticket) ? toDo(split(withShownLines(ticket))) : []));
  const quickCardOf = perObject((ticket: TicketRecord) => (isForHere(ticket) ? toDo([withShownLines(ticket)]) : []));

  /** Exactly one column has it. The expo screen goes by the whole ticket: others may have made its first lines. */
  const isStarted = (card: KitchenTicket) =>
    card.FILTERED_ITEMS.some(isTouched) || (isExpo && Boolean(card.DATE_STARTED || card.DATE_CLOSED));

  const dueTime = (ticket: TicketRecord): Time =>
    pickupTime(ticket) ?? (ticket.DATE_SCHEDULED ? ticket.DATE_SCHEDULED - (ahead || 0) : (ticket.DATE_SENT ?? 0));

  /** By then, nobody comes for what was due before. A bakery's first orders are due in the small hours. */
  const lastChance = (now: Time): Time => Math.min(startOfBusinessDay(now), now - 3 * HOUR);

  /** Whether it still waits: to be sent, or for its time. */
  const isLater = (ticket: TicketRecord, now: Time, pickup: Time | null = null) =>
    (isUnsent(ticket) && ticket.DATE_SCHEDULED! >= lastChance(now)) ||
    (ticket.DATE_SCHEDULED && !ticket.DATE_STARTED && (pickup ?? ticket.DATE_SCHEDULED) > now + ahead);
  const received = keepSame<KitchenTicket>();
  const inProgress = keepSame<KitchenTicket>();
  const scheduled = keepSame<TicketRecord>();

  return {
    isExpo,
    takes,
    showsLine,
    /** Whether something of the ticket has still to be handed out here. */
    waits: (ticket: TicketRecord) => isExpo && cardsOf(ticket).some((card) => !card.DATE_CLOSED),

    /** What there is to do, the most urgent first. */
    sort(tickets: TicketRecord[], now: Time) {
      const later = tickets.filter((ticket) => isLater(ticket, now, pickupTime(ticket)));
      const held = new Set(later);
      const shown = tickets.filter((ticket) => !held.has(ticket)).flatMap(cardsOf);
      const waiting = shown.filter((card) => !isStarted(card));
      return {
        received: received(sortBy(waiting, dueTime)),
        inProgress: inProgress(sortBy(shown.filter(isStarted), startTime)),
        /** Held back: they join the columns when it is time, and somebody has sent them. */
        scheduled: scheduled(later),
      };
    },

    /** The same for the quick screen: a table has one card, and only a ticket's own time holds it back. */
    sortQuick(tickets: TicketRecord[], now: Time) {
      const isHeld = (ticket: TicketRecord) => isLater(ticket, now) && !ticket.PAYMENT_INTENT?.DATE_VOIDED;
      return {
        sentTickets: sortBy(tickets.filter((ticket) => !isHeld(ticket)).flatMap(quickCardOf), dueTime),
        scheduledTickets: scheduled(tickets.filter(isHeld)),
      };
    },

    /** Work on it should begin, and nobody has sent it: somebody has to notice that one. */
    isOverdue: (ticket: TicketRecord, now: Time): boolean =>
      isUnsent(ticket) && (pickupTime(ticket) ?? ticket.DATE_SCHEDULED!) <= now + (ahead || 0),

    allToComplete: (tickets: TicketRecord[], now: Time): KitchenTicket[] =>
      tickets.filter((ticket) => isDueForAll(ticket, now)).flatMap(cardsOf),

    /** The cards of tickets that are done here, the latest first. */
    listCompleted(tickets: TicketRecord[]): KitchenTicket[] {
      const done = tickets
        .filter(takes)
        .map((ticket) => asHandedOut(withShownLines(ticket)))
        .filter(
          ({ DATE_CLOSED, FILTERED_ITEMS }) =>
            (!isExpo || DATE_CLOSED) &&
            FILTERED_ITEMS.length > 0 &&
            FILTERED_ITEMS.every((line) => line.DATE_COMPLETED),
        );
      const doneTime = (card: KitchenTicket) =>
        isExpo ? (card.DATE_CLOSED ?? 0) : Math.max(...card.FILTERED_ITEMS.map((line) => line.DATE_COMPLETED ?? 0));
      return sortBy(done, (card) => -doneTime(card));
    },
  };
}

/** What "Complete All" is about: everything but the orders scheduled for later, or for just now. */
export const isDueForAll = ({ DATE_SCHEDULED }: TicketRecord, now: Time) =>
  !DATE_SCHEDULED || DATE_SCHEDULED < now - 10 * MINUTE;

/** Scheduled, and only saved: no column will have it until somebody sends it, also when its time has come. */
export const isUnsent = ({ DATE_SCHEDULED, DATE_SENT, DATE_COMPLETED, PAYMENT_INTENT }: TicketRecord): boolean =>
  Boolean(DATE_SCHEDULED) && !DATE_SENT && !DATE_COMPLETED && !PAYMENT_INTENT?.DATE_VOIDED;

/** Tells the cards of a screen apart. */
export const keyOf = ({ ID, BATCH_ID }: KitchenTicket) => `${ID}/${BATCH_ID ?? ""}`;

export const isTouched = (line: LineItem) => Boolean(line.DATE_STARTED || line.DATE_COMPLETED);

/** What is still being rung up on this device isn't the kitchen's yet. A ticket may come without lines. */
const linesOf = ({ savedItems, ITEMS }: TicketRecord) => savedItems ?? ITEMS ?? [];

/** When an outside courier comes for it. */
const pickupTime = ({ DELIVERY }: TicketRecord): Time | null => DELIVERY?.DRIVE?.DATE_PICKUP_ESTIMATED ?? null;

/** When the first line was touched; on the expo screen maybe none was. */
function startTime({ FILTERED_ITEMS }: KitchenTicket): Time {
  const times = FILTERED_ITEMS.flatMap(({ DATE_STARTED, DATE_COMPLETED }) => [DATE_STARTED, DATE_COMPLETED]);
  return Math.min(...times.map((time) => time || Number.MAX_SAFE_INTEGER));
}

/** What the kitchen got after the expo screen had closed a ticket opens its card again, without what was handed out. */
function withNews(card: KitchenTicket): KitchenTicket {
  const { DATE_CLOSED } = card;
  if (!DATE_CLOSED) return card;
  const sent = new Map(sentBatches(card).map(({ ID, DATE_SENT, DATE_CREATED }) => [ID, DATE_SENT ?? DATE_CREATED]));
  /** What is added to a sent ticket may be made before somebody sends it. Where nobody knows, it is neither old nor new. */
  const timeOf = ({ BATCH_ID, DATE_COMPLETED }: LineItem) =>
    (BATCH_ID === null ? DATE_COMPLETED : sent.get(BATCH_ID!)) ?? Number.NaN;
  const isHandedOut = (line: LineItem) =>
    line.DATE_COMPLETED && (line.DATE_COMPLETED <= DATE_CLOSED || timeOf(line) <= DATE_CLOSED);
  const left = card.FILTERED_ITEMS.filter((line) => !isHandedOut(line));
  const hasNews = left.some((line) => timeOf(line) > DATE_CLOSED);
  return hasNews ? { ...card, DATE_CLOSED: null, FILTERED_ITEMS: left } : card;
}

function countElsewhere(cards: KitchenTicket[]): KitchenTicket[] {
  if (cards.length < 2) return cards;
  const lines = cards.flatMap((card) => (card.DATE_CLOSED ? [] : card.FILTERED_ITEMS));
  const count = (card: KitchenTicket) => lines.filter((line) => !card.FILTERED_ITEMS.includes(line)).length;
  return cards.map((card) => ({ ...card, linesElsewhere: count(card) }));
}

function split(card: KitchenTicket): KitchenTicket[] {
  if (card.TICKET_TYPE_TYPE !== "TABLE") return [card];
  return sentBatches(card).map(({ ID }) => ({
    ...card,
    BATCH_ID: ID,
    FILTERED_ITEMS: card.FILTERED_ITEMS.filter((line) => line.BATCH_ID === ID),
  }));
}

/** Gives out the last list again while the next one holds the same: its column needn't be drawn again. */
function keepSame<Item>(): (next: Item[]) => Item[] {
  let last: Item[] = [];
  return (next) => {
    if (next.length !== last.length || next.some((item, at) => item !== last[at])) last = next;
    return last;
  };
}

/** Items of the same place keep their order. Each one's place is worked out once. */
const sortBy = <Item>(items: Item[], placeOf: (item: Item) => number): Item[] =>
  items
    .map((item) => ({ item, place: placeOf(item) }))
    .sort((a, b) => a.place - b.place)
    .map(({ item }) => item);

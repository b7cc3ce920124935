// Gift cards. A balance changes only together with an entry of the card's log, so that the log adds up to it.
import type { GiftCardLog, GiftCardRecord, Patron } from "@/records/customers";
import type { LineItem, TicketRecord } from "@/records/tickets";
import { toDollars } from "@/values/money";
import { findLocation, Refusal } from "../call";
import { exampleGiftCards, ownedBy } from "../seed/giftCards";
import { signUp } from "./customers";
import type { Database } from "./database";
import { sendMessage } from "./messages";
import type { Office } from "./office";

/** With the line that sold or reloaded the card. */
type Log = GiftCardLog & { LINE_ID?: number };

export interface OfficeGiftCard extends GiftCardRecord {
  ID: number;
  LOGS: Log[];
}

export const giftCardTables = (db: Database) => ({
  giftCards: db.table<OfficeGiftCard>("giftCards", exampleGiftCards),
});

/** A card as lists carry it. */
export const withoutLogs = ({ LOGS: _, ...card }: OfficeGiftCard): GiftCardRecord => card;

export const giftCardsOf = (office: Office, { ACCOUNT_ID }: Pick<Patron, "ACCOUNT_ID">): GiftCardRecord[] =>
  office.giftCards.filter((card) => card.ACCOUNT_ID === ACCOUNT_ID).map(withoutLogs);

/** By what a payment calls it: a physical card by its number, a digital one by its owner and its id. */
export const findGiftCard = (office: Office, content: unknown): OfficeGiftCard | undefined =>
  office.giftCards.find(({ PAN_ID }) => PAN_ID && PAN_ID === content) ??
  office.giftCards.get(Number(String(content).split("-").at(-1)));

/** The card that a paid line made or reloaded. */
export const giftCardOfLine = (office: Office, line: LineItem): OfficeGiftCard | undefined =>
  office.giftCards.find(({ LOGS }) => LOGS.some(({ LINE_ID }) => LINE_ID === line.ID));

/** Adds to a card, or with a negative amount takes from it: never more than it holds. */
export function changeBalance(office: Office, { ID }: { ID: number }, log: Omit<Log, "DATE_CREATED">): OfficeGiftCard {
  const card = office.giftCards.get(ID)!;
  const BALANCE = card.BALANCE + log.AMOUNT;
  if (BALANCE < 0) throw new Refusal("INSUFFICIENT_FUNDS", `Only ${card.BALANCE} is left on the card`);
  return office.giftCards.put({ ...card, BALANCE, LOGS: [...card.LOGS, { ...log, DATE_CREATED: Date.now() }] });
}

/** Each gift card among these lines, which have just been paid, is made; or reloaded, when its number is known. */
export function sellGiftCards(office: Office, ticket: TicketRecord, lines: LineItem[]): void {
  const shop = findLocation(Number(ticket.LOCATION_ID))!;
  for (const line of lines.filter(({ TYPE }) => TYPE === "GIFT_CARD")) {
    const details = Object.fromEntries(line.SELECTIONS.map((each) => [each.MODIFIER_NAME, each.OPTION_NAME]));
    const { PAN, PHONE, EMAIL, RECIPIENT_NAME, NOTES, LOGO, DATE_SCHEDULED } = details;
    if (!PAN && !PHONE && !EMAIL) throw new Refusal("GIFT_CARD_INVALID", "A card needs a number or a recipient");
    const owner = PHONE || EMAIL ? signUp(office, { FULL_NAME: RECIPIENT_NAME, PHONE, EMAIL }) : null;
    const known = PAN && office.giftCards.find(({ PAN_ID }) => PAN_ID === PAN);
    const due = Number(DATE_SCHEDULED) || null;
    const card =
      known ||
      office.giftCards.put({
        ID: office.db.next("gift card", 100_001),
        PAN_ID: PAN ?? null,
        LAST_EIGHT: PAN?.slice(-8) ?? null,
        ...ownedBy(owner),
        BALANCE: 0,
        DATE_CREATED: Date.now(),
        DATE_SCHEDULED: due,
        LOCATION_ID: shop.ID,
        LOGO: LOGO ?? null,
        LOGS: [],
      });
    // A discount lowers its price, not its worth.
    const AMOUNT = line.AMOUNT + (line.AMOUNT_DISCOUNT ?? 0);
    changeBalance(office, card, {
      TYPE: known ? "RELOAD" : "ACTIVATION",
      AMOUNT,
      TICKET_ID: ticket.ID,
      LINE_ID: line.ID,
    });

    const gift = `You got a ${toDollars(AMOUNT, true)} gift card for ${shop.NAME}!`;
    for (const to of [PHONE, EMAIL].filter(Boolean)) {
      sendMessage(office, to, NOTES ? `${gift}\n“${NOTES}”` : gift, Math.max(due ?? 0, Date.now()));
    }
  }
}

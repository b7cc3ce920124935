import type { Patron, PatronLookup } from "@/records/customers";
import { Refusal, type Routes } from "../call";
import { findPatron } from "../office/loyalty";
import type { Office } from "../office/office";

const PAGE = 25;

/** The page below a cursor, the newest first. */
const page = (patrons: Patron[], cursor: string) =>
  patrons
    .filter(({ ID }) => ID < Number(cursor))
    .sort((a, b) => b.ID - a.ID)
    .slice(0, PAGE);

const lookup = (office: Office, patron: Patron): PatronLookup => ({
  ACCOUNT_ID: patron.ACCOUNT_ID ?? 0,
  FULL_NAME: patron.FULL_NAME,
  PHONE: patron.PHONE,
  EMAIL: patron.EMAIL,
  PATRON: patron,
  GIFT_CARDS: office.giftCards.filter(({ ACCOUNT_ID }) => ACCOUNT_ID === patron.ACCOUNT_ID),
  SUBSCRIPTIONS: [],
  COMPANY_LISTS: [],
});

export const customerRoutes: Routes = {
  "GET patrons/:cursor": ({ office, param }) => page(office.patrons.list(), param("cursor")),
  "POST patrons/search/:cursor": ({ office, param, body }) => {
    const words = String(body.SEARCH ?? "")
      .toLowerCase()
      .split(/\s+/);
    const found = office.patrons.filter(({ FULL_NAME, PHONE, EMAIL }) => {
      const text = `${FULL_NAME} ${PHONE} ${EMAIL}`.toLowerCase();
      return words.every((word) => text.includes(word));
    });
    return page(found, param("cursor"));
  },
  "GET terminal/patron": ({ office, body }) => {
    const patron = findPatron(office, body);
    return patron ? lookup(office, patron) : null;
  },

  "GET cards": ({ office }) => office.giftCards.list(),
  "GET cards/digital": ({ office }) => office.giftCards.filter(({ PAN_ID }) => !PAN_ID),
  "GET cards/legacy": ({ office }) => office.giftCards.filter(({ PAN_ID }) => PAN_ID),

  "POST marketing/subscribe/email": ({ office, number }) => {
    if (!office.patrons.get(number("PATRON_ID"))) throw new Refusal("ACCOUNT_INVALID", "No such patron");
  },
  "POST text/marketing/subscribe/device": ({ office, number }) => {
    if (!office.patrons.get(number("PATRON_ID"))) throw new Refusal("ACCOUNT_INVALID", "No such patron");
  },
};

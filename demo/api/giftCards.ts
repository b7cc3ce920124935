// Gift cards: their lists, their logs, and what staff change on them by hand.
import { type Call, Refusal, type Routes } from "../call";
import { changeBalance, withoutLogs } from "../office/giftCards";
import { ownedBy } from "../seed/giftCards";

export const giftCardRoutes: Routes = {
  "GET cards": ({ office }) => office.giftCards.list().map(withoutLogs),
  "GET cards/digital": ({ office }) => office.giftCards.filter(({ PAN_ID }) => !PAN_ID).map(withoutLogs),
  "GET cards/legacy": ({ office }) => office.giftCards.filter(({ PAN_ID }) => PAN_ID).map(withoutLogs),
  "GET cards/:id": cardOf,
  /** Gives the card to an account, also when it has an owner; or adds an amount to it. */
  "PATCH cards/device/gift/:id": (call) => {
    const { office, body, number } = call;
    const card = cardOf(call);
    if ("ACCOUNT_ID" in body) {
      const owner = office.patrons.find(({ ACCOUNT_ID }) => ACCOUNT_ID === body.ACCOUNT_ID);
      if (!owner) throw new Refusal("ACCOUNT_INVALID", "No such account");
      return office.giftCards.put({ ...card, ...ownedBy(owner) });
    }
    if (number("AMOUNT") <= 0) throw new Refusal("AMOUNT_INVALID", "Only more can be put on a card");
    return changeBalance(office, card, { TYPE: "RELOAD", AMOUNT: number("AMOUNT"), TICKET_ID: null });
  },
  "GET partner/franchise/locations": ({ account }) => account.LOCATIONS,
};

function cardOf({ office, param }: Call) {
  const card = office.giftCards.get(Number(param("id")));
  if (!card) throw new Refusal("GIFT_CARD_INVALID", "No such card");
  return card;
}

// Card payments and the readers that take them.

import { generateKeyPairSync } from "node:crypto";
import { type Call, Refusal, type Routes } from "../call";
import { cancelIntent, collect, createIntent, findIntent, findReader, type Reader } from "../counter/cardReader";
import { awaitedSetup, findHeldCard } from "../counter/cardSetups";
import { confirmIntent, createKeyedIntent, createPaymentMethod } from "../counter/keyedCards";
import type { Office } from "../office/office";
import { logOfflineSales } from "../office/offlineSales";

/**
 * The calls of one payment are tied together by the id of its intent: checkout creates it, process
 * hands it to a reader, tip may change its amount, and confirm comes last.
 */
export const cardRoutes: Routes = {
  "POST terminal/token": () => ({ secret: "pst_example" }),
  "POST terminal/checkout/wifi/v2": ({ office, number, body }) =>
    createIntent(office, number("TOTAL"), Boolean(body.EXTENDED)),
  "GET stripe/payment/:id": ({ office, param }) => findIntent(office, param("id")),
  "POST terminal/process": ({ office, text, body }) =>
    collect(office, text("READER_ID"), text("PAYMENT_ID"), Boolean(body.SKIP_TIPPING)),
  "POST terminal/cancel": ({ office, text }) => cancelIntent(office, text("INTENT")),
  /** The whole amount with its tip. */
  "POST terminal/tip": ({ office, text, number }) => {
    const intent = findIntent(office, text("INTENT"));
    // TIP is the new total, not an addition. For an intent of 2000, a TIP of 2300 sets the amount
    // to 2300 and isRaised to true, while a TIP of 2000 leaves isRaised false.
    return office.intents.put({ ...intent, amount: number("TIP"), isRaised: number("TIP") > intent.amount });
  },
  "POST terminal/confirm": ({ office, text }) => confirmIntent(office, findIntent(office, text("INTENT"))),
  // A keyed card: it waits for its tip and the confirmation, or the bank is asked at once.
  "POST terminal/checkout/manual": keyIn,
  "POST terminal/checkout/manual/confirm": (call) => confirmIntent(call.office, keyIn(call)),
  "POST terminal/checkout/manual/offline": (call) => confirmIntent(call.office, keyIn(call)),
  /** Charges the card that was authorised for a saved ticket. */
  "POST terminal/checkout/saved": ({ office, number, text }) => {
    const card = findHeldCard(office, text("PAYMENT"));
    // A refused charge comes back as a value, not as an exception, which is why the type is tested
    // next. Then more = { error: { x } } becomes { error: { x }, x }.
    const charged = confirmIntent(office, createKeyedIntent(office, card, number("AMOUNT")));
    // This path names the bank's reason beside the error, not in it.
    if (charged instanceof Refusal) Object.assign(charged.more, (charged.more as { error: object }).error);
    return charged;
  },

  "GET terminal/reader/:id": ({ office, param }) => wireReader(findReader(office, param("id"))),
  "POST terminal/reader/:id/cancel": ({ office, param }) => {
    // Whatever the reader was doing is dropped, which also lets the display route use it again.
    office.readers.put({ ...findReader(office, param("id")), action: null });
  },
  "POST terminal/reader/:id/display": ({ office, param, record }) => {
    const reader = findReader(office, param("id"));
    // A reader holds one action at a time, so showing a cart would overwrite the payment or card
    // setup in progress. A cart already on display may be replaced.
    if (reader.action?.type === "process_payment_intent" || awaitedSetup(reader))
      throw new Refusal("READER_BUSY", "It collects a payment");
    const idle = { status: "in_progress", failure_code: null, failure_message: null } as const;
    office.readers.put({ ...reader, action: { type: "set_reader_display", ...idle, cart: record("CART") } });
  },

  // The keys under which a register keeps the cards that it takes offline. Each serves until its cards are charged.
  "GET crypt/vorerozu": ({ office }) => publicKey(office.crypts.list().at(-1) ?? newCrypt(office)),
  "GET crypt/vorerozu/:id": ({ office, param }) => privateKey(office, param("id")),
  "POST crypt/vorerozu": ({ office, text }) => ({
    ...privateKey(office, text("UNIQUE_ID")),
    VAULT: publicKey(newCrypt(office)),
  }),
  "POST offline/log": logOfflineSales,
  "POST offline/redistribute-tips": () => {},
};

/**
 * Turns the card's token into a payment method and that into an unconfirmed intent. The manual
 * route returns it as it is; the confirm and offline routes pass it straight to confirmIntent.
 */
function keyIn({ office, record, number }: Call) {
  return createKeyedIntent(office, createPaymentMethod(office, record("CARD").token), number("AMOUNT"));
}

/**
 * Clients get lower-case keys and a fixed label and status; only the id and the action come from
 * the stored reader.
 */
const wireReader = ({ ID, action }: Reader) => ({ id: ID, label: "Card reader", status: "online", action });

type Crypt = ReturnType<typeof newCrypt>;

function newCrypt(office: Office) {
  // With these encodings Node returns both keys as PEM text, which can go into a JSON answer;
  // without them it would return key objects.
  const { publicKey, privateKey } = generateKeyPairSync("rsa", {
    modulusLength: 2048,
    publicKeyEncoding: { type: "spki", format: "pem" },
    privateKeyEncoding: { type: "pkcs8", format: "pem" },
  });
  const ID = `crypt_${office.db.next("crypt")}`;
  // Both halves are stored under one ID, so a register that names the ID of its public key gets
  // the matching private one. Older pairs stay stored beside the new one.
  return office.crypts.put({ ID, ENCRYPTION_KEY: publicKey, DECRYPTION_KEY: privateKey });
}

const publicKey = ({ ID, ENCRYPTION_KEY }: Crypt) => ({ UNIQUE_ID: ID, ENCRYPTION_KEY });

/**
 * An unknown id throws. In the POST route this runs before newCrypt, so a wrong UNIQUE_ID creates
 * no new pair.
 */
function privateKey(office: Office, id: string) {
  const crypt = office.crypts.get(id);
  if (!crypt) throw new Refusal("CRYPT_INVALID", "No such key");
  return { UNIQUE_ID: id, DECRYPTION_KEY: crypt.DECRYPTION_KEY };
}

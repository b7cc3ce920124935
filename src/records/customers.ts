import type { Cents, Flag, Time } from "./common";
import type { TicketRecord } from "./tickets";

export interface Address {
  ID?: number;
  LINE_ONE: string;
  LINE_TWO: string | null;
  CITY: string;
  STATE: string;
  ZIPCODE: string;
  NOTES: string | null;
  LATITUDE?: number;
  LONGITUDE?: number;
}

/** A regular customer of the location. */
export interface Patron {
  ID: number;
  ACCOUNT_ID: number | null;
  FULL_NAME: string;
  PHONE: string | null;
  EMAIL: string | null;
  NOTES?: string | null;
  POINTS: number;
  /** Points ever earned. */
  LIFETIME?: number;
  /** From here on only on the customer of a checkout: its lookup brings them. */
  GIFT_CARDS?: GiftCardRecord[];
  SUBSCRIPTIONS?: Subscription[];
  COMPANY_LISTS?: unknown[];
}

/** To the location's marketing messages. */
export interface Subscription {
  /** Clear: by text message. */
  EMAIL_ONLY: Flag;
  UNSUBSCRIBED: Flag;
  IS_DEFAULT: Flag;
}

/** What the back office knows of a phone number or an e-mail address. */
export interface PatronLookup {
  ACCOUNT_ID: number;
  FULL_NAME: string;
  PHONE: string | null;
  EMAIL: string | null;
  PATRON: Patron | null;
  GIFT_CARDS: GiftCardRecord[];
  SUBSCRIPTIONS: Subscription[];
  COMPANY_LISTS: unknown[];
}

export interface GiftCardRecord {
  /** The gift card screen's lists write "P12" and "D12" for physical and digital cards. */
  ID: number | string;
  /** The printed number; a digital card has none. */
  PAN_ID: string | null;
  LAST_EIGHT?: string | null;
  FULL_NAME: string | null;
  PHONE: string | null;
  BALANCE: Cents;
  DATE_CREATED: Time;
  DATE_SCHEDULED?: Time | null;
  LOCATION_ID: number;
  PATRON_ID: number | null;
  ACCOUNT_ID: number | null;
  /** A built-in artwork's number, or the name of an uploaded picture. */
  LOGO: string | null;
}

/** A payment on a house account. The event of a new one also names the account and the tickets it paid. */
export interface BillingPayment {
  ID: number;
  UNIQUE_ID: string;
  DATE_CREATED: Time;
  TOTAL: Cents;
  BILLING_ACCOUNT_ID?: number;
  TICKETS?: { ID: number }[];
}

/** A house account: its tickets are paid off later. */
export interface BillingAccount {
  ID: number;
  UNIQUE_ID: string;
  NAME: string;
  PHONE: string;
  EMAIL: string | null;
  PIN: number;
  NOTES: string | null;
  /** Owed. */
  TOTAL: Cents;
  TICKETS: TicketRecord[];
  PAYMENTS: BillingPayment[];
  INVOICES: { ID: number; DATE_CREATED: Time; PHONE?: string; EMAIL?: string }[];
  MEMBERS: { ID: number; FULL_NAME: string }[];
}

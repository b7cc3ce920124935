/*
 * Makes the house accounts that the demo begins with, none with charges or invoices. Two are tied
 * to regulars and one to a newcomer by ID and name.
 */
import type { Patron } from "@/records/customers";
import type { OfficeAccount } from "../office/billing";
import { newcomers, regulars } from "./customers";

/**
 * `more` is spread last, so it replaces the defaults, such as the null EMAIL. The ID ends the
 * phone number, which keeps its length only for IDs of one digit.
 */
const account = (ID: number, NAME: string, PIN: string, member?: Patron, more?: Partial<OfficeAccount>) => ({
  ID,
  UNIQUE_ID: `bill_example${ID}`,
  NAME,
  PHONE: `1415555017${ID}`,
  EMAIL: null,
  PIN,
  NOTES: null,
  CHARGES: [],
  INVOICES: [],
  MEMBERS: member ? [{ ID: member.ID, FULL_NAME: member.FULL_NAME }] : [],
  ...more,
});

/** Nobody owes anything yet. */
export const exampleBillingAccounts: OfficeAccount[] = [
  account(1, "Harbor Books", "4021", regulars[0], {
    EMAIL: "office@harborbooks.example.com",
    NOTES: "Ask for Ada. Pays at the end of the month.",
  }),
  account(2, "Alder Bay Elementary", "5530", regulars[2]),
  account(3, "Tidewater Rowing Club", "0042", newcomers.omar, { EMAIL: "treasurer@tidewater.example.com" }),
  account(4, "Old Mill Dental", "7718"),
];

/*
 * Writes past weeks of standing orders for two house accounts. Each order is charged, invoiced
 * and, if old enough, paid, in that sequence, because each step needs what the one before has
 * stored.
 */
import { DAY } from "@/records/common";
import { exampleLocation } from "@/records/examples";
import { exampleProducts } from "@/records/examples/products";
import { findAccount, withInvoice } from "../office/billing";
import type { Office } from "../office/office";
import { exampleSecondLocation } from "./accounts";
import { chargePastSale, payPastSale } from "./openAccounts";

const { drip, croissant, lemonade, turkeyClub } = exampleProducts;

/** The first came so many days ago. */
const standingOrders = [
  { account: 3, location: exampleLocation.ID, ago: 3, products: [turkeyClub, lemonade] },
  { account: 4, location: exampleSecondLocation.ID, ago: 5, products: [drip, croissant] },
];

/** Two house accounts order every week, get an invoice at once, and pay it twelve days later. */
export function seedInvoices(office: Office, weeks: number): void {
  // Account 4 stands for both: once it has an invoice, nothing is added.
  if (office.billings.get(4)?.INVOICES.length) return;
  office.db.change(() => {
    for (let week = weeks - 1; week >= 0; week--) {
      for (const { account, location, ago, products } of standingOrders) {
        const days = ago + 7 * week;
        const sale = chargePastSale(office, { account, location, days }, 5 + ((week * 3) % 5), ...products);
        // Read after the sale, so that its CHARGES hold the new one, which is then picked out by
        // ticket.
        const billed = findAccount(office, account);
        const sent = { LOCATION_ID: location, DATE_CREATED: Date.now() - days * DAY, PHONE: billed.PHONE };
        const own = billed.CHARGES.filter(({ TICKET_ID }) => TICKET_ID === sale.ID);
        office.billings.put(withInvoice(office, billed, sent, own));
        // An order of 17 days ago was paid 5 days ago; one of exactly 12 is still open.
        if (days > 12) payPastSale(office, { account, location, days: days - 12 }, String(2000 + days), sale);
      }
    }
  });
}

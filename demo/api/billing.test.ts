/*
 * Starts a demo server, seeds house accounts and sends one of them a fixed chain of payments and
 * archivings, comparing the resulting codes as a single list. The awaits in that list run from top
 * to bottom and later entries rest on earlier ones: the second full payment fails because the
 * first has settled those tickets, and only then can the account be archived.
 */
import type { BillingAccount } from "@/records/customers";
import { openAccounts } from "../seed/openAccounts";
import { startDemo } from "../server";

test("a house account takes only the exact payment of its own open tickets, and is archived only once it is clean", async () => {
  const demo = await startDemo();
  try {
    openAccounts(demo.office);
    const [harbor, school] = (await demo.ask("GET", "billing")).data as [BillingAccount, BillingAccount];
    const ids = ({ TICKETS }: BillingAccount) => TICKETS.map(({ ID }) => ID);
    const pay = async (TICKETS: number[], AMOUNT: number, more = {}) => {
      const SOURCES = [{ TYPE: "CASH", CONTENT: "", AMOUNT, ...more }];
      return (await demo.ask("POST", `billing/${school.UNIQUE_ID}/process`, { TICKETS, SOURCES })).error ?? "paid";
    };
    const archive = async () => (await demo.ask("DELETE", `billing/${school.ID}`)).error ?? "archived";

    expect([
      await pay([], 0),
      await pay(ids(harbor), harbor.TOTAL),
      await pay(ids(school), school.TOTAL - 1),
      await pay(ids(school), school.TOTAL + 100, { AMOUNT_TIP: 100 }),
      await pay(ids(school), school.TOTAL, { TYPE: "CARD_NOT_PRESENT", CONTENT: "pi_unknown" }),
      await archive(),
      await pay(ids(school), school.TOTAL),
      await pay(ids(school), school.TOTAL),
      await archive(),
    ]).toEqual([
      ...["TICKET_INVALID", "TICKET_INVALID", "PAYMENT_INVALID", "PAYMENT_INVALID", "PAYMENT_INVALID"],
      ...["BILLING_ACCOUNT_OWES", "paid", "TICKET_INVALID", "archived"],
    ]);
  } finally {
    // Runs after a failed expectation too, so the server doesn't outlive the test.
    await demo.close();
  }
});

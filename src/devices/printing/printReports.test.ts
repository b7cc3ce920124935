/*
 * Prints the daily summary through a demo back office with its own printers, and composes slips
 * directly where the figures alone matter. The demo and the register on it are made anew before
 * each test and shared through two variables; the register knows just one legacy printer at first.
 * Amounts are whole cents throughout, and come out on paper as dollars.
 */
import { exampleLocation } from "@/records/examples";
import { exampleLine } from "@/records/examples/tickets";
import type { SalesSummary } from "@/records/reports";
import type { CashDrawer } from "@/records/staff";
import { updatePrinters } from "@/store/slices/hardware";
import { updateReceiptPrinters } from "@/store/slices/receipt";
import { type Demo, startDemo } from "../../../demo/server";
import { openRegister } from "../../../tests/openRegister";
import { connectPrinters, read } from "../../../tests/paper";
import { until } from "../../../tests/until";
import { composeCashReport } from "./cashReport";
import { composeDailySummary } from "./dailySummary";
import { printStartMessage } from "./print";
import { printDailySalesSummary } from "./printReports";

let demo: Demo;
let register: ReturnType<typeof openRegister>;
beforeEach(async () => {
  demo = await startDemo();
  connectPrinters(demo);
  register = openRegister(demo);
  register.dispatch(updatePrinters(demo.office.printers.filter(({ ID }) => ID === 11)));
});
afterEach(() => demo.close());

/**
 * Prints a summary and gives its text. The newest slip stands first in the list: the first test
 * calls this repeatedly and reads the new figures from the same place.
 */
async function summary() {
  const [counter] = demo.printers;
  const before = counter!.slips.length;
  await printDailySalesSummary();
  // Printing resolves once the jobs are started, not once the paper is out, so the text can be
  // read only after a further slip has come and the printer is idle.
  await until(() => counter!.slips.length > before && !counter!.isBusy);
  return counter!.slips[0]!.TEXT;
}

test("the daily summary holds the day's sales, with all amounts in line", async () => {
  expect(await summary()).toMatch(/ Cash \(0\) +\$0\.00 \n/); // a day without sales lacks the records

  const share = { DISCOUNT_ID: null, PROMOTION_ID: null, REDEEM_RULE_ID: null, PERCENT_AMOUNT: null, MAX_VALUE: null };
  // The same discount stands on the line and on the ticket, and the report still tells it once, as
  // $1.00.
  const discount = { ...share, IS_TICKET_DISCOUNT: 1, AMOUNT: 100, AMOUNT_ADJUSTED: 100 } as const;
  // The amount is what is left after the discount: 1000 + 100 gives the gross sales of $11.00, and
  // 1000 + 80 tax the total of $10.80.
  const amounts = { AMOUNT: 1000, AMOUNT_DISCOUNT: 100, AMOUNT_TAX: 80, TOTAL: 1080 };
  const ITEMS = [exampleLine(undefined, { ...amounts, SELECTIONS: [], DISCOUNTS: [discount] })];
  const sale = {
    NAME: "Ada",
    TICKET_TYPE_ID: 1,
    ITEMS,
    DISCOUNTS: [{ ...discount, NAME: "Neighbour", DATE_PAYED: null }],
  };
  // The customer hands over 2000 for 1080. The report counts the 1080.
  const cash = { TYPE: "CASH", AMOUNT: 1080, AMOUNT_TIP: 0, CONTENT: 2000, ITEMS: [] };
  const { data: sold } = await demo.ask("POST", "tickets", { ...sale, SOURCES: [cash] });
  await demo.ask("POST", "tickets", { ...sale, SOURCES: [] }); // not paid

  const readRows = async () => (await summary()).split("\n").filter((line) => line.includes("$"));
  const rows = await readRows();
  // Leaves out the rows that come to nothing and shrinks the padding, so that the expected rows
  // show neither.
  const told = (lines: string[]) =>
    lines.filter((row) => !row.includes("$0.00")).map((row) => row.trim().replace(/ +/g, " "));
  // The last digit of an amount stands at index 46, and a space or a closing bracket after it at
  // 47. Negative amounts in brackets thus stay in line with the others. A row that ends otherwise
  // gives -1 and fails.
  expect(rows.map((row) => row.search(/\d[ )]$/))).toEqual(rows.map(() => 46));
  expect(told(rows)).toEqual([
    "Gross Sales $11.00",
    "Discounts ($1.00)",
    "Net Sales $10.00",
    "Taxes $0.80",
    "Total Collected $10.80",
    "Net Total $10.80",
    "Total Collected $10.80",
    "Cash (1) $10.80",
    "Total Discounts $1.00",
    "Neighbour $1.00",
  ]);

  // Half of the 1080 goes back: $5.00 of sales and $0.40 of tax. What was collected stays at
  // $10.80, and the net total falls to $5.40.
  await demo.ask("POST", `tickets/${sold.ID}/refund/custom`, { AMOUNT: 540 });
  expect(told(await readRows()).slice(0, 8)).toEqual([
    "Gross Sales $11.00",
    "Discounts ($1.00)",
    "Refunded Sales ($5.00)",
    "Net Sales $5.00",
    "Taxes $0.40",
    "Total Collected $10.80",
    "Refunds ($5.40)",
    "Net Total $5.40",
  ]);
});

test("discounts that come as negative are no refunds", () => {
  // 1100 less 500 is the 600 of net sales, so no difference is left that could pass for a refund.
  const figures = { GROSS_SALES: 1100, DISCOUNTS: -500, NET_SALES: 600 };
  const day = { START_EPOCH: 0, END_EPOCH: 1 };
  const [text] = read(composeDailySummary(day, { TIMESPAN: [figures] } as SalesSummary, {}, exampleLocation));
  expect(text).toContain("(-$5.00)");
  expect(text).not.toContain("Refunded Sales");
});

test("each printer prints a summary once, whatever records it has; one that is out of use and gone brings no notice", async () => {
  const template = { ID: 11, NAME: "Old", DEVICE_ID: 1, CASH_DRAWER: 0, ENABLED: 1 } as const;
  const [counter] = demo.printers;
  // The archived record leads to an address where no printer of this test stands; the other one
  // leads to the counter's printer.
  register.dispatch(
    updateReceiptPrinters([
      { ...template, IP_ADDRESS: "10.0.0.9", DATE_ARCHIVED: 1 },
      { ...template, ID: 12, IP_ADDRESS: counter!.address, DATE_ARCHIVED: null },
    ]),
  );
  const [legacy] = register.getState().hardware.printers;
  register.dispatch(
    updatePrinters([
      { ...legacy!, DISABLED: 1 },
      { ...legacy!, ID: 13, IP_ADDRESS: "10.0.0.8", DISABLED: 1 },
    ]),
  );
  await summary();
  await printStartMessage();
  await until(() => counter!.slips.length === 2 && !counter!.isBusy);
  // The discounts are asked for after the sales, and the slip is composed once both have come. A
  // refusal here therefore still leaves the paper blank.
  demo.faults.add({ kind: "refuse", path: "report/discounts" });
  await expect(printDailySalesSummary()).rejects.toMatchObject({ success: false });
  expect(counter!.slips).toHaveLength(2);
  expect(register.getState().hardware.failedPrints).toEqual([]);
});

test("the cash report lists what was paid in and out", () => {
  const at = (hour: number) => new Date(2024, 2, 5, hour).getTime();
  // Money paid out is negative: -2000 + 1500 gives the -500 below.
  const PAYINS = [
    { AMOUNT: -2000, NOTES: "Milk", DATE_SENT: at(9) },
    { AMOUNT: 1500, NOTES: null, DATE_SENT: at(10) },
  ];
  const drawer = { DATE_OPEN: at(7), DATE_CLOSE: at(15), AMOUNT_OPEN: 10_000, AMOUNT_CLOSE: 8900, PAYINS };
  // 10,000 at the start, less 500 paid out and 500 of cash sales, makes 9000 expected. The drawer
  // closes with 8900, hence the difference of -$1.00.
  const figures = { paidInOut: -500, cashSales: -500, expected: 9000 };
  const [text] = read(composeCashReport({ ...drawer, AMOUNT_EXPECTED: 9000 } as CashDrawer, figures, exampleLocation));
  // Skips the heading and compares the rest to its end, including the blank line where a pay-in
  // has no notes.
  expect(text!.slice(text!.indexOf("Started"))).toBe(`Started                                   7:00am
Starting Cash                            $100.00
Paid In/Out                               -$5.00
Cash Sales                                $-5.00
Expected in Drawer                        $90.00
Close Amount                              $89.00
Open/Close Difference                     -$1.00
------------------------------------------------
Pay Out - 9:00am                         -$20.00
Milk
Pay In - 10:00am                          $15.00

------------------------------------------------`);
});

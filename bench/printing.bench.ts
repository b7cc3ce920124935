/*
 * Times paper at two demo printers and then the printer dialogs in the settings, all on one
 * throttled page with a large menu. The printers are registered straight at the back office, so
 * the page is restarted before anything is measured. Paper is timed in Node, from the event until
 * the slips are at the printer; dialogs and typing are timed inside the page.
 */
import { exampleLine, examplePaidTicket } from "@/records/examples/tickets";
import { NO_FILTERS } from "@/records/printers";
import { openSettings } from "../e2e/settingsSteps";
import { newestDevice, restart, tap } from "../e2e/steps";
import { until } from "../tests/until";
import { giveLargeMenu, PRODUCTS } from "./largeMenu";
import { type Bench, median, onTablet, shows, slowDown, timeTap, timeTyping } from "./measure";

/** How soon pictures are at their printers, and how the printers' dialogs bear a large menu. */
export default () => onTablet(({ page }) => giveLargeMenu(page), measure);

async function measure({ page, demo }: Bench) {
  // The fourth receipt printer and the first label printer of the demo.
  const [patio, cups] = [demo.printers[3]!, demo.labelPrinters[0]!];
  const { ID: DEVICE_ID } = newestDevice(demo);
  await demo.ask("POST", "receipts/printers", { DEVICE_ID, NAME: "Patio", IP_ADDRESS: patio.address, ENABLED: 1 });
  const when = { PRINT_ON_TICKET: 0, ONLY_PRINT_NEW: 0 };
  const link = { RECEIPT_ID: 1, RECEIPT_PRINTER_ID: 1, ENABLED: 1, ...when, TOGGLE: NO_FILTERS };
  await demo.ask("POST", "receipts/devices", link);
  const everything = { PRINT_PRODUCTS: 1, TICKET_TYPES: "*", CATEGORIES: "*" };
  await demo.ask("POST", "labels/devices", {
    DEVICE_ID,
    IP_ADDRESS: cups.address,
    MODEL: cups.labeler!.modelName,
    LABEL_SIZE: 8,
    ...everything,
  });
  await restart(page);
  await page.waitForTimeout(3000);
  await slowDown(page);

  // The newest slip comes first in `slips`, so what has a higher ID than that one was printed for
  // this event. With nothing printed yet, it counts from 0. There must be exactly `count` new
  // slips within two minutes.
  const timePaper = async (printer: typeof patio, count: number, event: string, payload: object) => {
    const newest = printer.slips[0]?.ID ?? 0;
    const start = Date.now();
    demo.tell(event, payload);
    await until(() => printer.slips.filter(({ ID }) => ID > newest).length === count, 120_000);
    return Date.now() - start;
  };
  const sale = (lines: number) => examplePaidTicket({ ITEMS: Array.from({ length: lines }, () => exampleLine()) });
  // Three rounds here, but a single one for the labels, where one sale already makes 20 slips.
  const receipt = await median(() => timePaper(patio, 1, "EXECUTE_PRINT_ORDER", { ticket: sale(30) }), 3);
  const labels = await timePaper(cups, 20, "TICKET_PRINT", sale(20));

  // The title serves twice: as the text that shows the dialog is open, and as the name by which it
  // is awaited to be gone. If it were still there, the next round's wait would be over at once.
  const timeDialog = (button: RegExp, title: string) =>
    median(async () => {
      const time = await timeTap(page, page.getByRole("button", { name: button }).last(), shows(title));
      await page.keyboard.press("Escape");
      await page.getByRole("dialog", { name: title }).waitFor({ state: "detached" });
      return time;
    }, 5);
  await openSettings(page, "Printer Settings");
  const editor = await timeDialog(/^Edit Kitchen/, "Printer Instance Settings");
  // The button for the filters is looked for in what this opens.
  await tap(page, "Add Device");
  const filters = await timeDialog(/^Setup Toggles/, "Filter Options");
  // `timeDialog` closed the filters after its last round, so they are opened once more for the
  // typing.
  await tap(page, /^Setup Toggles/);
  await tap(page, "Products");
  const letter = await timeTyping(page, page.getByPlaceholder("Search").last(), "latte 1");
  return [
    { what: "template receipt of 30 lines until it is at the printer", measured: receipt, goal: 3000, unit: "ms" },
    { what: "20 labels until the last is at the printer", measured: labels, goal: 15_000, unit: "ms" },
    { what: `a legacy printer's editor opens, ${PRODUCTS} products`, measured: editor, goal: 300, unit: "ms" },
    { what: "a link's filters open", measured: filters, goal: 300, unit: "ms" },
    { what: "a letter in their list of products", measured: letter, goal: 100, unit: "ms" },
  ];
}

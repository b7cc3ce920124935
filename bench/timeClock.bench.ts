import { HOUR, MINUTE } from "@/records/common";
import { exampleEmployees, exampleLocation } from "@/records/examples";
import { newCard } from "../demo/seed/staff";
import type { Demo } from "../demo/server";
import { openScreen } from "../e2e/steps";
import { type Bench, catchRedraw, median, onTablet, shows, slowDown, timeNews } from "./measure";

const FINISHED = 1000;
const ON_SHIFT = 60;

/** How soon the time clock of a large house shows a punch. */
export default () =>
  onTablet(({ page, demo }) => {
    giveCards(demo);
    return page.addInitScript(catchRedraw(30_000));
  }, measure);

async function measure({ page, demo }: Bench) {
  await openScreen(page, "Time Clock");
  await page.getByText(`On Shift (${ON_SHIFT})`).waitFor();
  await page.mouse.move(0, 0);
  await page.waitForTimeout(2000);
  await slowDown(page);

  const clockIn = await median((round) => {
    const card = cardOf(5000 + round, Date.now());
    return timeNews(page, () => demo.tell("EMPLOYEE_CLOCK_IN", card), shows(`On Shift (${ON_SHIFT + round + 1})`));
  });
  const open = demo.office.timesheets.filter(({ DATE_END }) => DATE_END == null);
  const clockOut = await median((round) => {
    const card = { ...open[round]!, DATE_END: Date.now(), DATE_BLESSED: Date.now() }; // every row in view moves up
    return timeNews(page, () => demo.tell("EMPLOYEE_CLOCK_OUT", card), shows(`On Shift (${ON_SHIFT + 8 - round})`));
  });
  const redraw = await median(() => page.evaluate<number>("timeRedraw()"));
  return [
    {
      what: `clock-in until it shows, ${FINISHED} cards and ${ON_SHIFT} on shift`,
      measured: clockIn,
      goal: 100,
      unit: "ms",
    },
    { what: "clock-out until its row is gone", measured: clockOut, goal: 100, unit: "ms" },
    { what: "the time clock's redraw every 30 s", measured: redraw, goal: 100, unit: "ms" },
  ];
}

function cardOf(ID: number, start: number) {
  const employee = { ...exampleEmployees.barista, ID: 100 + (ID % ON_SHIFT), FULL_NAME: `Employee ${ID % ON_SHIFT}` };
  return { ...newCard(ID, employee, start), BREAKS: [], LOCATION_ID: exampleLocation.ID };
}

/** Two employees' tips wait. Two are on shift in every demo. */
function giveCards({ office }: Demo) {
  office.db.change(() => {
    for (let ID = 1; ID <= FINISHED; ID++) {
      const card = cardOf(ID, Date.now() - 9 * HOUR - ID * 8 * MINUTE);
      const DATE_END = card.DATE_START + 8 * HOUR;
      office.timesheets.put({ ...card, DATE_END, DATE_BLESSED: ID % ON_SHIFT < 2 ? null : DATE_END });
    }
    for (let ID = 2; ID < ON_SHIFT; ID++) office.timesheets.put(cardOf(2 * FINISHED + ID, Date.now() - ID * MINUTE));
  });
}

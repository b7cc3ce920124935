/*
 * Names the period that a calendar shows and moves it to another. The bundle's `window` is a time
 * somewhere in that period, and the arrows and the month picker both end in `updateWindow` with a
 * new time. `headerMode` and `view` choose between a plain title, a week label and a month label,
 * while `stepOf` alone decides how far an arrow goes.
 */
import { useRef } from "react";
import { dayjs } from "@/values/dates";
import { BLACK, GRAY, LINE_WHITE, TAVE_PURPLE } from "../colors";
import { Container } from "../layout/Container";
import { Row } from "../layout/Row";
import { Icon } from "../text/Icon";
import { WrenText } from "../text/WrenText";
import type { CalendarBundle } from "./Calendar";
import { startOfWeek } from "./calendarDays";
import { PickerModal } from "./PickerModal";

/** The period shown, and the ways to another one. */
export function CalendarHeader({ calendar }: { calendar: CalendarBundle }) {
  const { view, headerMode = "MONTH", window, updateWindow } = calendar;
  // The read-only title returns before the arrows are built, so this mode offers no way to another
  // month.
  if (headerMode === "MONTH_READ") {
    return (
      <WrenText size={16} height={24} bold text="center">
        {dayjs(window).format("MMMM YYYY")}
      </WrenText>
    );
  }
  // A calendar step rather than a fixed number of milliseconds, as months differ in length and
  // days can have 23 or 25 hours. dayjs keeps to the month's end: one month on from January 31,
  // 2025 is February 28.
  const move = (steps: number) => updateWindow(dayjs(window).add(steps, stepOf(calendar)).valueOf());
  return (
    <Row items="center" justify="between">
      {headerMode === "WEEK" || view === "EXPANDABLE" ? <Week calendar={calendar} /> : <Month calendar={calendar} />}
      <Row>
        <Icon name="angle-left" label="Previous" {...arrow} onTouch={() => move(-1)} />
        <Icon name="angle-right" label="Next" {...arrow} onTouch={() => move(1)} />
      </Row>
    </Row>
  );
}

const arrow = { size: 20, color: TAVE_PURPLE, width: 44, height: 44 };

/**
 * An expandable calendar moves by a week while closed and by a month while expanded. A view that
 * is not named here moves by a week.
 */
function stepOf({ view, isExpanded }: CalendarBundle) {
  if (view === "DAY") return "day";
  return view === "MONTH" || view === "SCROLL" || (view === "EXPANDABLE" && isExpanded) ? "month" : "week";
}

function Week({ calendar }: { calendar: CalendarBundle }) {
  const { view, isExpanded, window, startDay, toggleExpanded } = calendar;
  // The window can be any day of the week, so the label counts from the week's first day. For
  // March 12, 2025 with weeks from Sunday it reads "Mar 09 - Mar 15".
  const first = dayjs(startOfWeek(window, startDay));
  const isExpandable = view === "EXPANDABLE";
  return (
    <Row
      items="center"
      height={44}
      px={12}
      border={1}
      borderColor={LINE_WHITE}
      borderRadius={6}
      onTouch={isExpandable ? toggleExpanded : undefined}
    >
      <WrenText size={15} medium>
        {`${first.format("MMM DD")} - ${first.add(6, "day").format("MMM DD")}`}
      </WrenText>
      {isExpandable ? <Icon name={isExpanded ? "caret-up" : "caret-down"} size={16} color={GRAY} ml={8} solid /> : null}
    </Row>
  );
}

function Month({ calendar: { window, updateWindow, yearsBefore } }: { calendar: CalendarBundle }) {
  const picker = useRef<PickerModal>(null);
  // Opens the wheels on the current window. Leaving them without "Done" gives null, and the window
  // stays where it is.
  const pick = async () => {
    const month = await picker.current?.open(window);
    if (month) updateWindow(month as number);
  };
  return (
    <Container>
      <Row items="center" height={44} onTouch={pick}>
        <WrenText size={16} bold>
          {dayjs(window).format("MMMM YYYY")}
        </WrenText>
        <Icon name="caret-down" size={16} color={BLACK} ml={8} solid />
      </Row>
      <PickerModal ref={picker} type="MONTH" yearsBefore={yearsBefore} />
    </Container>
  );
}

import { Component } from "react";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { dayjs } from "@/values/dates";
import { ACCENT_COLOR } from "../colors";
import { Container } from "../layout/Container";
import { List } from "../lists/List";
import { CalendarHeader } from "./CalendarHeader";
import { CalendarMonth } from "./CalendarMonth";
import { CalendarWeek } from "./CalendarWeek";
import { CalendarWeekdays } from "./CalendarWeekdays";
import { type DateRange, daysOfWeek, markRanges, startOfWeek } from "./calendarDays";

/** What a tap on a day does. */
const CALENDAR_MODES = {
  /** Shows the day's week. */
  WINDOW: "WINDOW",
  CUSTOM: "CUSTOM",
  /** Sets one end of a range, then the other. */
  RANGE: "RANGE",
  /** Selects the day, or takes it back. */
  DATE: "DATE",
} as const;

const CALENDAR_VIEWS = {
  NONE: "NONE",
  /** A week that unfolds to its month. */
  EXPANDABLE: "EXPANDABLE",
  /** Twelve months below each other. */
  SCROLL: "SCROLL",
  MONTH: "MONTH",
  WEEK: "WEEK",
  /** A week without the weekdays' names. */
  DAY: "DAY",
} as const;

const CALENDAR_HEADERS = { WEEK: "WEEK", MONTH_READ_ONLY: "MONTH_READ", MONTH: "MONTH" } as const;

interface CalendarProps {
  view?: keyof typeof CALENDAR_VIEWS;
  mode?: keyof typeof CALENDAR_MODES;
  headerMode?: (typeof CALENDAR_HEADERS)[keyof typeof CALENDAR_HEADERS];
  /** With one, a tap replaces the selection. */
  maxDateSelections?: number;
  minDateSelections?: number;
  /** With one, the first tap of a new range clears the range shown. */
  maxRangeSelections?: number;
  preventDeselect?: boolean;
  /** What is selected at the start. */
  value?: number | number[] | null;
  /** Hears the selected day, or with `maxDateSelections` above one the list of days. */
  onChange?(selection: number | number[] | null): void;
  /** A time whose month or week is shown, in place of the calendar's own. */
  window?: number;
  onWindowChange?: (window: number) => void;
  /** Leaves the cells of other months' days empty. */
  hideExtraDays?: boolean;
  /** How far back the choice of months goes: for birthdays. */
  yearsBefore?: number;
}

interface Colored {
  color: string;
}

interface State {
  window: number;
  isExpanded: boolean;
  /** In the order selected. */
  dates: ({ date: number } & Colored)[];
  /** The first end of a range being made. */
  rangePivot: number | null;
  ranges: (DateRange & Colored)[];
  /** Which range covers a day. */
  rangeDict: Record<string, DateRange & Colored>;
}

/** What the parts of a calendar draw from, and what they do to it. */
export interface CalendarBundle extends Omit<CalendarProps, "window">, State {
  view: keyof typeof CALENDAR_VIEWS;
  startDay: number;
  selectDay: (day: number) => void;
  updateWindow: (window: number) => void;
  toggleExpanded: () => void;
}

class Calendar extends Component<CalendarProps & { startDay: number } & WithActions, State> {
  override state: State = {
    window: Date.now(),
    isExpanded: false,
    dates: [],
    rangePivot: null,
    ranges: [],
    rangeDict: {},
    ...this.fromValue(),
  };

  private fromValue(): Partial<State> {
    const dates = [this.props.value ?? []].flat().map((date) => ({ date, color: ACCENT_COLOR }));
    return dates[0] ? { dates, window: this.windowFor(dates[0].date) } : {};
  }

  /** A week starts on its first day. In a month, that day may lie in the month before. */
  private windowFor(day: number) {
    const { view = "WEEK", startDay } = this.props;
    const isMonth = view === "MONTH" || view === "SCROLL" || (view === "EXPANDABLE" && this.state?.isExpanded);
    return isMonth ? day : startOfWeek(day, startDay);
  }

  private readonly updateWindow = (window: number) => {
    this.setState({ window });
    this.props.onWindowChange?.(window);
  };

  private readonly toggleExpanded = () => this.setState(({ isExpanded }) => ({ isExpanded: !isExpanded }));

  private readonly selectDay = (day: number) => {
    const { mode = "RANGE", startDay } = this.props;
    if (mode === "DATE") this.selectDate(day);
    if (mode === "RANGE") this.selectRange(day);
    if (mode === "WINDOW") {
      this.setState({ isExpanded: false });
      this.updateWindow(startOfWeek(day, startDay));
    }
  };

  private selectDate(day: number) {
    const { maxDateSelections = 1, minDateSelections, preventDeselect, onChange } = this.props;
    let { dates } = this.state;
    const others = dates.filter(({ date }) => !dayjs(date).isSame(day, "day"));
    if (others.length < dates.length) {
      if (preventDeselect || dates.length === minDateSelections) return;
      dates = others;
    } else {
      if (maxDateSelections === 1) dates = dates.slice(1);
      else if (dates.length >= maxDateSelections) return;
      dates = [...dates, { date: day, color: ACCENT_COLOR }];
    }
    this.setState({ dates });
    if (this.props.view !== "SCROLL") this.updateWindow(this.windowFor(day)); // its months would jump
    const times = dates.map(({ date }) => date);
    onChange?.(maxDateSelections === 1 ? (times[0] ?? null) : times);
  }

  private selectRange(day: number) {
    const { maxRangeSelections = 1 } = this.props;
    const { rangePivot, ranges } = this.state;
    if (rangePivot === null) {
      this.setState({ rangePivot: day });
      if (ranges.length === 1 && maxRangeSelections === 1) this.setState({ ranges: [], rangeDict: {} });
      return;
    }
    const range = { start: Math.min(rangePivot, day), end: Math.max(rangePivot, day), color: ACCENT_COLOR };
    const next = [...ranges.slice(1), range];
    this.setState({ rangePivot: null, ranges: next, rangeDict: markRanges(next) });
  }

  override render() {
    const { view = "WEEK", window, startDay } = this.props;
    const bundle: CalendarBundle = {
      ...this.props,
      ...this.state,
      view,
      window: window ?? this.state.window,
      selectDay: this.selectDay,
      updateWindow: this.updateWindow,
      toggleExpanded: this.toggleExpanded,
    };
    if (view === "SCROLL") return <CalendarMonths calendar={bundle} />;
    if (view === "MONTH" || (view === "EXPANDABLE" && this.state.isExpanded))
      return <CalendarMonth calendar={bundle} />;
    return (
      <Container>
        <CalendarHeader calendar={bundle} />
        {view === "WEEK" || view === "EXPANDABLE" ? <CalendarWeekdays startDay={startDay} /> : null}
        {view === "NONE" ? null : <CalendarWeek calendar={bundle} days={daysOfWeek(bundle.window, startDay)} />}
      </Container>
    );
  }
}

const MONTHS_BEFORE = 6;
const monthOffsets = Array.from({ length: 12 }, (_, index) => index - MONTHS_BEFORE);

const CalendarMonths = ({ calendar }: { calendar: CalendarBundle }) => (
  <List
    data={monthOffsets}
    extraData={calendar}
    initialScrollIndex={MONTHS_BEFORE}
    keyExtractor={String}
    renderItem={({ item }) => (
      <CalendarMonth
        calendar={{ ...calendar, window: dayjs(calendar.window).add(item, "month").valueOf(), hideExtraDays: true }}
      />
    )}
  />
);

/** Days of a month or a week, to look at or to choose from. */
export default setupReduxConnection(({ reporting }) => ({ startDay: reporting.startDay ?? 0 }))(Calendar);

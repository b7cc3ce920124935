/*
 * Adds a time of day to the day calendar. The day stays in `date` and the time is held apart as
 * text such as "3:05 PM", so changing one leaves the other alone until `chosen` joins them.
 */
import { dayjs } from "@/values/dates";
import { ValueCard } from "../fields/ValueCard";
import { CalendarModal } from "./CalendarModal";
import { showPickerModal } from "./showPickerModal";

/** Asks for a day and a time of day. */
export class DateTimeModal extends CalendarModal {
  protected override readonly frame = { label: "Choose a day and a time", height: 585 };

  /** Resolves with the chosen moment, in whole minutes, or with null. */
  override open(date?: number | null): Promise<number | null> {
    // Settled once, so that the time text and the day come from the same moment.
    const start = date ?? Date.now();
    this.setState({ time: dayjs(start).format("h:mm A") });
    return super.open(start);
  }

  protected override chosen() {
    const { date, time } = this.state;
    // Takes only the day from `date` and drops its hours: March 12, 2025 at any hour with "3:05
    // PM" gives 15:05:00 that day, in local time.
    return date === null ? null : dayjs(`${dayjs(date).format("MM/DD/YYYY")} ${time}`, "MM/DD/YYYY h:mm A").valueOf();
  }

  private readonly chooseTime = async () => {
    const time = await showPickerModal("TIME_SECONDS", this.state.time);
    if (time) this.setState({ time: time as string });
  };

  protected override renderMore() {
    return <ValueCard mt={12} label="Time" value={this.state.time} onTouch={this.chooseTime} />;
  }
}

/*
 * Lets a start and an end be chosen on two cards and answers with both through a promise. `open`
 * fills the state and keeps the promise's `resolve`, and each card replaces its own end in the
 * state. "Continue" works only while the two are in order, and closing the sheet answers null.
 */
import { Component, createRef } from "react";
import { PillButton } from "../buttons/PillButton";
import { Modal } from "../dialogs/Modal";
import { SheetColumn } from "../dialogs/SheetColumn";
import type { DateRange } from "./calendarDays";
import { DateTimeCard } from "./DateTimeCard";

export interface DateRangeModalProps {
  /** Asks for days alone, without their times. */
  isDate?: boolean;
}

/** Asks for a start and an end. */
export class DateRangeModal extends Component<DateRangeModalProps, DateRange> {
  private readonly sheet = createRef<Modal>();
  private resolve: (range: DateRange | null) => void = () => {};

  override state = { start: 0, end: 0 };

  /** An end that is missing starts at now. Resolves with the range that "Continue" confirms, or with null. */
  open({ start, end }: Partial<DateRange> = {}): Promise<DateRange | null> {
    // Read once for both ends: two readings could differ, while this way a range opened without
    // ends starts with equal ones, which is valid.
    const now = Date.now();
    this.setState({ start: start ?? now, end: end ?? now });
    this.sheet.current?.open();
    return new Promise((resolve) => {
      this.resolve = resolve;
    });
  }

  private readonly confirm = () => {
    // Comes before the close, since the first result of a promise stands and the null from
    // `onClose` would otherwise be the answer.
    this.resolve(this.state);
    this.sheet.current?.close();
  };

  override render() {
    const { isDate } = this.props;
    const { start, end } = this.state;
    // Equal ends are allowed. The cards accept an end before the start, so a range can be out of
    // order while it is being edited, and only the button holds it back.
    const isValid = start <= end;
    // Exactly one flag is set, as `DateTimeCard` looks at `isDateTime` before `isDate` when it
    // picks the dialog to open.
    const kind = { isDate, isDateTime: !isDate };
    return (
      <Modal ref={this.sheet} label="Choose a start and an end" height={240} grabber onClose={() => this.resolve(null)}>
        <SheetColumn pt={8}>
          <DateTimeCard
            {...kind}
            label="Start Time"
            date={start}
            onChange={(time: number) => this.setState({ start: time })}
          />
          <DateTimeCard
            {...kind}
            mt={12}
            label="End Time"
            date={end}
            onChange={(time: number) => this.setState({ end: time })}
          />
          <PillButton my={12} label="Continue" disabled={!isValid} onTouch={isValid ? this.confirm : undefined} />
        </SheetColumn>
      </Modal>
    );
  }
}

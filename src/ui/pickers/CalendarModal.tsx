/*
 * Shows a month calendar in a sheet and answers through a promise. `open` sets the starting day
 * and keeps the promise's `resolve`, the calendar writes each choice to the state, and `answer`
 * settles the promise and closes the sheet. Subclasses change the frame, add content with
 * `renderMore` and turn the state into the result with `chosen`.
 */
import { Component, createRef, type ReactNode } from "react";
import { getStore } from "@/running";
import { removeModal } from "@/store/slices/layout";
import { PillButton } from "../buttons/PillButton";
import { Modal } from "../dialogs/Modal";
import { SheetColumn } from "../dialogs/SheetColumn";
import Calendar from "./Calendar";

interface State {
  date: number | null;
  /** Where one is asked for, such as "3:05 PM". */
  time: string;
}

/** Asks for a day. */
export class CalendarModal extends Component<{ id?: string }, State> {
  protected readonly frame = { label: "Choose a day", height: 475 };
  private readonly sheet = createRef<Modal>();
  /**
   * Does nothing until `open` replaces it, so a close before that has no one to answer.
   */
  private resolve: (date: number | null) => void = () => {};

  override state: State = { date: null, time: "" };

  /** Resolves with the chosen day, or with null. Untouched, that is the time given. */
  open(date?: number | null): Promise<number | null> {
    this.setState({ date: date ?? Date.now() });
    this.sheet.current?.open();
    return new Promise((resolve) => {
      this.resolve = resolve;
    });
  }

  /** What "Continue" answers. */
  protected chosen(): number | null {
    // Null when the calendar has reported null, so "Continue" can also answer null.
    return this.state.date;
  }

  /** Between the calendar and "Continue". */
  protected renderMore?(): ReactNode;

  /**
   * The promise must be settled before the sheet closes: a promise keeps its first result, so an
   * `onClose` that follows, with its null, can't replace the chosen day. With an `id` the modal is
   * also removed from the store.
   */
  private answer(date: number | null) {
    const { id } = this.props;
    this.resolve(date);
    this.sheet.current?.close();
    if (id) getStore()?.dispatch(removeModal({ id }));
  }

  override render() {
    const { date } = this.state;
    return (
      <Modal ref={this.sheet} {...this.frame} grabber onClose={() => this.answer(null)}>
        <SheetColumn>
          <Calendar
            mode="DATE"
            view="MONTH"
            value={date}
            onChange={(day: number | null) => this.setState({ date: day })}
          />
          {this.renderMore?.()}
          <PillButton mt={12} label="Continue" onTouch={() => this.answer(this.chosen())} />
        </SheetColumn>
      </Modal>
    );
  }
}

import { Component, createRef } from "react";
import { getStore } from "@/running";
import { removeModal } from "@/store/slices/layout";
import { PillButton } from "../buttons/PillButton";
import { Modal } from "../dialogs/Modal";
import { SheetColumn } from "../dialogs/SheetColumn";
import Calendar from "./Calendar";

/** Asks for a day. */
export class CalendarModal extends Component<{ id?: string }, { date: number | null }> {
  private readonly sheet = createRef<Modal>();
  private resolve: (date: number | null) => void = () => {};

  override state = { date: null };

  /** Resolves with the chosen day, or with null. Untouched, that is the time given. */
  open(date?: number | null): Promise<number | null> {
    this.setState({ date: date ?? Date.now() });
    this.sheet.current?.open();
    return new Promise((resolve) => {
      this.resolve = resolve;
    });
  }

  private answer(date: number | null) {
    const { id } = this.props;
    this.resolve(date);
    this.sheet.current?.close();
    if (id) getStore()?.dispatch(removeModal({ id }));
  }

  override render() {
    const { date } = this.state;
    return (
      <Modal ref={this.sheet} label="Choose a day" height={475} grabber onClose={() => this.answer(null)}>
        <SheetColumn>
          <Calendar
            mode="DATE"
            view="MONTH"
            value={date}
            onChange={(day: number | null) => this.setState({ date: day })}
          />
          <PillButton mt={12} label="Continue" onTouch={() => this.answer(date)} />
        </SheetColumn>
      </Modal>
    );
  }
}

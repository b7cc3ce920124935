import { Component, createRef } from "react";
import { getStore } from "@/running";
import { removeModal } from "@/store/slices/layout";
import { dayjs } from "@/values/dates";
import { PillButton } from "../buttons/PillButton";
import { Modal } from "../dialogs/Modal";
import { SheetColumn } from "../dialogs/SheetColumn";
import { ValueCard } from "../fields/ValueCard";
import Calendar from "./Calendar";
import { showPickerModal } from "./showPickerModal";

interface State {
  date: number | null;
  /** Such as "3:05 PM". */
  time: string;
}

/** Asks for a day and a time of day. */
export class DateTimeModal extends Component<{ id?: string }, State> {
  private readonly sheet = createRef<Modal>();
  private resolve: (date: number | null) => void = () => {};

  override state: State = { date: null, time: "" };

  /** Resolves with the chosen moment, in whole minutes, or with null. */
  open(date?: number | null): Promise<number | null> {
    const start = date ?? Date.now();
    this.setState({ date: start, time: dayjs(start).format("h:mm A") });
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

  private readonly confirm = () => {
    const { date, time } = this.state;
    const moment = dayjs(`${dayjs(date).format("MM/DD/YYYY")} ${time}`, "MM/DD/YYYY h:mm A");
    this.answer(date === null ? null : moment.valueOf());
  };

  private readonly chooseTime = async () => {
    const time = await showPickerModal("TIME_SECONDS", this.state.time);
    if (time) this.setState({ time: time as string });
  };

  override render() {
    const { date, time } = this.state;
    return (
      <Modal ref={this.sheet} label="Choose a day and a time" height={585} grabber onClose={() => this.answer(null)}>
        <SheetColumn>
          <Calendar
            mode="DATE"
            view="MONTH"
            value={date}
            onChange={(day: number | null) => this.setState({ date: day })}
          />
          <ValueCard mt={12} label="Time" value={time} onTouch={this.chooseTime} />
          <PillButton mt={12} label="Continue" onTouch={this.confirm} />
        </SheetColumn>
      </Modal>
    );
  }
}

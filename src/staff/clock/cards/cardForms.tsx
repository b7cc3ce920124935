// The times of a finished card, and of its breaks, as a manager corrects them.
import { useState } from "react";
import { View } from "react-native";
import { DAY, type Time } from "@/records/common";
import { type Break, minuteOf, type Timesheet } from "@/records/staff";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Dropdown } from "@/ui/fields/Dropdown";
import { FormError } from "@/ui/fields/FormError";
import { ModalSelector } from "@/ui/fields/ModalSelector";
import { ModalDatePicker } from "@/ui/pickers/ModalDatePicker";
import { dayjs } from "@/values/dates";
import { Fact } from "../../common/Fact";
import { dialogStyles } from "../../common/StaffDialog";
import { tell } from "../../common/tellFailure";
import { hoursWorked } from "../clockRules";

interface CardProps {
  card: Timesheet;
  isBusy: boolean;
  /** Gets the card as it was shown, and with its new times. */
  onSubmit: (shown: Timesheet, entered: Timesheet) => void;
}

export function CardDatesForm({ card, isBusy, onSubmit }: CardProps) {
  const [start, setStart] = useState(card.DATE_START);
  const [end, setEnd] = useState(card.DATE_END!);
  const isError = minuteOf(end) < minuteOf(start) || end - start >= DAY;
  return (
    <>
      <Fact label="Hours Worked">{hoursWorked(card)}</Fact>
      <TimeField label="Date Start" value={start} onChange={setStart} />
      <TimeField label="Date End" value={end} onChange={setEnd} error={isError ? OUT_OF_ORDER : null} />
      <TaveButton
        loading={isBusy}
        onPress={() => isError || onSubmit(card, { ...card, DATE_START: start, DATE_END: end })}
      >
        Change Dates
      </TaveButton>
    </>
  );
}

const OUT_OF_ORDER = "End date must be after start date and within 24 hours";
const OUTSIDE = "Please enter a value within the timecard times";
const CHOOSE = "Select Break to Modify";

export interface BreakTimes {
  DATE_START: Time;
  DATE_END: Time;
  IS_PAID: boolean;
}

export const timesOf = ({ DATE_START, DATE_END, IS_PAID }: Break): BreakTimes => ({
  DATE_START,
  DATE_END: DATE_END!,
  IS_PAID: Boolean(IS_PAID),
});

interface BreakProps {
  card: Timesheet;
  /** The finished ones. */
  breaks: Break[];
  isBusy: boolean;
  /** Gets the break as it was when it was chosen. */
  onSubmit: (chosen: Break, times: BreakTimes) => void;
}

export function BreakForm({ card, breaks, isBusy, onSubmit }: BreakProps) {
  const [breakItem, setBreakItem] = useState<Break | null>(null);
  const [times, setTimes] = useState<BreakTimes>({ DATE_START: 0, DATE_END: 0, IS_PAID: false });
  const { DATE_START: start, DATE_END: end } = times;
  const change = (fields: Partial<BreakTimes>) => setTimes({ ...times, ...fields });
  const choose = (ID: number | null) => {
    const chosen = breaks.find((each) => each.ID === ID)!;
    setBreakItem(chosen);
    setTimes(timesOf(chosen));
  };
  const [from, to] = [start, end].map(minuteOf) as [number, number];
  const startError = start > 0 && from < minuteOf(card.DATE_START) ? OUTSIDE : null;
  const endError = end > 0 && (to < from || to > minuteOf(card.DATE_END ?? end)) ? OUTSIDE : null;
  const submit = () => {
    if (breakItem === null) tell("Please select a break to modify and try again.");
    else if (!startError && !endError) onSubmit(breakItem, times);
  };
  const items = breaks.map(({ ID, DATE_START, DATE_END }) => ({
    value: ID,
    label: [DATE_START, DATE_END].map((time) => dayjs(time).format("h:mm A")).join(" - "),
  }));
  return (
    <>
      <Dropdown placeholder={CHOOSE} items={items} value={breakItem?.ID ?? null} onChange={choose} />
      <View style={dialogStyles.buttons}>
        <TimeField
          flex
          label="Date Start"
          value={start}
          onChange={(DATE_START) => change({ DATE_START })}
          error={startError}
        />
        <TimeField flex label="Date End" value={end} onChange={(DATE_END) => change({ DATE_END })} error={endError} />
      </View>
      <ModalSelector
        label="Paid Break"
        columns={2}
        data={[
          { label: "Yes", value: true },
          { label: "No", value: false },
        ]}
        value={times.IS_PAID}
        onChange={(IS_PAID: boolean) => change({ IS_PAID })}
        containerStyle={dialogStyles.field}
      />
      <TaveButton loading={isBusy} disabled={card.DATE_END == null} onPress={submit}>
        Submit
      </TaveButton>
    </>
  );
}

interface FieldProps {
  label: string;
  /** 0: none yet. */
  value: Time;
  onChange: (time: Time) => void;
  error?: string | null;
  flex?: boolean;
}

const TimeField = ({ error, flex, ...field }: FieldProps) => (
  <View style={flex && { flex: 1 }}>
    <ModalDatePicker
      {...field}
      time="datetime"
      title={field.label}
      placeholder={CHOOSE}
      containerStyle={dialogStyles.field}
    />
    <FormError error={error} />
  </View>
);

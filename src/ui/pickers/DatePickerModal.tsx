import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { MINUTE } from "@/records/common";
import { dayjs } from "@/values/dates";
import { TaveButton } from "../buttons/TaveButton";
import { Sheet } from "../dialogs/Sheet";
import { SPACE } from "../sizes";
import { TaveText } from "../text/TaveText";
import Calendar from "./Calendar";
import { Picker } from "./Picker";

export type DatePickerMode = "time" | "datetime";

interface Props {
  title: string;
  /** Without it only the day is asked for, and the time of day stays. */
  mode?: DatePickerMode;
  minuteInterval?: number;
}

/** Asks for a day, a time of day, or both at once. */
export class DatePickerModal extends Component<Props, { time: number }> {
  private readonly sheet = createRef<Sheet>();
  private resolve: (time: number | null) => void = () => {};

  override state = { time: 0 };

  /** Starts at now without a time. Resolves with null when it is left without "Confirm". */
  open(time: number | null): Promise<number | null> {
    this.setState({ time: this.toInterval(time ?? Date.now()) });
    this.sheet.current?.open();
    return new Promise((resolve) => {
      this.resolve = resolve;
    });
  }

  /** What the wheels can show, so that "Confirm" answers what is seen. */
  private toInterval(time: number) {
    const { mode, minuteInterval = 1 } = this.props;
    if (!mode) return time;
    const minute = dayjs(time).minute();
    const shown = Math.min(Math.round(minute / minuteInterval) * minuteInterval, 60 - minuteInterval);
    // Not by setting the minute: in the hour that comes twice when the clocks go back, that gives the first.
    return time - (time % MINUTE) + (shown - minute) * MINUTE;
  }

  private readonly setDay = (day: number) => {
    const { time } = this.state;
    const sinceMidnight = dayjs(time);
    const date = dayjs(day);
    if (date.isSame(time, "day")) return; // in an hour that comes twice, it would become the first one
    this.setState({ time: sinceMidnight.year(date.year()).month(date.month()).date(date.date()).valueOf() });
  };

  private readonly confirm = () => {
    this.resolve(this.state.time);
    this.sheet.current?.close();
  };

  override render() {
    const { title, mode, minuteInterval = 1 } = this.props;
    const { time } = this.state;
    return (
      <Sheet
        ref={this.sheet}
        anchor="center"
        width={mode === "datetime" ? 800 : 440}
        animated={false}
        label={title}
        onClosed={() => this.resolve(null)}
      >
        {() => (
          <View style={styles.content}>
            <TaveText>{title}</TaveText>
            <View style={styles.choice}>
              {mode === "time" ? null : (
                <View style={styles.half}>
                  <Calendar
                    mode="DATE"
                    view="MONTH"
                    preventDeselect
                    yearsBefore={120}
                    value={time}
                    onChange={this.setDay}
                  />
                </View>
              )}
              {mode ? (
                <View style={styles.half}>
                  <Picker
                    type="TIME"
                    minuteInterval={minuteInterval}
                    value={time}
                    onChange={(time) => this.setState({ time: time as number })}
                  />
                </View>
              ) : null}
            </View>
            <View style={styles.buttons}>
              <TaveButton flex alt onPress={() => this.sheet.current?.close()}>
                Cancel
              </TaveButton>
              <TaveButton flex onPress={this.confirm}>
                Confirm
              </TaveButton>
            </View>
          </View>
        )}
      </Sheet>
    );
  }
}

const styles = StyleSheet.create({
  content: { padding: SPACE.XL, gap: SPACE.L },
  choice: { flexDirection: "row", alignItems: "center", gap: SPACE.XL },
  half: { flex: 1 },
  buttons: { flexDirection: "row", gap: SPACE.L },
});

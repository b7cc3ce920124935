/*
 * Shows a ticket's age and redraws it each second through a chain of timeouts, from mounting to
 * unmounting. Nothing is counted: each render works out the age anew, so a late tick can't make it
 * drift.
 */
import { Component } from "react";
import { StyleSheet, type TextStyle } from "react-native";
import { officeTime } from "@/backoffice/officeTime";
import { type DeviceSettings, deviceSetting } from "@/records/settings";
import type { KitchenTicket } from "@/store/kitchenTickets";
import { COLORS, WHITE } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { KitchenText } from "./KitchenText";
import { ageOf, formatAge } from "./ticketAge";

interface Props {
  ticket: KitchenTicket;
  deviceSettings: DeviceSettings;
}

/** How long the customer has been waiting. It changes with the whole seconds of the clock, as all others on the screen. */
export class TicketTimer extends Component<Props> {
  /**
   * The one timeout that is pending. Each round replaces it, so clearing the latest ends the
   * chain.
   */
  private tick: ReturnType<typeof setTimeout> | undefined;

  override componentDidMount() {
    this.waitForSecond();
  }

  override componentWillUnmount() {
    clearTimeout(this.tick);
  }

  private waitForSecond() {
    // At 250 ms past a second it waits 750 ms, right on one the full 1000. A fixed interval would
    // keep the offset of its mounting.
    this.tick = setTimeout(
      () => {
        // Neither props nor state change with time, so the redraw has to be forced.
        this.forceUpdate();
        this.waitForSecond();
      },
      1000 - (Date.now() % 1000),
    );
  }

  override render() {
    const age = ageOf(this.props.ticket, officeTime());
    return <KitchenText style={this.look(age)}>{formatAge(age)}</KitchenText>;
  }

  /** Too long is a colour to see from across the kitchen. */
  private look(age: number) {
    const { ticket, deviceSettings } = this.props;
    const isOver = (key: "TICKET_TIMER_WARNING" | "TICKET_TIMER_ERROR") =>
      age > Number.parseInt(deviceSetting(deviceSettings, key), 10); // never without a number
    // The error limit goes first: an age beyond both must get its colour. An age equal to a limit
    // isn't over it yet.
    if (isOver("TICKET_TIMER_ERROR")) return styles.tooLong;
    if (isOver("TICKET_TIMER_WARNING")) return styles.long;
    return ticket.DATE_SCHEDULED ? styles.scheduled : styles.timer;
  }
}

const timer: TextStyle = { alignSelf: "flex-end", fontSize: 28, fontVariant: ["tabular-nums"] };

const styles = StyleSheet.create({
  timer,
  scheduled: { ...timer, color: COLORS.SCHEDULE_RED },
  long: { ...timer, paddingHorizontal: SPACE.S, borderRadius: 6, backgroundColor: COLORS.SOON_ORANGE },
  tooLong: { ...timer, paddingHorizontal: SPACE.S, borderRadius: 6, backgroundColor: COLORS.RED, color: WHITE },
});

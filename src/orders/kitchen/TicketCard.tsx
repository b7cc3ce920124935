import { Component, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { logConsole } from "@/backoffice/log";
import { deviceSetting, locationSetting } from "@/records/settings";
import type { LineItem, TicketRecord } from "@/records/tickets";
import { isTouched, type KitchenTicket } from "@/store/kitchenTickets";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { ShadowBox } from "@/ui/layout/ShadowBox";
import { SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { dayjs } from "@/values/dates";
import { withoutControls } from "@/values/text";
import { KitchenText } from "./KitchenText";
import {
  closeTicket,
  completeLineItems,
  markViewed,
  reopenLineItems,
  resetLineItems,
  startLineItems,
} from "./progress";
import { SwipeCard } from "./SwipeCard";
import { TicketBadges } from "./TicketBadges";
import { TicketLine } from "./TicketLine";
import { TicketTimer } from "./TicketTimer";

const pick = ({ shop, delivery, layout }: RootState) => ({
  settings: shop.settings,
  deviceSettings: shop.deviceSettings,
  groups: delivery.groups,
  landscape: layout.landscape,
});

/** A dialog that asks before a ticket is completed or, among the completed ones, taken back. */
export interface Confirmation {
  open(ticket: TicketRecord): Promise<boolean>;
}

interface Props extends ReturnType<typeof pick>, WithActions {
  ticket: KitchenTicket;
  /** Somebody works on it, or it is done. */
  started: boolean;
  /** The host's. */
  completeRef: () => Confirmation | null;
  /** Called once the ticket is taken back to work. */
  refresh?: () => void;
}

/**
 * One ticket of the kitchen. Its swipes, arrows and lines only ask the back office: the card moves on when the news of
 * the change arrives, as it does on every other screen.
 */
class TicketCard extends Component<Props, { expanded: boolean }> {
  override state = { expanded: deviceSetting(this.props.deviceSettings, "TICKET_COLLAPSE") !== "1" };
  private readonly card = createRef<SwipeCard>();

  /** The whole ticket goes on: it is begun, or done. */
  private readonly updateState = () =>
    this.run(async () => {
      const { ticket } = this.props;
      const { UNIQUE_ID, FILTERED_ITEMS } = ticket;
      if (!FILTERED_ITEMS.some(isTouched)) return startLineItems(UNIQUE_ID, idsOf(FILTERED_ITEMS));
      if (this.asksFirst() && !(await this.ask())) return;
      if (this.waitsForExpo()) return closeTicket(UNIQUE_ID);
      return completeLineItems(UNIQUE_ID, idsOf(FILTERED_ITEMS));
    });

  /** The whole ticket goes back. */
  private readonly undo = () => {
    const { DATE_COMPLETED, UNIQUE_ID, FILTERED_ITEMS } = this.props.ticket;
    if (DATE_COMPLETED) return this.unComplete(FILTERED_ITEMS);
    return this.run(() => resetLineItems(UNIQUE_ID, idsOf(FILTERED_ITEMS)));
  };

  private readonly unComplete = (lines: LineItem[]) =>
    this.run(async () => {
      const { ticket, refresh } = this.props;
      if (!(await this.ask())) return;
      await reopenLineItems(ticket.UNIQUE_ID, idsOf(lines));
      refresh?.();
    });

  private readonly fulfilItem = (line: LineItem) =>
    this.run(async () => {
      const { UNIQUE_ID, FILTERED_ITEMS } = this.props.ticket;
      const isLast = FILTERED_ITEMS.every((other) => other === line || other.DATE_COMPLETED);
      if (isLast && this.asksFirst() && !(await this.ask())) return;
      return completeLineItems(UNIQUE_ID, [line.ID]);
    });

  private readonly touchLine = (line: LineItem) => {
    const { UNIQUE_ID, DATE_COMPLETED } = this.props.ticket;
    if (!line.DATE_COMPLETED) return this.fulfilItem(line);
    if (DATE_COMPLETED) return this.unComplete([line]);
    return this.run(() => resetLineItems(UNIQUE_ID, [line.ID]));
  };

  private readonly view = () => this.run(() => markViewed(this.props.ticket));

  /** After a failure the ticket stands where it stood, in sight again. */
  private async run(work: () => Promise<unknown>) {
    try {
      await work();
    } catch (failure) {
      logConsole("The kitchen's change failed", failure);
    }
    this.card.current?.close();
  }

  /** Never settles when the question is left unanswered: then nothing happens. */
  private readonly ask = async () => (await this.props.completeRef()?.open(this.props.ticket)) ?? false;

  private asksFirst() {
    return locationSetting(this.props.settings, "CONFIRM_COMPLETE_ORDER") === "0";
  }

  private waitsForExpo() {
    return this.isOn("TICKET_EXPO_SCREEN") && !this.props.ticket.DATE_CLOSED;
  }

  private isOn(key: Parameters<typeof deviceSetting>[1]) {
    return deviceSetting(this.props.deviceSettings, key) === "1";
  }

  override render() {
    const { ticket, started, settings, groups, landscape, deviceSettings } = this.props;
    const { FILTERED_ITEMS, DATE_COMPLETED, DATE_VIEWED, TICKET_TYPE_TYPE } = ticket;
    const isDone = DATE_COMPLETED || (FILTERED_ITEMS.every((line) => line.DATE_COMPLETED) && !this.waitsForExpo());
    const next = FILTERED_ITEMS.some(isTouched) ? "Close Ticket" : "Start Ticket";
    const forward = isDone ? undefined : { label: next, run: this.updateState };
    const back = started ? { label: "Reset Ticket", run: this.undo } : undefined;
    const canSwipe = deviceSetting(deviceSettings, "TICKET_SCREEN_SWIPE") !== "0";
    const standsOut =
      locationSetting(settings, "VIEW_TICKET_HIGHLIGHT") === "1" && TICKET_TYPE_TYPE === "MOBILE" && !DATE_VIEWED;
    return (
      <SwipeCard ref={this.card} toRight={canSwipe ? forward : undefined} toLeft={canSwipe ? back : undefined}>
        <ShadowBox alt={standsOut} light style={[styles.card, standsOut && styles.standsOut]}>
          {this.renderHeader()}
          {this.state.expanded ? (
            this.renderLines()
          ) : (
            <KitchenText style={styles.count}>{`${FILTERED_ITEMS.length} items, expand to view.`}</KitchenText>
          )}
          <Note label="Patron Notes:" text={ticket.NOTES} />
          <Note internal label="Internal Notes:" text={ticket.INTERNAL_NOTES} />
          {ticket.PROMPT_RESPONSES?.map(({ Prompts, Prompt_Responses }) => (
            <Note key={Prompt_Responses.ID} label={`${Prompts.SHORT_NAME}:`} text={Prompt_Responses.RESPONSE} />
          ))}
          <View style={styles.footer}>
            <Arrow icon="arrow-left" color={COLORS.TICKET_BACK} action={back} label="Reset Ticket" />
            <TicketBadges ticket={ticket} groups={groups} landscape={landscape} />
            <Arrow icon="arrow-right" color={COLORS.ACCENT} action={forward} label={next} />
          </View>
        </ShadowBox>
      </SwipeCard>
    );
  }

  private renderHeader() {
    const { ticket, settings, deviceSettings } = this.props;
    const { expanded } = this.state;
    const hasTimer = this.isOn("TICKET_TIMER");
    const number = deviceSetting(deviceSettings, "HIDE_TICKET_NUMBERS") === "0" && `#${ticket.TICKET_NUMBER}`;
    const drive = ticket.DELIVERY?.DRIVE;
    const due = drive ? drive.DATE_PICKUP_ESTIMATED : ticket.DATE_SCHEDULED;
    const name = withoutControls(ticket.NAME ?? "");
    return (
      <View style={styles.header}>
        <Touchable
          still
          disabled={locationSetting(settings, "VIEW_TICKET_HIGHLIGHT") !== "1"}
          onPress={this.view}
          style={styles.title}
        >
          <View style={styles.names}>
            <KitchenText numberOfLines={1} style={styles.name}>
              {[number, !hasTimer && name].filter(Boolean).join(" ")}
            </KitchenText>
            {hasTimer && (
              <KitchenText numberOfLines={1} style={styles.name}>
                {name}
              </KitchenText>
            )}
            {ticket.EMPLOYEE_NAME ? (
              <KitchenText numberOfLines={1} style={styles.cashier}>{`Cashier: ${ticket.EMPLOYEE_NAME}`}</KitchenText>
            ) : null}
          </View>
          {ticket.DATE_SCHEDULED ? <Icon name="calendar-alt" size={24} color={COLORS.SCHEDULE_RED} /> : null}
          <View style={styles.times}>
            {hasTimer && <TicketTimer ticket={ticket} deviceSettings={deviceSettings} />}
            <KitchenText style={due ? styles.due : styles.time}>
              {/* Where it takes two lines, the time has one of its own. */}
              {drive && "Pickup Time\u00A0- "}
              {dayjs(due ?? ticket.DATE_SENT).format("h:mm\u00A0A")}
            </KitchenText>
          </View>
        </Touchable>
        <Icon
          name={expanded ? "chevron-down" : "chevron-right"}
          label={expanded ? "Collapse" : "Expand"}
          size={20}
          width={56}
          color={COLORS.KDS_DARK_GRAY}
          onTouch={() => this.setState({ expanded: !expanded })}
        />
      </View>
    );
  }

  private renderLines() {
    const { ticket, deviceSettings } = this.props;
    const { FILTERED_ITEMS, DATE_SENT, TICKET_TYPE_TYPE } = ticket;
    const isToDo = FILTERED_ITEMS.some((line) => !line.DATE_COMPLETED);
    return FILTERED_ITEMS.map((line, at) => (
      <TicketLine
        key={line.ID}
        line={line}
        position={`${at + 1}/${FILTERED_ITEMS.length}`}
        isPast={isToDo && Boolean(line.DATE_COMPLETED)}
        isNew={Boolean(DATE_SENT) && TICKET_TYPE_TYPE !== "TABLE" && (line.DATE_CREATED ?? 0) > DATE_SENT!}
        deviceSettings={deviceSettings}
        onPress={() => this.touchLine(line)}
      />
    ));
  }
}

interface NoteProps {
  label: string;
  text: string | null | undefined;
  internal?: boolean;
}

const Note = ({ label, text, internal }: NoteProps) =>
  text ? (
    <KitchenText style={styles.note}>
      <KitchenText style={internal ? styles.internalLabel : styles.noteLabel}>{label}</KitchenText>{" "}
      {withoutControls(text)}
    </KitchenText>
  ) : null;

interface ArrowProps {
  icon: string;
  color: string;
  /** Without one the arrow is grey, and does nothing. */
  action: { label: string; run: () => void } | undefined;
  label: string;
}

const Arrow = ({ icon, color, action, label }: ArrowProps) => (
  <Touchable aria-label={action?.label ?? label} disabled={!action} onPress={action?.run} style={styles.arrow}>
    <Icon name={icon} size={40} color={action ? color : COLORS.BUTTON_DISABLED} />
  </Touchable>
);

const idsOf = (lines: LineItem[]) => lines.map(({ ID }) => ID);

const styles = StyleSheet.create({
  card: { marginTop: 0, overflow: "hidden" },
  // The shadow as one sees it from across the kitchen.
  standsOut: { boxShadow: "0 0 0 4px rgba(255, 128, 0, 0.75)", elevation: 12 },
  header: { flexDirection: "row", backgroundColor: "#E9E9E9" },
  title: {
    flex: 1,
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.M,
    paddingVertical: SPACE.S,
    paddingLeft: SPACE.L,
  },
  names: { flex: 1 },
  name: { fontSize: 28, color: COLORS.ACCENT },
  cashier: { fontSize: 18, fontWeight: "500", color: COLORS.KDS_DARK_GRAY },
  times: { maxWidth: "50%" },
  time: { fontSize: 22, textAlign: "right" },
  due: { fontSize: 22, textAlign: "right", color: COLORS.SCHEDULE_RED },
  count: { padding: SPACE.L, fontSize: 22, fontWeight: "500" },
  note: { paddingHorizontal: SPACE.L, paddingBottom: SPACE.S, fontWeight: "500" },
  noteLabel: { color: COLORS.SCHEDULE_RED },
  internalLabel: { color: COLORS.ORANGE },
  footer: { flexDirection: "row", alignItems: "center", borderTopWidth: 1, borderColor: COLORS.BORDER },
  arrow: { width: 88, height: 64, alignItems: "center", justifyContent: "center" },
});

export default setupReduxConnection(pick)(TicketCard);

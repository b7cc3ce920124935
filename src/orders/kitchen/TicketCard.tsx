import { createRef } from "react";
import { StyleSheet, View } from "react-native";
import { closeTicket, completeLineItems, reopenLineItems, resetLineItems, startLineItems } from "@/backoffice/kitchen";
import { deviceSetting } from "@/records/settings";
import type { LineItem } from "@/records/tickets";
import { isTouched } from "@/store/kitchenTickets";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { showAlert } from "@/ui/dialogs/alerts";
import { NOT_REACHED } from "@/ui/dialogs/Submission";
import { ShadowBox } from "@/ui/layout/ShadowBox";
import { Shifting } from "@/ui/lists/Shifting";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { CardNotes, CardTitle } from "./CardTexts";
import { GLOW, idsOf, KitchenCard, type KitchenCardProps } from "./KitchenCard";
import { KitchenText } from "./KitchenText";
import { SwipeCard } from "./SwipeCard";
import { TicketBadges } from "./TicketBadges";
import { TicketLine } from "./TicketLine";

const pick = ({ shop, delivery, layout }: RootState) => ({
  settings: shop.settings,
  deviceSettings: shop.deviceSettings,
  groups: delivery.groups,
  landscape: layout.landscape,
});

interface Props extends KitchenCardProps, WithActions {
  /** Somebody works on it, or it is done. */
  started: boolean;
  /** Called once the ticket is taken back to work. */
  refresh?: () => void;
}

/** One ticket of the kitchen's two columns. Swipes and arrows move the whole of it on, or back. */
class TicketCard extends KitchenCard<Props, { expanded: boolean }> {
  override state = { expanded: deviceSetting(this.props.deviceSettings, "TICKET_COLLAPSE") !== "1" };
  private readonly card = createRef<SwipeCard>();

  /** The whole ticket goes on: it is begun, or done. */
  private readonly updateState = () =>
    this.run(async () => {
      const { ticket } = this.props;
      const { UNIQUE_ID, FILTERED_ITEMS } = ticket;
      if (!this.isBegun()) return startLineItems(UNIQUE_ID, idsOf(FILTERED_ITEMS));
      const isExpo = this.waitsForExpo();
      if (!(await this.mayEnd())) return;
      return isExpo ? closeTicket(UNIQUE_ID) : completeLineItems(UNIQUE_ID, idsOf(FILTERED_ITEMS));
    });

  /** On the expo screen others may have begun it, with lines that it doesn't show. */
  private isBegun() {
    return this.props.started || this.props.ticket.FILTERED_ITEMS.some(isTouched);
  }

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
      await reopenLineItems(ticket.UNIQUE_ID, idsOf(lines)).catch(() => showAlert("Not Un-Completed", NOT_REACHED));
      refresh?.();
    });

  private readonly touchLine = (line: LineItem) => {
    if (!line.DATE_COMPLETED) return this.fulfillItem(line);
    return this.props.ticket.DATE_COMPLETED ? this.unComplete([line]) : this.resetItem(line);
  };

  /** Whatever came of it, the ticket is in sight again. */
  protected override async run(work: () => Promise<unknown>) {
    await super.run(work);
    this.card.current?.close();
  }

  override render() {
    const { ticket, started, groups, landscape, deviceSettings } = this.props;
    const { FILTERED_ITEMS, DATE_COMPLETED } = ticket;
    const isDone = DATE_COMPLETED || (FILTERED_ITEMS.every((line) => line.DATE_COMPLETED) && !this.waitsForExpo());
    const next = this.isBegun() ? "Close Ticket" : "Start Ticket";
    const unmade = this.tellUnmade();
    const forward = isDone ? undefined : { label: next, run: this.updateState };
    const back = started ? { label: "Reset Ticket", run: this.undo } : undefined;
    const canSwipe = deviceSetting(deviceSettings, "TICKET_SCREEN_SWIPE") !== "0";
    const standsOut = this.standsOut();
    return (
      <SwipeCard ref={this.card} toRight={canSwipe ? forward : undefined} toLeft={canSwipe ? back : undefined}>
        <ShadowBox alt={standsOut} light style={[styles.card, standsOut && styles.standsOut]}>
          {this.renderHeader()}
          {this.state.expanded ? (
            this.renderLines()
          ) : (
            <KitchenText style={styles.count}>{`${FILTERED_ITEMS.length} items, expand to view.`}</KitchenText>
          )}
          <CardNotes ticket={ticket} />
          <View style={styles.footer}>
            <Arrow icon="arrow-left" color={COLORS.TICKET_BACK} action={back} label="Reset Ticket" />
            <TicketBadges ticket={ticket} groups={groups} landscape={landscape} />
            <Arrow icon="arrow-right" color={COLORS.ACCENT} action={forward} label={next} />
          </View>
        </ShadowBox>
        {unmade && (
          <View style={styles.closed}>
            <KitchenText style={styles.closedText}>{`Closed. ${unmade}`}</KitchenText>
          </View>
        )}
      </SwipeCard>
    );
  }

  private renderHeader() {
    const { ticket, deviceSettings } = this.props;
    const { expanded } = this.state;
    return (
      <View style={styles.header}>
        <Touchable still onPress={this.open} style={styles.title}>
          <CardTitle ticket={ticket} deviceSettings={deviceSettings} />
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
    const { FILTERED_ITEMS } = ticket;
    const isToDo = FILTERED_ITEMS.some((line) => !line.DATE_COMPLETED);
    return (
      <Shifting>
        {FILTERED_ITEMS.map((line, at) => (
          <TicketLine
            key={line.ID}
            line={line}
            position={`${at + 1}/${FILTERED_ITEMS.length}`}
            isPast={isToDo && Boolean(line.DATE_COMPLETED)}
            isNew={this.isNew(line)}
            deviceSettings={deviceSettings}
            onPress={() => this.touchLine(line)}
          />
        ))}
      </Shifting>
    );
  }
}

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

const styles = StyleSheet.create({
  card: { marginTop: 0, overflow: "hidden" },
  standsOut: GLOW,
  header: { flexDirection: "row", backgroundColor: COLORS.CARD_HEADER },
  title: {
    flex: 1,
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.M,
    paddingVertical: SPACE.S,
    paddingLeft: SPACE.L,
  },
  // Over the card's upper edge: it comes with a tap, and moves nothing under the finger.
  closed: {
    position: "absolute",
    top: -SPACE.M,
    alignSelf: "center",
    paddingHorizontal: SPACE.M,
    borderRadius: RADIUS,
    backgroundColor: COLORS.ORANGE,
    pointerEvents: "none",
  },
  closedText: { fontSize: 18, color: WHITE },
  count: { padding: SPACE.L, fontSize: 22, fontWeight: "500" },
  footer: { flexDirection: "row", alignItems: "center", borderTopWidth: 1, borderColor: COLORS.BORDER },
  arrow: { width: 88, height: 64, alignItems: "center", justifyContent: "center" },
});

export default setupReduxConnection(pick)(TicketCard);

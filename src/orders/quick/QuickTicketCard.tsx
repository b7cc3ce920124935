import { ScrollView, StyleSheet, View } from "react-native";
import { claimLineItems, closeTicket, completeLineItems } from "@/backoffice/kitchen";
import { device } from "@/platform/device";
import type { Device } from "@/records/shop";
import type { LineItem } from "@/records/tickets";
import type { KitchenTicket } from "@/store/kitchenTickets";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, WHITE } from "@/ui/colors";
import { Shifting } from "@/ui/lists/Shifting";
import { RADIUS, SPACE } from "@/ui/sizes";
import { CardNotes, CardTitle } from "../kitchen/CardTexts";
import { GLOW, idsOf, KitchenCard, type KitchenCardProps } from "../kitchen/KitchenCard";
import { KitchenText } from "../kitchen/KitchenText";
import { TicketBadges } from "../kitchen/TicketBadges";
import { MoreItems } from "./MoreItems";
import { QuickTicketItem } from "./QuickTicketItem";
import { VerticalSwipe } from "./VerticalSwipe";

interface Props extends KitchenCardProps {
  /** The location's: each station has its colour. */
  devices: Device[];
  /** One of a row, not of a grid. */
  long: boolean;
  /** Sees the request through, also when the card is gone meanwhile. Resolves with whether it has worked. */
  onComplete: (ticket: KitchenTicket, request: Promise<unknown>) => Promise<boolean>;
}

/** One ticket of the quick screen. It fills the place that it is given; its footer completes it. */
export class QuickTicketCard extends KitchenCard<Props> {
  private readonly completeAllItems = async () => {
    const { ticket, onComplete } = this.props;
    const isExpo = this.waitsForExpo();
    const open = idsOf(ticket.FILTERED_ITEMS.filter((line) => !line.DATE_COMPLETED));
    if (!(await this.mayEnd())) return false;
    return onComplete(ticket, isExpo ? closeTicket(ticket.UNIQUE_ID) : completeLineItems(ticket.UNIQUE_ID, open));
  };

  /** Also those that this screen doesn't show. */
  private readonly claimAllItems = () => {
    const { ticket } = this.props;
    this.run(() => claimLineItems(ticket, idsOf(ticket.savedItems ?? ticket.ITEMS)));
  };

  private readonly claimItem = ({ ID }: LineItem) => this.run(() => claimLineItems(this.props.ticket, [ID]));

  private readonly touchItem = (line: LineItem) =>
    line.DATE_COMPLETED ? this.resetItem(line) : this.fulfillItem(line);

  override render() {
    const card = this.renderCard();
    const isSwiped = this.props.long && device.os === "ios";
    return isSwiped ? <VerticalSwipe onRemove={this.completeAllItems}>{card}</VerticalSwipe> : card;
  }

  private renderCard() {
    const { ticket, deviceSettings, devices, groups, landscape } = this.props;
    const { FILTERED_ITEMS, NOTES, INTERNAL_NOTES, PROMPT_RESPONSES } = ticket;
    const isExpo = this.waitsForExpo();
    const unmade = this.tellUnmade();
    return (
      <View
        role="group"
        aria-label={`Ticket ${ticket.TICKET_NUMBER}`}
        style={[styles.card, this.standsOut() && styles.standsOut]}
      >
        <Touchable onPress={this.open} onLongPress={this.claimAllItems} style={styles.header}>
          <CardTitle small ticket={ticket} deviceSettings={deviceSettings} />
        </Touchable>
        <MoreItems>
          <Shifting>
            {FILTERED_ITEMS.map((line, at) => (
              <QuickTicketItem
                key={line.ID}
                item={line}
                position={`${at + 1}/${FILTERED_ITEMS.length}`}
                isNew={this.isNew(line)}
                color={devices.find(({ ID }) => ID === line.PREP_DEVICE_ID)?.SETTINGS?.DEVICE_COLOR?._VALUE}
                deviceSettings={deviceSettings}
                onPress={this.touchItem}
                onClaim={this.claimItem}
              />
            ))}
          </Shifting>
        </MoreItems>
        {NOTES || INTERNAL_NOTES || PROMPT_RESPONSES?.length ? (
          <ScrollView nestedScrollEnabled style={styles.notes}>
            <CardNotes small ticket={ticket} />
          </ScrollView>
        ) : null}
        <Touchable
          aria-label={isExpo ? "Complete Expo" : "Complete Ticket"}
          onPress={this.completeAllItems}
          style={styles.footer}
        >
          {isExpo && <KitchenText style={styles.expo}>Complete Expo</KitchenText>}
          {unmade && <KitchenText style={styles.closed}>{`Closed. ${unmade}`}</KitchenText>}
          <View style={styles.chips}>
            <TicketBadges ticket={ticket} groups={groups} landscape={landscape} />
          </View>
        </Touchable>
      </View>
    );
  }
}

const bar = { paddingVertical: 6, textAlign: "center", color: WHITE } as const;

const styles = StyleSheet.create({
  card: { flex: 1, overflow: "hidden", borderRadius: RADIUS, backgroundColor: WHITE },
  standsOut: GLOW,
  header: {
    minHeight: 52,
    flexDirection: "row",
    alignItems: "center",
    gap: SPACE.S,
    paddingVertical: 6,
    paddingHorizontal: SPACE.M,
    backgroundColor: COLORS.CARD_HEADER,
  },
  // A long note must leave room for the lines.
  notes: { maxHeight: "30%", flexGrow: 0, borderTopWidth: 1, borderColor: COLORS.BORDER },
  footer: { borderTopWidth: 1, borderColor: COLORS.BORDER },
  expo: { ...bar, fontSize: 18, backgroundColor: COLORS.ACCENT },
  closed: { ...bar, fontSize: 15, backgroundColor: COLORS.ORANGE },
  chips: { flexDirection: "row" },
});

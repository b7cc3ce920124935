import { Component, createRef, memo, useCallback } from "react";
import { ScrollView, StyleSheet, useWindowDimensions, View } from "react-native";
import type { Doubt } from "@/backoffice/sendOnce";
import type { LineItem, TicketRecord } from "@/records/tickets";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { COLORS } from "@/ui/colors";
import { FullModal } from "@/ui/dialogs/FullModal";
import { Submission } from "@/ui/dialogs/Submission";
import { Unsaved } from "@/ui/dialogs/Unsaved";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { isEqual } from "@/values/isEqual";
import { toDollars } from "@/values/money";
import { explainFailure } from "../explainFailure";
import { countGroups, followLines, type Groups, moveLine } from "./groups";
import { SplitTicket } from "./SplitTicket";
import { WideEditableCounter } from "./WideEditableCounter";

interface Props extends WithActions {
  /** As it is now. */
  ticket: TicketRecord;
  /** After a split. */
  onClose: () => void;
}

interface State {
  groups: Groups;
  /** What was sent stays in view, although the events of the split take lines off the ticket. */
  sent: TicketRecord | null;
}

/** Divides a saved ticket: each card becomes a ticket, of the lines that are tapped in it. */
class SplitTicketModal extends Component<Props, State> {
  private readonly modal = createRef<FullModal>();
  private readonly splitting = new Submission();
  private doubt: Doubt<TicketRecord> = {};

  override state: State = { groups: [[]], sent: null };

  open = () => {
    this.doubt = {};
    this.setState({ groups: [[]], sent: null });
    this.modal.current?.open();
  };

  private get ticket(): TicketRecord {
    return this.state.sent ?? this.props.ticket;
  }

  private get groups(): Groups {
    return followLines(this.state.groups, this.ticket.ITEMS);
  }

  private readonly count = (wanted: string) => this.setState({ groups: countGroups(this.groups, wanted) });
  private readonly move = ({ ID }: LineItem, to: number) => this.setState({ groups: moveLine(this.groups, ID, to) });

  private readonly split = async () => {
    const { ticket, groups } = this;
    this.setState({ groups, sent: ticket });
    const { actions, onClose } = this.props;
    const isSplit = await this.splitting.run({
      send: () => actions.splitTicket(ticket.UNIQUE_ID, groups, this.doubt),
      done: (first) => {
        if (!this.modal.current?.isOpen()) return; // the cashier goes on with another sale
        actions.chooseSavedTicket(first);
        this.modal.current.close();
        onClose();
      },
      failed: explainFailure("Ticket Not Split"),
    });
    if (!isSplit) this.setState({ sent: null });
  };

  override render() {
    return (
      <FullModal ref={this.modal} title="Split Ticket" buttonText="Split" onPress={this.split}>
        {() => this.renderGroups()}
      </FullModal>
    );
  }

  private renderGroups() {
    const { ticket, groups } = this;
    return (
      <>
        <Unsaved when={groups.filter((ids) => ids.length > 0).length > 1} />
        <WideEditableCounter icon="user" label="Tickets" value={groups.length} onChange={this.count} />
        <ScrollView style={styles.area} contentContainerStyle={styles.cards}>
          {groups.map((ids, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a group is its place
            <GroupCard key={place} ticket={ticket} ids={ids} place={place} onMove={this.move} />
          ))}
        </ScrollView>
      </>
    );
  }
}

interface CardProps {
  ticket: TicketRecord;
  ids: number[];
  place: number;
  onMove: (line: LineItem, to: number) => void;
}

/** A moved line changes two cards, however many there are. */
const GroupCard = memo(Card, (before, now) => before.ticket === now.ticket && isEqual(before.ids, now.ids));

function Card({ ticket, ids, place, onMove }: CardProps) {
  const take = useCallback((line: LineItem) => onMove(line, place), [onMove, place]);
  const maxHeight = Math.max(300, useWindowDimensions().height - ABOVE_CARDS);
  const lines = ticket.ITEMS.filter(({ ID }) => ids.includes(ID));
  const sum = (label: string, field: "AMOUNT" | "TOTAL") => (
    <View style={styles.sum}>
      <TaveText style={styles.sumText}>{label}</TaveText>
      <TaveText style={styles.sumText}>
        {toDollars(
          lines.reduce((total, line) => total + line[field], 0),
          true,
        )}
      </TaveText>
    </View>
  );
  return (
    <View style={styles.place}>
      <SplitTicket title={`Ticket ${place + 1}`} ticket={ticket} split={ids} updateItem={take} style={{ maxHeight }}>
        <View style={styles.sums}>
          {sum("Subtotal", "AMOUNT")}
          {sum("Total", "TOTAL")}
        </View>
      </SplitTicket>
    </View>
  );
}

/** A row of cards fits into the window with its sums, and leaves a glimpse of the next row. */
const ABOVE_CARDS = 300;

const styles = StyleSheet.create({
  area: { marginTop: SPACE.S },
  cards: { flexDirection: "row", flexWrap: "wrap", paddingHorizontal: 40, paddingBottom: SPACE.L },
  place: { width: "33.333%", padding: SPACE.S },
  sums: { paddingVertical: SPACE.S, paddingHorizontal: SPACE.L, borderTopWidth: 1, borderColor: COLORS.BORDER },
  sum: { flexDirection: "row", justifyContent: "space-between" },
  sumText: { fontSize: 18, lineHeight: 26 },
});

export default setupReduxConnection(() => ({}))(SplitTicketModal);

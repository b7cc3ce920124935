/*
 * Lays out a list of tickets beside the view of the chosen one, or above it in a narrow window. It
 * keeps no state: the host holds the choice, hears of presses through onChoose and passes the
 * matching view as children. The host also decides through toRow how a ticket reads, while the
 * total is taken from the ticket itself.
 */
import type { ReactNode } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import type { Time } from "@/records/common";
import type { TicketRecord } from "@/records/tickets";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS, textOn, WHITE } from "@/ui/colors";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { Sides } from "@/ui/layout/Sides";
import { useIsNarrow } from "@/ui/layout/windowShape";
import { Shifting } from "@/ui/lists/Shifting";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { toDollars } from "@/values/money";

/** How a list writes one ticket. */
export interface TicketRow {
  title: string;
  time: Time | null;
  /**
   * The colour fills the tag, and textOn picks the colour of its letters to go with it.
   */
  tag: { label: string; color: string };
}

interface Props {
  tickets: TicketRecord[];
  /**
   * Runs for each ticket on every draw, so it should be quick and change nothing.
   */
  toRow: (ticket: TicketRecord) => TicketRow;
  /**
   * Has to be the very object that is in tickets, as rows are compared by identity. A copy with
   * the same ID would still show its view, but no row would be marked.
   */
  chosen: TicketRecord | undefined;
  onChoose: (ticket: TicketRecord) => void;
  /** Said while there is none. */
  empty: string;
  /** The view of the one that is chosen. */
  children: ReactNode;
}

/** For a sheet: a short list of open tickets, and the one that is chosen beside it. */
export function TicketBrowser({ tickets, toRow, chosen, onChoose, empty, children }: Props) {
  const isNarrow = useIsNarrow();
  // Comes before the layout, so without tickets the children aren't drawn either, even if one is
  // still chosen.
  if (tickets.length === 0) return <TaveText style={styles.nothing}>{empty}</TaveText>;
  // The pane at the end is keyed by the chosen ID: another ticket gets a new scroll view that
  // starts at its top, while a newer record of the same one keeps its place.
  return (
    <Sides>
      <ScrollView style={[styles.list, isNarrow ? styles.above : styles.beside]}>
        <Shifting>
          {tickets.map((ticket) => {
            const { title, time, tag } = toRow(ticket);
            const isChosen = ticket === chosen;
            const color = isChosen && styles.white;
            return (
              <Touchable
                key={ticket.ID}
                aria-selected={isChosen}
                onPress={() => onChoose(ticket)}
                style={[styles.ticket, isChosen && styles.chosen]}
              >
                <View style={styles.row}>
                  <TaveText style={[styles.name, color]}>{title}</TaveText>
                  <TaveText
                    style={[styles.total, color]}
                  >{`$${toDollars(ticket.PAYMENT_INTENT?.TOTAL ?? 0)}`}</TaveText>
                </View>
                <View style={styles.row}>
                  <TaveText style={[styles.time, color]}>{dayjs(time).format("h:mma - MM/DD/YY")}</TaveText>
                  <TaveText style={[styles.tag, { backgroundColor: tag.color, color: textOn(tag.color) }]}>
                    {tag.label}
                  </TaveText>
                </View>
              </Touchable>
            );
          })}
        </Shifting>
      </ScrollView>
      <KeyboardScrollView key={chosen?.ID} style={styles.pane} contentContainerStyle={styles.content}>
        {chosen ? children : <TaveText style={styles.nothing}>Select an order to see it here.</TaveText>}
      </KeyboardScrollView>
    </Sides>
  );
}

/**
 * The list has a set share, 350 wide when beside or at most 40% of the height when above, and the
 * pane takes the rest. Each list scrolls on its own.
 */
const styles = StyleSheet.create({
  list: { flexGrow: 0, flexShrink: 0, borderColor: COLORS.BORDER },
  beside: { width: 350, borderRightWidth: 1 },
  above: { maxHeight: "40%", borderBottomWidth: 1 },
  pane: { flex: 1 },
  content: { padding: SPACE.XXL, paddingBottom: 84 },
  ticket: { gap: SPACE.S, padding: 20, borderBottomWidth: 1, borderColor: COLORS.BORDER },
  chosen: { backgroundColor: COLORS.ACCENT },
  row: { flexDirection: "row", alignItems: "center", gap: SPACE.M },
  name: { flex: 1, minWidth: 0, fontSize: 20 },
  total: { fontSize: 18 },
  time: { flex: 1, fontSize: 16, fontWeight: "500" },
  white: { color: WHITE },
  tag: {
    width: 84,
    paddingVertical: SPACE.XS,
    overflow: "hidden",
    borderRadius: RADIUS,
    fontSize: 12,
    textAlign: "center",
  },
  nothing: { paddingVertical: 64, textAlign: "center", fontWeight: "500", color: COLORS.TEXT_DARK_GRAY },
});

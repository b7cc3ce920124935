import { createRef, PureComponent } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import type { TicketRecord } from "@/records/tickets";
import { COLORS } from "@/ui/colors";
import { FullModal } from "@/ui/dialogs/FullModal";
import { SheetColumn } from "@/ui/dialogs/SheetColumn";
import { RADIUS, SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { toDollars } from "@/values/money";
import { scheduledDay } from "./scheduledDay";

/** The orders for later, the next one first. */
export class ScheduledTicketsModal extends PureComponent<{ tickets: TicketRecord[] }> {
  private readonly sheet = createRef<FullModal>();

  open = () => this.sheet.current?.open();

  override render() {
    const tickets = [...this.props.tickets].sort((a, b) => (a.DATE_SCHEDULED ?? 0) - (b.DATE_SCHEDULED ?? 0));
    return (
      <FullModal ref={this.sheet} title="Scheduled Orders" coloredHeader hideButton>
        <ScrollView>
          <SheetColumn py={SPACE.M}>
            {tickets.map((ticket) => (
              <ScheduledTicket key={ticket.ID} ticket={ticket} />
            ))}
            {tickets.length === 0 && <TaveText style={styles.nothing}>No orders are scheduled for later.</TaveText>}
          </SheetColumn>
        </ScrollView>
      </FullModal>
    );
  }
}

function ScheduledTicket({ ticket }: { ticket: TicketRecord }) {
  const { NAME, TYPE, TICKET_NUMBER, PAYMENT_INTENT, DATE_SCHEDULED, DATE_SENT } = ticket;
  const day = scheduledDay(DATE_SCHEDULED ?? 0, Date.now());
  return (
    <View style={styles.ticket}>
      <View style={styles.row}>
        <TaveText style={styles.name}>{`${NAME} ${TYPE === "INVOICE" ? "Invoice" : ""} #${TICKET_NUMBER}`}</TaveText>
        <TaveText style={styles.total}>{`$${toDollars(PAYMENT_INTENT.TOTAL)}`}</TaveText>
      </View>
      <View style={styles.row}>
        <TaveText style={styles.time}>{dayjs(DATE_SCHEDULED ?? DATE_SENT).format("h:mma - MM/DD/YY")}</TaveText>
        <TaveText style={[styles.day, { backgroundColor: day.color }]}>{day.label}</TaveText>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  ticket: { gap: SPACE.S, paddingVertical: SPACE.L, borderBottomWidth: 1, borderColor: COLORS.BORDER },
  row: { flexDirection: "row", alignItems: "center", gap: SPACE.M },
  name: { flex: 1 },
  total: { fontSize: 18 },
  time: { flex: 1, fontSize: 18, fontWeight: "500" },
  day: {
    width: 84,
    paddingVertical: SPACE.XS,
    overflow: "hidden",
    borderRadius: RADIUS,
    fontSize: 12,
    textAlign: "center",
    color: "white",
  },
  nothing: { paddingVertical: 64, textAlign: "center", fontWeight: "500", color: COLORS.TEXT_DARK_GRAY },
});

/*
 * Draws one past ticket as a row: who and when at the left, the amount at the right, with a mark
 * for a card not yet captured and a badge for an invoice. The row is memoized on its two props, so
 * it is drawn again only for another ticket object or colour; a ticket changed in place would keep
 * its old row.
 */
import { memo } from "react";
import { StyleSheet, View } from "react-native";
import { isUncaptured, TAX_STATUSES, type TicketRecord } from "@/records/tickets";
import { COLORS, WHITE } from "@/ui/colors";
import { RADIUS, SPACE } from "@/ui/sizes";
import { Icon } from "@/ui/text/Icon";
import { TaveText } from "@/ui/text/TaveText";
import { dayjs } from "@/values/dates";
import { toDollars } from "@/values/money";
import { withoutControls } from "@/values/text";

/** A past ticket in the list. */
export const TransactionRow = memo(function TransactionRow({ ticket, color }: { ticket: TicketRecord; color: string }) {
  const { TICKET_NUMBER, NAME, TYPE, DATE_CREATED } = ticket;
  const { DATE_PAYED, TOTAL, AMOUNT_TAX, AMOUNT_REFUNDED, TAX_STATUS } = ticket.PAYMENT_INTENT;
  // Only a full refund strikes the name out: 866 of 866 does, 100 of 866 doesn't. Without the
  // check for payment, an unpaid ticket with a total of 0 would count as refunded.
  const isRefunded = Boolean(DATE_PAYED) && AMOUNT_REFUNDED === TOTAL;
  // Once paid, the whole total is shown. Before that, the tax is part of it only while tax is on:
  // a total of 514 with 39 of tax otherwise reads $4.75.
  const amount = DATE_PAYED || TAX_STATUS === TAX_STATUSES.ON ? TOTAL : TOTAL - AMOUNT_TAX;
  return (
    <View style={styles.row}>
      <View style={styles.texts}>
        <TaveText numberOfLines={2} style={[styles.name, { color }, isRefunded && styles.struck]}>
          {`#${TICKET_NUMBER} ${withoutControls(NAME ?? "")}`}
        </TaveText>
        <TaveText style={[styles.time, { color }]}>{dayjs(DATE_CREATED).format("h:mma - MMM Do")}</TaveText>
      </View>
      {isUncaptured(ticket) && (
        <View role="img" aria-label="Not captured">
          <Icon name="exclamation-circle" solid size={20} color={COLORS.SCHEDULE_RED} />
        </View>
      )}
      <View style={styles.money}>
        <TaveText style={[styles.name, { color }]}>{`$${toDollars(amount)}`}</TaveText>
        {TYPE === "INVOICE" && <TaveText style={styles.invoice}>Invoice</TaveText>}
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", gap: SPACE.S },
  texts: { flex: 1, gap: 2 },
  name: { fontSize: 18, lineHeight: 22 },
  struck: { textDecorationLine: "line-through" },
  time: { fontSize: 15, fontWeight: "400" },
  money: { alignItems: "flex-end", gap: 2 },
  invoice: {
    paddingVertical: 2,
    paddingHorizontal: SPACE.S,
    overflow: "hidden",
    borderRadius: RADIUS,
    fontSize: 12,
    color: WHITE,
    backgroundColor: COLORS.RED,
  },
});

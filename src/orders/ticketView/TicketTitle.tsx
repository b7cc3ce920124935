import { StyleSheet, View } from "react-native";
import type { TicketRecord } from "@/records/tickets";
import { COLORS } from "@/ui/colors";
import { TaveText } from "@/ui/text/TaveText";
import { getFormattedPhone } from "@/values/phone";
import { withoutControls } from "@/values/text";
import { SpacedRow } from "./SpacedRow";

/** Whose ticket it is. */
export function TicketTitle({ ticket }: { ticket: TicketRecord }) {
  const { TYPE, TICKET_NUMBER, NAME, PHONE, ACCOUNT_ID } = ticket;
  const known = Boolean(ACCOUNT_ID) && styles.known;
  return (
    <SpacedRow>
      <View style={styles.names}>
        <TaveText numberOfLines={2} style={[styles.title, known]}>
          {`${TYPE === "INVOICE" ? "Invoice " : ""}#${TICKET_NUMBER} ${withoutControls(NAME ?? "")}`}
        </TaveText>
        {PHONE ? <TaveText style={[styles.phone, known]}>{getFormattedPhone(PHONE)}</TaveText> : null}
      </View>
    </SpacedRow>
  );
}

const styles = StyleSheet.create({
  names: { flexShrink: 1 },
  title: { fontSize: 32 },
  phone: { fontSize: 18, fontWeight: "500" },
  known: { color: COLORS.ACCENT },
});

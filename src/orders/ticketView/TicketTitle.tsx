/*
 * Draws the heading of a ticket, which is also the link to the customer's profile where there is
 * one, beside a button for writing to them. Both ways out work alike: the selection goes into the
 * store first, then `wayOut` closes the open sheets and goes to the screen.
 */
import { StyleSheet } from "react-native";
import { useDispatch } from "react-redux";
import type { TicketRecord } from "@/records/tickets";
import { updateSlice } from "@/store/reducer";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { Touchable } from "@/ui/buttons/Touchable";
import { COLORS } from "@/ui/colors";
import { SPACE } from "@/ui/sizes";
import { TaveText } from "@/ui/text/TaveText";
import { getFormattedPhone } from "@/values/phone";
import { withoutControls } from "@/values/text";
import { SpacedRow } from "./SpacedRow";
import { wayOut } from "./wayOut";

/** Whose ticket it is, with the ways to their profile and to a conversation with them. */
export function TicketTitle({ ticket }: { ticket: TicketRecord }) {
  const dispatch = useDispatch();
  const { TYPE, TICKET_NUMBER, NAME, PHONE, ACCOUNT_ID, PATRON } = ticket;
  // The phone comes first, and the name stands in only where there is no phone.
  const search = PHONE || NAME;
  // Without an account, or with nothing to search by, this is null, which makes the link below a
  // plain heading that can't be pressed.
  const patron = ACCOUNT_ID && search ? PATRON : null;
  const openPatron = () => {
    dispatch(updateSlice({ patrons: { search, selected: patron?.ID } }));
    wayOut()({ screen: "Loyalty" });
  };
  // Without a phone there is no conversation to select, so neither the store nor the screen
  // changes.
  const message = () => {
    if (!PHONE) return;
    dispatch(updateSlice({ messaging: { selected: PHONE } }));
    wayOut()({ screen: "Messaging" });
  };
  // False where there is no account, which a style array passes over.
  const known = Boolean(ACCOUNT_ID) && styles.known;
  return (
    <SpacedRow>
      <Touchable role={patron ? "link" : "heading"} disabled={!patron} onPress={openPatron} style={styles.names}>
        <TaveText numberOfLines={3} style={[styles.title, known]}>
          {`${TYPE === "INVOICE" ? "Invoice " : ""}#${TICKET_NUMBER} ${withoutControls(NAME ?? "")}`}
        </TaveText>
        {PHONE ? <TaveText style={[styles.phone, known]}>{getFormattedPhone(PHONE)}</TaveText> : null}
      </Touchable>
      <TaveButton grayed={!PHONE} onPress={message} containerStyle={styles.button} textStyle={styles.buttonText}>
        Message
      </TaveButton>
    </SpacedRow>
  );
}

const styles = StyleSheet.create({
  names: { flexShrink: 1 },
  title: { fontSize: 32 },
  phone: { fontSize: 18, fontWeight: "500" },
  known: { color: COLORS.ACCENT },
  button: { paddingVertical: SPACE.M, paddingHorizontal: SPACE.L },
  buttonText: { fontSize: 18 },
});

/*
 * Shows what one payment brought in and leads on to what hangs on it. A ticket chosen from the
 * list opens in the card's place, and the receipt's modal, held by a ref, opens from the button.
 * Amounts are in cents, and the tip is worked out here from the payment's amount and its total.
 */
import { useRef, useState } from "react";
import { ButtonRow, RowButton, Section } from "@/orders/ticketView/Section";
import type { BillingAccount, BillingPaymentDetail } from "@/records/customers";
import { type Payment, TICKET_PAYMENT_TYPES, type TicketRecord } from "@/records/tickets";
import { CardTitle } from "@/ui/layout/CardTitle";
import { CardTop } from "@/ui/layout/CardTop";
import { ShadowBox } from "@/ui/layout/ShadowBox";
import { DottedRow } from "@/ui/text/DottedRow";
import { toDollars } from "@/values/money";
import { capitalizeFirst } from "@/values/text";
import { TicketPage } from "../cardParts";
import { Tickets } from "./billingLists";
import { BillPaymentReceiptModal, type SendDocumentModal } from "./SendDocumentModal";

interface Props {
  payment: BillingPaymentDetail;
  bill: BillingAccount;
  onBack: () => void;
}

/** One payment on a house account: its tender, its tip, and the tickets that it paid. */
export function BillingPaymentCard({ payment, bill, onBack }: Props) {
  const [ticket, setTicket] = useState<TicketRecord | null>(null);
  const receipt = useRef<SendDocumentModal>(null);
  // The ticket takes the place of the whole card, while the state stays here, so going back
  // returns to the same payment.
  if (ticket) return <TicketPage ticket={ticket} onBack={() => setTicket(null)} />;
  // What was taken less what went to the tickets: 13846 - 13696 leaves 150, a tip of $1.50. Equal
  // amounts leave 0, and then the row is left out.
  const tip = payment.PAYMENT.AMOUNT - payment.TOTAL;
  return (
    <>
      <BillPaymentReceiptModal ref={receipt} bill={bill} payment={payment} />
      <CardTop onBack={onBack} />
      <ShadowBox>
        <CardTitle title={bill.NAME}>{toDollars(payment.PAYMENT.AMOUNT, true)}</CardTitle>
        <DottedRow label={describeTender(payment.PAYMENT)} value={toDollars(payment.TOTAL, true)} />
        {tip !== 0 && <DottedRow label="Tip" value={toDollars(tip, true)} />}
        <ButtonRow>
          <RowButton onPress={() => receipt.current?.open()}>Send Receipt</RowButton>
        </ButtonRow>
      </ShadowBox>
      <Section title="Tickets Paid">
        <Tickets entries={payment.TICKETS} onView={setTicket} />
      </Section>
    </>
  );
}

function describeTender({ TYPE, CARD, CONTENT }: Payment): string {
  const card = CARD ? ` - ${capitalizeFirst(CARD.BRAND)} ${CARD.LAST_FOUR ?? ""}` : "";
  // A TYPE that has no label is shown as it is. Only a check adds its CONTENT: "77" ends the text
  // with " - #77".
  return `${TICKET_PAYMENT_TYPES[TYPE] ?? TYPE}${card}${TYPE === "CHECK" ? ` - #${CONTENT ?? ""}` : ""}`;
}

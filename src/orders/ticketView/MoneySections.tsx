import { Fragment } from "react";
import { StyleSheet, Text } from "react-native";
import type { OtherPayment } from "@/records/menu";
import type { Payment, TicketRecord } from "@/records/tickets";
import { COLORS } from "@/ui/colors";
import { dayjs } from "@/values/dates";
import { toDollars } from "@/values/money";
import { ButtonRow, Entry, Nothing, Plain, Remark, RowButton, Section } from "./Section";
import { isToPay, paymentLabel } from "./ticketFacts";

interface Props {
  ticket: TicketRecord;
  landscape: boolean;
  onPayOff: () => void;
}

interface PaymentsProps extends Props {
  otherPayments: OtherPayment[];
  onVoid: () => void;
  onCapture: (payment: Payment) => void;
}

/** The money that came in. */
export function Payments(props: PaymentsProps) {
  const { ticket, landscape, otherPayments, onVoid, onCapture } = props;
  const { PAYMENTS, DATE_VOIDED } = ticket.PAYMENT_INTENT;
  if (!PAYMENTS?.length) {
    return (
      <Section title="Payments" action={payOff(props)}>
        <Nothing>Payment Pending</Nothing>
      </Section>
    );
  }
  const toVoid = { buttonLabel: landscape ? "Void Ticket" : "Void", buttonIcon: "user-alt-slash", onPress: onVoid };
  return (
    <Section title="Payments" action={DATE_VOIDED ? undefined : toVoid}>
      {PAYMENTS.map((payment) => (
        <Fragment key={payment.ID}>
          <Entry label={paymentLabel(payment, otherPayments)}>
            {payment.AMOUNT_REFUNDED > 0 && (
              <>
                <Text style={styles.before}>{toDollars(payment.AMOUNT, true)}</Text>{" "}
              </>
            )}
            {toDollars(payment.AMOUNT - (payment.AMOUNT_REFUNDED ?? 0), true)}
          </Entry>
          {!payment.DATE_CAPTURED && !payment.AMOUNT_REFUNDED && !DATE_VOIDED && (
            <ButtonRow>
              <RowButton onPress={() => onCapture(payment)}>Add Tip & Capture Payment</RowButton>
            </ButtonRow>
          )}
        </Fragment>
      ))}
    </Section>
  );
}

/** The money that went back. */
export function Refunds(props: Props) {
  const { REFUNDS } = props.ticket.PAYMENT_INTENT;
  if (!REFUNDS?.length) {
    return (
      <Section title="Refunds" action={payOff(props)}>
        <Nothing>No Refunds</Nothing>
      </Section>
    );
  }
  return (
    <Section title="Refunds">
      {REFUNDS.map(({ ID, AMOUNT, EMPLOYEE_NAME, DATE_CREATED, NOTES }) => (
        <Fragment key={ID}>
          <Remark
            label={toDollars(AMOUNT, true) + (EMPLOYEE_NAME ? ` by ${EMPLOYEE_NAME}` : "")}
            text={dayjs(DATE_CREATED).format("h:mm a MMM Do, YYYY")}
          />
          <Plain>{NOTES && `Notes: ${NOTES}`}</Plain>
        </Fragment>
      ))}
    </Section>
  );
}

const payOff = ({ ticket, landscape, onPayOff }: Props) =>
  isToPay(ticket)
    ? { buttonLabel: landscape ? "Pay off Ticket" : "Pay off", buttonIcon: "money-bill-wave", onPress: onPayOff }
    : undefined;

const styles = StyleSheet.create({ before: { textDecorationLine: "line-through", color: COLORS.TEXT_DARK_GRAY } });

// The cards of a ticket that only tell. Most of them are there only when they have something to say.

import { StyleSheet } from "react-native";
import { DEVELOPER_ACCOUNT_IDS } from "@/backoffice/config";
import { fetchEvents } from "@/backoffice/orders";
import type { Address } from "@/records/customers";
import type { TicketRecord } from "@/records/tickets";
import { SPACE } from "@/ui/sizes";
import { DottedRow } from "@/ui/text/DottedRow";
import { TaveText } from "@/ui/text/TaveText";
import { ignore } from "@/values/ignore";
import { capitalizeFirst, upperFirst } from "@/values/text";
import { ButtonRow, Plain, Remark, RowButton, Section } from "./Section";
import { TransactionDate } from "./TransactionDate";

interface Props {
  ticket: TicketRecord;
}

export const Notes = ({ ticket: { NOTES, INTERNAL_NOTES } }: Props) =>
  NOTES || INTERNAL_NOTES ? (
    <Section title="Notes">
      {NOTES ? <Remark label="Patron Notes" text={NOTES} /> : null}
      {INTERNAL_NOTES ? <Remark label="Internal Notes" text={INTERNAL_NOTES} /> : null}
    </Section>
  ) : null;

export const Prompts = ({ ticket: { PROMPT_RESPONSES } }: Props) =>
  PROMPT_RESPONSES?.length ? (
    <Section title="Prompts">
      {PROMPT_RESPONSES.map(({ Prompts, Prompt_Responses }) => (
        <Remark key={Prompt_Responses.ID} label={Prompts.FULL_NAME} text={Prompt_Responses.RESPONSE} />
      ))}
    </Section>
  ) : null;

export const DeliveryInfo = ({ ticket: { DELIVERY } }: Props) =>
  DELIVERY ? (
    <Section title="Delivery">
      <TransactionDate label="Delivery Estimate" date={DELIVERY.DATE_ESTIMATE} />
      <AddressLines address={DELIVERY.ADDRESS ?? {}} />
    </Section>
  ) : null;

export const AddressLines = ({ address }: { address: Partial<Address> }) => (
  <>
    <TaveText style={styles.address}>Address</TaveText>
    <Plain>{address.LINE_ONE}</Plain>
    <Plain>{address.LINE_TWO}</Plain>
    <Plain>{`${address.CITY ?? ""}, ${address.STATE ?? ""} ${address.ZIPCODE ?? ""}`}</Plain>
    <Plain>{address.NOTES}</Plain>
  </>
);

/** `word`: what the location calls its points; null where there is no room for it. */
export function LoyaltyInfo({ ticket: { LOYALTY }, word }: Props & { word: string | null }) {
  if (!LOYALTY?.EARNS?.length && !LOYALTY?.REDEEMS?.length) return null;
  const points = word === null ? "" : `${upperFirst(word) || "Points"} `;
  return (
    <Section title="Loyalty Info">
      <Fact label={`${points}Earned`} value={LOYALTY.POINTS_EARNED} />
      <Fact label={`${points}Redeemed`} value={LOYALTY.POINTS_REDEEMED} />
    </Section>
  );
}

/** What support asks for. `account`: who is signed in. */
export function AdvancedInfo({ ticket, landscape, account }: Props & { landscape: boolean; account?: number }) {
  const { ID, UNIQUE_ID, PAYMENT_INTENT, STATUS, DEVICE_NAME, ACCOUNT_ID, DELIVERY } = ticket;
  return (
    <Section title="Advanced Info">
      <Fact label={landscape ? "Tavero Ticket ID" : "Ticket ID"} value={ID} />
      <Fact label={landscape ? "Tavero Payment Intent ID" : "Tavero PID"} value={PAYMENT_INTENT.ID} />
      <Fact label="Status" value={STATUS ? capitalizeFirst(STATUS) : "Unknown"} />
      <Fact label={landscape ? "Tavero Identifier" : "Identifier"} value={UNIQUE_ID.slice(-6)} />
      <Fact label="Device Name" value={DEVICE_NAME} />
      {ACCOUNT_ID ? <Fact label="Account ID" value={ACCOUNT_ID} /> : null}
      {DELIVERY?.DRIVE ? <Fact label="DoorDash Support ID" value={DELIVERY.DRIVE.SUPPORT_ID} /> : null}
      {DEVELOPER_ACCOUNT_IDS.includes(Number(account)) && (
        <ButtonRow>
          {/* The developer reads the reply among the device's requests. */}
          <RowButton alt onPress={() => fetchEvents(ticket).catch(ignore)}>
            Fetch Events
          </RowButton>
        </ButtonRow>
      )}
    </Section>
  );
}

const Fact = ({ label, value }: { label: string; value?: string | number | null }) => (
  <DottedRow marginTop label={label} value={value} textStyle={styles.fact} />
);

const styles = StyleSheet.create({ address: { marginTop: SPACE.M, fontSize: 16 }, fact: { fontSize: 16 } });

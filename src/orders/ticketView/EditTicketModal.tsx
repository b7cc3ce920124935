import type { FormikProps } from "formik";
import { Component, createRef } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { object, string } from "yup";
import { officeTime } from "@/backoffice/officeTime";
import { ZoneMap } from "@/delivery/zones/ZoneMap";
import { MINUTE, type Time } from "@/records/common";
import type { OrderType } from "@/records/menu";
import type { TicketRecord } from "@/records/tickets";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { FullModal } from "@/ui/dialogs/FullModal";
import { HeaderPane } from "@/ui/dialogs/HeaderPane";
import { Submission } from "@/ui/dialogs/Submission";
import { ModalSelector } from "@/ui/fields/ModalSelector";
import { ModalText } from "@/ui/fields/ModalText";
import { OwnChanges } from "@/ui/fields/OwnChanges";
import { TaveForm } from "@/ui/fields/TaveForm";
import { Reveal } from "@/ui/layout/Reveal";
import { ModalDatePicker } from "@/ui/pickers/ModalDatePicker";
import { SPACE } from "@/ui/sizes";
import { isValidPhone, toStoredPhone } from "@/values/phone";
import { compareSequence } from "@/values/sequence";
import { DeliveryFields } from "../address/DeliveryFields";
import { ADDRESS_FIELDS, type DeliveryValues, deliveryValues, toDeliveryOrder } from "../address/deliveryForm";
import type { ShownTicket } from "./shownTicket";

interface Props extends ShownTicket {
  orderTypes: OrderType[];
}

interface Values extends DeliveryValues {
  name: string;
  phone: string;
  date: Time | null;
  type: number | null;
  notes: string;
}

/** Changes who a ticket is for, when it is due and how it leaves. */
export class EditTicketModal extends Component<Props> {
  private readonly modal = createRef<FullModal>();
  private readonly saving = new Submission();
  private form?: FormikProps<Values>;
  private changes!: OwnChanges<Values>;

  open = () => {
    this.saving.abandon();
    this.changes = new OwnChanges(valuesOf(this.props.ticket), ADDRESS_FIELDS);
    this.modal.current?.open();
  };

  private readonly save = async (entered: Values) => {
    const { ticket, actions, onChange } = this.props;
    if (this.isDelivery(entered) && !toDeliveryOrder(entered)) return; // the street says why
    const { changes } = this;
    await this.saving.run({
      send: async () => {
        // No event reaches the ticket of a list or a sheet.
        const now = await actions.fetchCurrentTicket(ticket).catch(() => ticket);
        const values = changes.layOver(valuesOf(now), entered);
        const PHONE = values.phone === valuesOf(now).phone ? now.PHONE : readPhone(values.phone);
        const DELIVERY = this.isDelivery(values) ? (toDeliveryOrder(values) ?? toDeliveryOrder(entered)) : undefined;
        onChange(await actions.editTicket(ticket, { ...fieldsOf(values), PHONE, DELIVERY }));
      },
      done: () => this.modal.current?.close(),
      failed: [`Order #${ticket.TICKET_NUMBER} Not Saved`, "The ticket could not be saved. Please try again."],
    });
  };

  private isDelivery({ type }: Values) {
    const { orderTypes } = this.props;
    return (orderTypes.find(({ ID }) => ID === type) ?? orderTypes[0])?.TYPE === "DELIVERY";
  }

  override render() {
    const { ticket } = this.props;
    return (
      <FullModal ref={this.modal} title="Edit Ticket" coloredHeader onPress={() => this.form?.submitForm()}>
        {() => (
          <HeaderPane>
            {/* Changed elsewhere meanwhile, the ticket leaves what is being typed alone. */}
            <TaveForm values={valuesOf(ticket)} schema={rulesFor(ticket)} onSubmit={this.save}>
              {({ options }) => this.renderFields(options)}
            </TaveForm>
          </HeaderPane>
        )}
      </FullModal>
    );
  }

  private renderFields(options: FormikProps<Values>) {
    this.form = options;
    const { name, latitude, longitude } = options.values;
    const isDelivery = this.isDelivery(options.values);
    const types = this.props.orderTypes
      .filter(({ ENABLED, ARCHIVED, TYPE }) => ENABLED && !ARCHIVED && TYPE !== "MOBILE")
      .sort(compareSequence)
      .map(({ NAME, ID }) => ({ label: NAME, value: ID }));
    return (
      <>
        <ModalText options={options} name="name" label="Order Name" placeholder="June Abara" />
        {options.errors.phone && <Reveal key={options.submitCount} />}
        <ModalText options={options} name="phone" label="Customer Phone" placeholder="Enter Phone (optional)" phone />
        <ModalDatePicker
          options={options}
          name="date"
          label="Order Time"
          placeholder="ASAP"
          time="datetime"
          title="Order Time"
        />
        <ScrollView horizontal keyboardShouldPersistTaps="always" contentContainerStyle={styles.soon}>
          {soon.map(([label, minutes]) => (
            <TaveButton
              key={label}
              alt
              onPress={() => options.setFieldValue("date", officeTime() + minutes * MINUTE)}
              containerStyle={styles.button}
            >
              {label}
            </TaveButton>
          ))}
        </ScrollView>
        <ModalSelector options={options} name="type" label="Order Type" data={types} />
        {isDelivery && <DeliveryFields options={options} />}
        <ModalText options={options} name="notes" label="Notes" placeholder="Order Notes" />
        {isDelivery && (
          <>
            <ModalText
              options={options}
              name="deliveryNotes"
              label="Delivery Notes"
              placeholder="Delivery Notes"
              hideHeader
            />
            <View style={styles.map}>
              <ZoneMap pin={latitude === null ? null : { LATITUDE: latitude, LONGITUDE: longitude }} name={name} />
            </View>
          </>
        )}
      </>
    );
  }
}

const valuesOf = ({ NAME, PHONE, DATE_SCHEDULED, TICKET_TYPE_ID, NOTES, DELIVERY }: TicketRecord): Values => ({
  name: NAME ?? "",
  phone: PHONE?.slice(1) ?? "",
  date: DATE_SCHEDULED,
  type: TICKET_TYPE_ID,
  notes: NOTES ?? "",
  ...deliveryValues(DELIVERY),
});

const fieldsOf = ({ type, name, notes, date }: Values) => ({
  TICKET_TYPE_ID: type,
  NAME: name,
  NOTES: notes || null,
  DATE_SCHEDULED: date ?? undefined,
});

/** Null for what is no number. */
function readPhone(typed: string): string | null {
  const phone = toStoredPhone(typed);
  return phone.length === 11 && isValidPhone(phone) ? phone : null;
}

/** A number that was given elsewhere may stay as it is. */
const rulesFor = (ticket: TicketRecord) =>
  object({
    phone: string().test(
      "valid",
      "Please enter a valid phone",
      (typed) => !typed?.trim() || typed === valuesOf(ticket).phone || readPhone(typed) !== null,
    ),
  });

const soon = [
  ["+ 15 mins", 15],
  ["+ 20 mins", 20],
  ["+ 30 mins", 30],
  ["+ 45 mins", 45],
  ["+ 1 hour", 60],
] as const;

const styles = StyleSheet.create({
  map: { marginTop: SPACE.XL },
  soon: { flexGrow: 1, gap: SPACE.M, marginTop: SPACE.L },
  button: { flexGrow: 1, paddingHorizontal: SPACE.S },
});

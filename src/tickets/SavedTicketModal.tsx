import { Component, createRef } from "react";
import { StyleSheet } from "react-native";
import type { OrderType } from "@/records/menu";
import { deviceSetting } from "@/records/settings";
import type { TicketRecord } from "@/records/tickets";
import { newTicketID } from "@/store/actions/tickets/soldTickets";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { FullModal } from "@/ui/dialogs/FullModal";
import { focusSoon } from "@/ui/fields/focusSoon";
import { ModalSelector } from "@/ui/fields/ModalSelector";
import { ModalText } from "@/ui/fields/ModalText";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { SPACE } from "@/ui/sizes";
import { compareSequence } from "@/values/sequence";

const pick = ({ menu, shop }: RootState) => ({
  orderTypes: menu.orderTypes,
  defaultType: Number.parseInt(deviceSetting(shop.deviceSettings, "DEFAULT_ORDER_TYPE"), 10),
  focusedField: shop.deviceSettings.SAVE_TICKET_FOCUS_FIELD,
});

type Props = ReturnType<typeof pick> & WithActions;

interface State {
  /** The open ticket that is being changed; null for a new one. */
  ticket: TicketRecord | null;
  name: string;
  type: number | null;
}

/** Keeps an order open at the back office, to be paid later; or changes one that is. */
class SavedTicketModal extends Component<Props, State> {
  private readonly modal = createRef<FullModal>();
  private readonly name = createRef<ModalText>();
  private uniqueID = "";

  override state: State = { ticket: null, name: "", type: null };

  /** Without a ticket it makes one of the cart. */
  open = (ticket: TicketRecord | null = null) => {
    const { orderTypes, defaultType, focusedField } = this.props;
    const first = Number.isNaN(defaultType) ? (offeredOf(orderTypes)[0]?.ID ?? null) : defaultType;
    this.uniqueID = newTicketID();
    this.setState({ ticket, name: ticket?.NAME ?? "", type: ticket ? ticket.TICKET_TYPE_ID : first });
    this.modal.current?.open();
    if (focusedField === "NAME") focusSoon(this.name, 250);
  };

  private readonly submit = async () => {
    const { ticket, name, type } = this.state;
    const { actions } = this.props;
    if (!name.trim()) return this.name.current?.setError(name ? "Please select a name" : "Order name is required");
    try {
      if (ticket) await actions.changeSavedTicket(ticket, { name, type });
      else await actions.createSavedTicket(this.uniqueID, { name, type });
      this.modal.current?.close();
    } catch {
      this.name.current?.setError("The order could not be saved. Please try again.");
    }
  };

  override render() {
    const { ticket } = this.state;
    return (
      <FullModal
        ref={this.modal}
        title={ticket ? "Edit Saved Order" : "New Saved Order"}
        buttonText={ticket ? "Save" : "Create"}
        onPress={this.submit}
      >
        {() => this.renderForm()}
      </FullModal>
    );
  }

  private renderForm() {
    const { name, type } = this.state;
    return (
      <KeyboardScrollView contentContainerStyle={styles.form}>
        <ModalText
          ref={this.name}
          label="Order Name"
          placeholder="Enter Name"
          value={name}
          onChangeText={(text) => {
            this.name.current?.clearError();
            this.setState({ name: text });
          }}
        />
        <ModalSelector
          label="Order Type"
          data={offeredOf(this.props.orderTypes).map(({ ID, NAME }) => ({ label: NAME, value: ID }))}
          value={type}
          onChange={(_value, chosen) => this.setState({ type: chosen.value })}
        />
      </KeyboardScrollView>
    );
  }
}

/** Customers make mobile orders themselves, a delivery needs an address, and a table's order is kept with its table. */
const OTHERS = ["MOBILE", "DRIVE", "DELIVERY", "TABLE"];

const offeredOf = (types: OrderType[]) =>
  types.filter(({ ENABLED, ARCHIVED, TYPE }) => ENABLED && !ARCHIVED && !OTHERS.includes(TYPE)).sort(compareSequence);

const styles = StyleSheet.create({ form: { paddingHorizontal: SPACE.XXL * 1.5, paddingBottom: SPACE.XXL } });

export default setupReduxConnection(pick)(SavedTicketModal);

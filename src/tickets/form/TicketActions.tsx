import { Component, type ComponentRef, createRef } from "react";
import { StyleSheet, View } from "react-native";
import { TicketModal } from "@/orders/ticketView/TicketModal";
import { locationSetting } from "@/records/settings";
import type { TicketRecord } from "@/records/tickets";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { TaveButton } from "@/ui/buttons/TaveButton";
import { SPACE } from "@/ui/sizes";
import { ignore } from "@/values/ignore";
import MergeTicketModal from "../regroup/MergeTicketModal";
import SplitTicketModal from "../regroup/SplitTicketModal";
import AssignTableModal from "../table/AssignTableModal";

const pick = ({ tickets, shop }: RootState) => ({
  tickets: tickets.data,
  hasTables: locationSetting(shop.settings, "TABLE_SERVICE_ENABLED") === "1",
});

interface Props extends ReturnType<typeof pick>, WithActions {
  /** The ticket as it was when its form opened. */
  opened: TicketRecord;
  /** It has been seated, merged or split. */
  onDone: () => void;
}

/** What can be done with a saved ticket as a whole. */
class TicketActions extends Component<Props> {
  private readonly view = createRef<ComponentRef<typeof TicketModal>>();
  private readonly table = createRef<ComponentRef<typeof AssignTableModal>>();
  private readonly merge = createRef<ComponentRef<typeof MergeTicketModal>>();
  private readonly split = createRef<ComponentRef<typeof SplitTicketModal>>();

  /** One that is gone is still shown; whatever would change it refuses. */
  private get ticket(): TicketRecord {
    const { tickets, opened } = this.props;
    return tickets.find(({ UNIQUE_ID }) => UNIQUE_ID === opened.UNIQUE_ID) ?? opened;
  }

  /** What was rung up has to be saved for the receipts that the back office sends and prints from there. */
  private readonly openView = () => {
    this.props.actions.uploadCartTicket().catch(ignore);
    this.view.current?.open(this.ticket);
  };

  private readonly assignTable = () => void this.table.current?.open(this.ticket).then(this.props.onDone);

  override render() {
    const { hasTables, onDone } = this.props;
    const { ticket } = this;
    const button = { alt: true, containerStyle: styles.button, textStyle: styles.label };
    return (
      <View style={styles.row}>
        <TaveButton {...button} onPress={this.openView}>
          View Full Ticket Information
        </TaveButton>
        {hasTables && (
          <TaveButton {...button} onPress={this.assignTable}>
            Assign to Table
          </TaveButton>
        )}
        {!ticket.PAYMENT_INTENT?.PAYMENTS?.length && (
          <>
            <TaveButton {...button} onPress={() => this.merge.current?.open()}>
              Merge Ticket
            </TaveButton>
            <TaveButton {...button} onPress={() => this.split.current?.open()}>
              Split Ticket
            </TaveButton>
          </>
        )}
        <TicketModal ref={this.view} />
        <AssignTableModal ref={this.table} />
        <MergeTicketModal ref={this.merge} source={ticket.UNIQUE_ID} onClose={onDone} />
        <SplitTicketModal ref={this.split} ticket={ticket} onClose={onDone} />
      </View>
    );
  }
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", flexWrap: "wrap", gap: SPACE.M },
  button: { flexGrow: 1, paddingHorizontal: SPACE.L },
  label: { fontSize: 18 },
});

export default setupReduxConnection(pick)(TicketActions);

import { createRef, PureComponent } from "react";
import { StyleSheet, View } from "react-native";
import { fetchCompletedTickets } from "@/backoffice/kitchen";
import { logConsole } from "@/backoffice/log";
import type { TicketRecord } from "@/records/tickets";
import type { Kitchen } from "@/store/kitchenTickets";
import { FullModal } from "@/ui/dialogs/FullModal";
import { TicketModal } from "../ticketView/TicketModal";
import { TicketColumn } from "./TicketColumn";
import { UncompleteTicketModal } from "./UncompleteTicketModal";

interface State {
  data: TicketRecord[];
  loading: boolean;
  hasFailed: boolean;
}

/** What this kitchen screen has done lately, and the way to take it back. */
export class RecentlyCompletedModal extends PureComponent<{ kitchen: Kitchen; tightLayout: boolean }, State> {
  override state: State = { data: [], loading: false, hasFailed: false };
  private readonly sheet = createRef<FullModal>();
  private readonly confirm = createRef<UncompleteTicketModal>();
  private readonly ticketModal = createRef<TicketModal>();

  private readonly completeRef = () => this.confirm.current;
  private readonly openTicket = (ticket: TicketRecord) => this.ticketModal.current?.open(ticket);

  override componentDidMount() {
    this.refresh();
  }

  open = () => {
    this.sheet.current?.open();
    this.refresh();
  };

  private readonly refresh = async () => {
    this.setState({ loading: true });
    try {
      this.setState({ data: await fetchCompletedTickets(150), hasFailed: false });
    } catch (failure) {
      this.setState({ hasFailed: true });
      logConsole("The completed tickets can't be loaded", failure);
    }
    this.setState({ loading: false });
  };

  override render() {
    return (
      <>
        <FullModal ref={this.sheet} title="Recently Completed Tickets" hideButton>
          {() => this.renderTickets()}
        </FullModal>
        <UncompleteTicketModal ref={this.confirm} />
        <TicketModal ref={this.ticketModal} tightLayout={this.props.tightLayout} onUpdate={this.refresh} />
      </>
    );
  }

  private renderTickets() {
    const { data, loading, hasFailed } = this.state;
    const nothing = hasFailed
      ? "The tickets can't be loaded right now. Please open this list again."
      : "Nothing has been completed lately.";
    return (
      <View style={styles.list}>
        <TicketColumn
          tickets={this.props.kitchen.listCompleted(data)}
          started
          empty={loading ? "Loading" : nothing}
          completeRef={this.completeRef}
          onPress={this.openTicket}
          refresh={this.refresh}
          reload={this.refresh}
          loading={loading}
        />
      </View>
    );
  }
}

const styles = StyleSheet.create({ list: { flex: 1, width: "100%", maxWidth: 760, alignSelf: "center" } });

import { Component, createRef, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import type { Doubt } from "@/backoffice/sendOnce";
import type { TicketRecord } from "@/records/tickets";
import type { RootState } from "@/store/reducer";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { FullModal } from "@/ui/dialogs/FullModal";
import { Submission } from "@/ui/dialogs/Submission";
import { useIsUpright } from "@/ui/layout/windowShape";
import { SPACE } from "@/ui/sizes";
import { NoRows } from "@/ui/table/Columns";
import { toDollars } from "@/values/money";
import { sumOf } from "@/values/sum";
import { explainFailure } from "../explainFailure";
import { SavedTicketRows } from "../list/SavedTicketRows";
import { SplitTicket } from "./SplitTicket";

const pick = ({ tickets }: RootState) => ({ tickets: tickets.data });

interface Props extends ReturnType<typeof pick>, WithActions {
  /** The `UNIQUE_ID` of the ticket whose lines move. */
  source: string;
  /** After a merge. */
  onClose: () => void;
}

/** Puts the lines of a saved ticket on another one. The choice outlives a closing. */
class MergeTicketModal extends Component<Props, { target: string | null }> {
  private readonly modal = createRef<FullModal>();
  private readonly confirm = createRef<ConfirmModal>();
  private readonly merging = new Submission();
  private readonly doubt: Doubt<TicketRecord> = {};

  override state = { target: null };

  open = () => this.modal.current?.open();

  /** Nothing once it has been paid or closed. */
  private get target(): TicketRecord | undefined {
    return this.props.tickets.find(({ UNIQUE_ID }) => UNIQUE_ID === this.state.target);
  }

  private readonly choose = ({ UNIQUE_ID }: TicketRecord) => this.setState({ target: UNIQUE_ID });

  private readonly merge = async () => {
    const { source, actions, onClose } = this.props;
    const { target } = this.state;
    if (!target || !(await this.isAgreed())) return;
    await this.merging.run({
      send: () => actions.mergeTickets(source, target, this.doubt),
      done: (merged) => {
        if (!this.modal.current?.isOpen()) return; // the cashier goes on with another sale
        actions.chooseSavedTicket(merged);
        this.modal.current.close();
        onClose();
      },
      failed: explainFailure("Tickets Not Merged"),
    });
  };

  /** Only lines move. */
  private async isAgreed(): Promise<boolean> {
    const source = this.props.tickets.find(({ UNIQUE_ID }) => UNIQUE_ID === this.props.source);
    const losses = source ? listLosses(source) : [];
    if (losses.length === 0) return true;
    const text = `The order of ${source!.NAME} loses its ${losses.join(" and its ")}. Merge all the same?`;
    return (await this.confirm.current?.open("Not Everything Moves", text)) ?? false;
  }

  override render() {
    return (
      <>
        <FullModal
          ref={this.modal}
          title="Select Ticket to Merge Into"
          buttonText="Merge Ticket"
          buttonDisabled={!this.target}
          onPress={this.merge}
        >
          {() => this.renderChoice()}
        </FullModal>
        <ConfirmModal ref={this.confirm} />
      </>
    );
  }

  private renderChoice() {
    const { target } = this;
    return (
      <Halves>
        <SavedTicketRows except={this.props.source} chosen={this.state.target} onChoose={this.choose} />
        <View style={styles.preview}>
          {target ? (
            <SplitTicket title={`Ticket ${target.TICKET_NUMBER}`} ticket={target} style={styles.card} />
          ) : (
            <NoRows>Select an order to see it here.</NoRows>
          )}
        </View>
      </Halves>
    );
  }
}

/** Beside the chosen ticket, the rows of an upright tablet would break their words. */
const Halves = ({ children }: { children: ReactNode }) => (
  <View style={[styles.body, useIsUpright() && styles.above]}>{children}</View>
);

function listLosses({ DISCOUNTS, PAYMENT_INTENT }: TicketRecord): string[] {
  const discount = sumOf(DISCOUNTS ?? [], ({ AMOUNT_ADJUSTED }) => AMOUNT_ADJUSTED);
  return [
    ...(discount > 0 ? [`discounts of ${toDollars(discount, true)}`] : []),
    ...(PAYMENT_INTENT?.PRE_AUTHORIZATION_ID ? ["held card"] : []),
  ];
}

const styles = StyleSheet.create({
  body: { flex: 1, flexDirection: "row", gap: SPACE.XL, paddingLeft: SPACE.XL, paddingRight: SPACE.XXL * 1.5 },
  above: { flexDirection: "column", paddingRight: SPACE.XL },
  preview: { flexBasis: "30%", paddingBottom: SPACE.XL },
  card: { flexShrink: 1 },
});

export default setupReduxConnection(pick)(MergeTicketModal);

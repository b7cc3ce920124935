/*
 * Shows one ticket in a sheet that its opener drives through a ref. `open` puts the ticket into
 * state, and from there it reaches the Ticket inside. Changes made in the sheet come back through
 * `update`, which renders the new ticket first and then passes it on to the opener.
 */
import { createRef, PureComponent } from "react";
import { StyleSheet } from "react-native";
import type { TicketRecord } from "@/records/tickets";
import { FullCenterModal } from "@/ui/dialogs/FullCenterModal";
import { KeyboardScrollView } from "@/ui/layout/KeyboardScrollView";
import { Ticket } from "./Ticket";

interface Props {
  /** For an upright tablet. */
  tightLayout?: boolean;
  /** Gets the ticket whenever something done in the sheet has changed it. */
  onUpdate?: (ticket: TicketRecord) => void;
}

/** One ticket, over whatever screen opens it. */
export class TicketModal extends PureComponent<Props, { ticket: TicketRecord | null }> {
  override state: { ticket: TicketRecord | null } = { ticket: null };
  private readonly sheet = createRef<FullCenterModal>();

  /**
   * The sheet opens in the callback of setState, once the ticket has been rendered, so that it
   * doesn't come up with the one shown before, or with none.
   */
  open = (ticket: TicketRecord) => this.setState({ ticket }, () => this.sheet.current?.open());

  private readonly update = (ticket: TicketRecord) => {
    this.setState({ ticket });
    this.props.onUpdate?.(ticket);
  };

  override render() {
    const { tightLayout } = this.props;
    return (
      <FullCenterModal ref={this.sheet} tightLayout={tightLayout}>
        <KeyboardScrollView contentContainerStyle={[styles.content, tightLayout && styles.tight]}>
          <Ticket ticket={this.state.ticket} onUpdate={this.update} />
        </KeyboardScrollView>
      </FullCenterModal>
    );
  }
}

const styles = StyleSheet.create({
  content: { paddingTop: 40, paddingBottom: 30, paddingHorizontal: 128 },
  tight: { paddingHorizontal: 10 },
});

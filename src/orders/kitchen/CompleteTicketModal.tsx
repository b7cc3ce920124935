import { createRef, PureComponent } from "react";
import type { TicketRecord } from "@/records/tickets";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import { onOneLine } from "@/values/text";
import type { Confirmation } from "./KitchenCard";

const done = require("../../../assets/images/ticket/ticket-done.png");

/** Asks before an order is done. */
export class CompleteTicketModal extends PureComponent<{ onlyAnswers?: boolean }> implements Confirmation {
  private readonly confirm = createRef<ConfirmModal>();

  open = ({ NAME }: TicketRecord, warning?: string) => {
    const question = `Do you want to complete ${onOneLine(NAME)}’s order?`;
    return this.confirm.current!.open("Complete Order", warning ? `${warning} ${question}` : question);
  };

  override render() {
    return <ConfirmModal ref={this.confirm} picture={done} onlyAnswers={this.props.onlyAnswers} />;
  }
}

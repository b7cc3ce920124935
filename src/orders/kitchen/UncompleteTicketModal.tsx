import { Component, createRef } from "react";
import { ConfirmModal } from "@/ui/dialogs/ConfirmModal";
import type { Confirmation } from "./KitchenCard";

const done = require("../../../assets/images/ticket/ticket-done.png");

/** Asks before a completed order, or a line of it, goes back to work. */
export class UncompleteTicketModal extends Component implements Confirmation {
  private readonly confirm = createRef<ConfirmModal>();

  open = () =>
    this.confirm.current!.open(
      "Un-Complete Order",
      "Are you sure you would like to move this ticket back to In-Progress?",
    );

  override render() {
    return <ConfirmModal ref={this.confirm} picture={done} extraHeight={40} onlyAnswers />;
  }
}

import { Component, createRef } from "react";
import { logBreadcrumb } from "@/backoffice/log";
import { changeCustomFee, fetchCustomFee, type TypedFee } from "@/pricing/customFee";
import type { LineItem } from "@/records/tickets";
import { setupReduxConnection, type WithActions } from "@/store/setupReduxConnection";
import { AmountModal } from "@/ui/dialogs/AmountModal";
import { tellNotSent } from "@/ui/dialogs/tellNotSent";
import { toDollars } from "@/values/money";
import { checkAmount } from "./checkAmount";

/** Asks for a custom fee, or changes one. */
class CustomFeeModal extends Component<WithActions> {
  private readonly modal = createRef<AmountModal>();

  open = (isPercent: boolean, item: LineItem | null = null) =>
    this.modal.current?.open({
      title: isPercent ? "Custom Percent Fee" : "Custom Price Fee",
      label: "Fee Amount",
      placeholder: isPercent ? "25" : "$1.50",
      dollars: !isPercent,
      value: item ? startOf(item, isPercent) : "",
      check: checkAmount(isPercent),
      submitText: item ? "Update" : "Add",
      onSubmit: (text) => (item ? this.saveFee(item, { text, isPercent }) : this.addFee({ text, isPercent })),
      remove: item ? { text: "Remove Fee", onPress: () => this.removeFee(item) } : undefined,
    });

  close = () => this.modal.current?.close();

  private addFee(typed: TypedFee) {
    const { addCartLine, fetchCartItems } = this.props.actions;
    logBreadcrumb("TICKET_CUSTOM_FEE_ADDED", typed);
    addCartLine(fetchCustomFee(typed, fetchCartItems())).catch(tellNotSent);
  }

  private saveFee(item: LineItem, typed: TypedFee) {
    const { putCartLine, fetchCartItems } = this.props.actions;
    const lines = fetchCartItems();
    const fee = lines.find(({ ID }) => ID === item.ID);
    if (fee) putCartLine(changeCustomFee(fee, typed, lines)).catch(tellNotSent);
  }

  private removeFee(item: LineItem) {
    this.props.actions.removeCartLine(item).catch(tellNotSent);
  }

  override render() {
    return <AmountModal ref={this.modal} />;
  }
}

const startOf = ({ NOTES, AMOUNT, QUANTITY }: LineItem, isPercent: boolean) =>
  isPercent ? NOTES?.split("%")[0] : toDollars(AMOUNT / (QUANTITY || 1), true);

export default setupReduxConnection(() => ({}))(CustomFeeModal);
